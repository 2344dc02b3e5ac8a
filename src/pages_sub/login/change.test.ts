/*
 * Walks through the change of a login phone: prove the old number by a code, prove the new one,
 * then agree to the change. `open` mounts the page over a fake server and returns the hands to
 * work it; `proveBoth` goes as far as the question, and a test answers that itself. The tests
 * cover lost answers, refusals and a page that is dropped midway. Time is faked, so steps move on
 * only when `settle` advances it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import type { Answers } from '../../../tests/support/server'
import { freshServices } from '../../../tests/support/services'
import ChangePage from './change.vue'

const path = (name: string) => `/api/user/${name}/phone`

/**
 * Answers given by a test are spread last and so replace the default for the same path.
 */
function open(answers: Answers = {}) {
  const fresh = freshServices({
    token: 'mine',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/user/change/old/phone/sms': {},
      '/api/user/change/new/phone/sms': {},
      [path('change/old')]: {},
      [path('change/new')]: { data: '确定换绑吗' },
      [path('define/change')]: {},
      ...answers,
    },
  })
  // `comeBack` assigns a new element here, and `tap` and `type` look it up at each call, so they
  // work on the newest page. The `element` that a test takes from the result stays that of the
  // first mount.
  let { element } = mountComponent(ChangePage, fresh.services)
  const settle = (time = 10) => vi.advanceTimersByTimeAsync(time)
  async function tap(text: string) {
    // The first button that contains the text is taken. If there is none, nothing happens, and
    // only a later expectation will tell.
    const button = [...element.querySelectorAll('button')].find((one) => one.textContent?.includes(text))
    if (button?.type === 'submit') element.querySelector('form')?.dispatchEvent(new Event('submit'))
    else button?.click()
    await settle()
  }
  async function type(placeholder: string, text: string) {
    const input = element.querySelector<HTMLInputElement>(`[placeholder="${placeholder}"]`)
    if (input) input.value = text
    // Setting a value from code fires no event, so the page would not learn of the text without
    // this one.
    input?.dispatchEvent(new Event('input'))
    await settle()
  }
  return {
    ...fresh,
    element,
    settle,
    /** The phone drops the page, and builds it anew when its user comes back. */
    async comeBack() {
      ;({ element } = mountComponent(ChangePage, fresh.services))
      await settle()
      return element
    },
    tap,
    type,
    called: (wanted: string) => fresh.sent.filter((request) => request.path === wanted),
    // Ends after '确定', with both codes sent to be checked and the change itself not yet asked for.
    // That takes a tap on '继续操作'.
    async proveBoth() {
      await settle()
      await tap('获取验证码')
      await type('请输入短信验证码', '111111')
      await tap('下一步')
      await type('请输入新手机号', '13900000001')
      await tap('获取验证码')
      await type('请输入短信验证码', '222222')
      await tap('确定')
    },
  }
}

// The clock has to be faked before a page is mounted, so that the timers it starts can be run
// forward by `settle`.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('asks for one code at a time and takes none before', async () => {
  const { element, settle, tap, type, called } = open()
  await settle()
  expect(element.textContent).toContain('138****8001')
  await type('请输入短信验证码', '111111')
  await tap('下一步')
  // A code typed before one was asked for is not sent.
  expect(called(path('change/old'))).toHaveLength(0)
  await tap('获取验证码')
  expect(element.textContent).toContain('60s后重新发送')
  // This tap falls within the countdown and must not send a second message.
  await tap('后重新发送')
  expect(called('/api/user/change/old/phone/sms')).toHaveLength(1)
  // One second more than the countdown of 60.
  await settle(61_000)
  expect(element.textContent).toContain('重新发送验证码')
})

it('changes the phone once both are proven and the user agrees, and ends the login', async () => {
  const { element, tap, called, proveBoth, comeBack, secrets, services, kept } = open()
  await proveBoth()
  // The old phone's code goes out a second time here, together with the new phone and its code.
  expect(called(path('change/new'))[0]?.params).toEqual({
    oldCaptcha: '111111',
    newCaptcha: '222222',
    newPhone: '13900000001',
  })
  // Nothing is changed before the user agrees.
  expect(called(path('define/change'))).toHaveLength(0)
  await tap('继续操作')
  expect(element.textContent).toContain('新手机号绑定成功')
  // Neither the first code nor the new number may stay in the secrets once the change is done.
  expect(JSON.stringify([...secrets])).not.toMatch(/111111|13900000001/)
  expect(services.store.userInfo).toBeNull()
  expect(kept.get('login_phone'), 'for the next login').toBe('13900000001')
  // The login is over by now, yet a page built anew must still show the success.
  expect((await comeBack()).textContent).toContain('新手机号绑定成功')
})

it('takes a code that was read in another app', async () => {
  const { tap, type, comeBack, called } = open()
  await tap('获取验证码')
  // The page is dropped between asking for a code and typing it. As a code is not taken before one
  // was asked for, the new page must still know of the request.
  await comeBack()
  await type('请输入短信验证码', '111111')
  await tap('下一步')
  await type('请输入新手机号', '13900000001')
  await tap('获取验证码')
  await comeBack()
  await type('请输入短信验证码', '222222')
  await tap('确定')
  expect(called(path('change/new')).map(({ params }) => params)).toEqual([
    { oldCaptcha: '111111', newCaptcha: '222222', newPhone: '13900000001' },
  ])
})

it('tells of a change whose answer was lost with the page', async () => {
  let phone = '13800138001'
  const { tap, proveBoth, comeBack, services } = open({
    '/api/user/profile': () => ({ data: { info: { user_id: 1, phone } } }),
    [path('define/change')]: () => new HttpFailure('network'),
  })
  await proveBoth()
  await tap('继续操作')
  // The profile shows the new number only after the failed answer, so the first page could not
  // have learned of the success. Emptying `userInfo` leaves no earlier profile in the store for
  // the next page.
  phone = '13900000001'
  services.store.userInfo = null
  expect((await comeBack()).textContent).toContain('新手机号绑定成功')
})

// Running out of changes has a view of its own; after another refusal the user is back at the step
// for the new phone.
it.each([
  ['超出换绑手机号码次数，请联系客服人员', '超出换绑次数'],
  ['系统繁忙', '请绑定新手机'],
])('refused with "%s", shows "%s"', async (msg, shown) => {
  const { element, tap, proveBoth } = open({ [path('define/change')]: { code: 1, msg } })
  await proveBoth()
  await tap('继续操作')
  expect(element.textContent).toContain(shown)
})

it.each([
  ['the profile tells', 0],
  ['the network is gone, and the profile tells later', 30_000],
])('a change whose answer is lost ends in success: %s', async (_, outage) => {
  let phone = '13800138001'
  let isCut = false
  const { element, tap, settle, proveBoth, called, kept } = open({
    '/api/user/profile': () =>
      isCut ? new HttpFailure('network') : { data: { info: { user_id: 1, phone } } },
    '/api/company/stat_type': () => (isCut ? new HttpFailure('network') : {}),
    [path('define/change')]() {
      // The number changes before the timeout is returned, so the change has happened though its
      // answer is lost. With an outage the profile fails too, until `isCut` is put back.
      phone = '13900000001'
      isCut = outage > 0
      return new HttpFailure('timeout')
    },
  })
  await proveBoth()
  await tap('继续操作')
  await settle(outage)
  isCut = false
  // Leaves the page a minute of faked time to ask the profile again after the network is back.
  await settle(60_000)
  expect(element.textContent).toContain('新手机号绑定成功')
  // The change was sent once: the page finds out by the profile and does not repeat it.
  expect([called(path('define/change')).length, kept.get('login_phone')]).toEqual([1, '13900000001'])
})

// With a reason in `data`, '返回' leaves the page by one relaunch; with null there is none.
it.each([
  ['该手机号已被使用', 1],
  [null, 0],
])('tells why the new phone is refused: %s', async (data, left) => {
  const { tap, proveBoth, pages } = open({ [path('change/new')]: { code: 1, msg: '失败', data } })
  await proveBoth()
  await tap('返回')
  expect(pages.reLaunch).toHaveBeenCalledTimes(left)
})
