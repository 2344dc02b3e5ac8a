/*
 * Drives the mounted VAuth through its exposed methods and its buttons, against canned answers of
 * the server. A test opens it with `openAuth`, calls a method without awaiting it, lets fake time
 * run and reads the state of the answer. 'notyet' is an outcome of its own: the user was sent
 * elsewhere or still has a dialog to settle. Requests, toasts and opened pages then tell what
 * happened on the way. The last table needs no component and checks how addresses are split.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { splitAddress } from '@/areas/address/addressParts'
import type { UserProfile } from '@/common/api/account'
import { platform } from '@/platform'
import { keepFile } from '@/platform/files'
import { HttpFailure } from '@/platform/http'
import { Cancelled } from '@/platform/pickers'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import VAuth, { type AuthAnswer } from './vAuth.vue'

const PROFILE = '/api/user/profile'
const BIND = '/api/vip/invite_code'
const OFFICIAL = '/api/vip/bind/invitor/config/info'

/**
 * Nothing in the login chain stops this member: phone, membership and inviter are all there. A
 * test overrides single fields to halt the chain at one step.
 */
const member = { user_id: 7, phone: '13800000000', vip_auth: 1, invitor_user_id: 3 }

interface AuthOptions extends FreshOptions {
  info?: Partial<UserProfile['info']>
  purpose?: string
  invite_code?: string
}

/**
 * `info` is laid over the member, and a test's own answers come after the defaults, so that they
 * replace even the profile's.
 */
function openAuth({ info, purpose = 'social_mall', invite_code = '', ...options }: AuthOptions = {}) {
  const phone = freshServices({
    token: 't',
    ...options,
    answers: {
      '/api/app/config/template': { data: { app: { purpose } } },
      [PROFILE]: { data: { info: { ...member, ...info } } },
      ...options.answers,
    },
  })
  // Set before mounting, as if the app had been started by a link; the login chain reads the
  // invitation code from here.
  phone.services.store.queryVal = { invite_code } as typeof phone.services.store.queryVal
  const { element, exposed: auth } = mountComponent<InstanceType<typeof VAuth>>(VAuth, phone.services)
  const buttons = () => [...element.querySelectorAll('button')]
  return {
    ...phone,
    auth,
    element,
    text: () => element.textContent ?? '',
    // One fake millisecond lets what is pending run. The state is read instead of awaiting the
    // answer, because some answers never end and would hang the test.
    async settle<T>(answer: AuthAnswer<T>) {
      await vi.advanceTimersByTimeAsync(1)
      return answer.state()
    },
    // The buttons are looked up anew for each tap, since dialogs come and go. Without a match
    // nothing is clicked, and the expectations that follow have to show it.
    async tap(label: string) {
      buttons()
        .find((button) => button.textContent?.includes(label))
        ?.click()
      await vi.advanceTimersByTimeAsync(1)
    },
    // Assigning `value` fires no event, so `input` is dispatched by hand before the form is
    // submitted; otherwise the component wouldn't learn of the new code.
    async type(code: string) {
      const input = element.querySelector('input')
      if (!input) throw new Error('Nothing to type into')
      input.value = code
      input.dispatchEvent(new Event('input'))
      element.querySelector('form')?.dispatchEvent(new Event('submit'))
      await vi.advanceTimersByTimeAsync(1)
    },
  }
}

// The helpers advance the clock by hand, which works only while the timers are fake.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

describe('getLogin', () => {
  it('lets a complete member pass, whom no link binds to another inviter', async () => {
    // Both flags ask for an inviter, but the member already has number 3, which has to win over
    // them and over the link's code.
    const info = { invitor_default: 1, invitor_required: 1 } as const
    const { auth, settle, sentTo } = openAuth({ info, invite_code: 'AB12', answers: { [BIND]: {} } })
    expect(await settle(auth.getLogin(true))).toBe('resolved')
    expect(sentTo(BIND)).toEqual([])
  })

  it.each([
    [true, 1],
    [false, 0],
  ])('with force %s, opens the login page %i times for a lapsed login', async (force, times) => {
    // The rejection and the loss of the stored login are the same in both rows; `force` decides
    // only whether the login page opens.
    const { auth, settle, pages, secrets } = openAuth({ answers: { [PROFILE]: { code: -23, msg: '' } } })
    expect(await settle(auth.getLogin(force))).toBe('rejected')
    expect(pages.navigateTo).toHaveBeenCalledTimes(times)
    expect(secrets.size).toBe(0)
  })

  it('keeps the login when only the network fails', async () => {
    // A failed connection says nothing about the login, so even with `force` it must neither be
    // dropped nor asked for again.
    const { auth, settle, pages, secrets } = openAuth({
      answers: { [PROFILE]: () => new HttpFailure('network') },
    })
    expect(await settle(auth.getLogin(true))).toBe('rejected')
    expect(pages.navigateTo).not.toHaveBeenCalled()
    expect(secrets.size).toBe(1)
  })

  it('sends a user without a phone to bind one, and leaves the answer open', async () => {
    const { auth, settle, pages, feedback } = openAuth({ info: { phone: '' } })
    // Without `force` a missing phone is a plain rejection. With it the promise stays open for
    // good, so that whatever waited for the login doesn't run while the user is on another page.
    expect(await settle(auth.getLogin())).toBe('rejected')
    expect(await settle(auth.getLogin(true))).toBe('notyet')
    expect(feedback.toast).toHaveBeenLastCalledWith('请绑定手机号码')
    expect(pages.navigateTo).toHaveBeenCalledWith('/pages/login/index')
  })

  it('offers the activation of the membership unless the invitation is skipped', async () => {
    const { auth, settle, tap, text, pages } = openAuth({ info: { vip_auth: 0 } })
    // The second argument ends the chain after the phone, so a `vip_auth` of 0 isn't even looked
    // at.
    expect(await settle(auth.getLogin(true, true))).toBe('resolved')
    const refused = auth.getLogin(true)
    await settle(refused)
    expect(text()).toContain('您还未激活会员，是否前往认证？')
    await tap('取消')
    expect(refused.state()).toBe('rejected')
    // The same component is asked again: a refusal must not keep the dialog from opening a second
    // time. Accepting leads away, hence the open answer.
    const accepted = auth.getLogin(true)
    await settle(accepted)
    await tap('去认证')
    expect(accepted.state()).toBe('notyet')
    expect(pages.navigateTo).toHaveBeenCalledWith('/pages_sub/account/auth')
  })
})

describe('getInvite', () => {
  // An inviter is required, but without `invitor_default` none is bound silently, so the chain
  // goes on to the dialog.
  const stranger = { invitor_user_id: null, invitor_required: 1 } as const
  // Only AB12 belongs to somebody who may invite. Other codes are answered too, but with
  // `can_invite` false, which `findInviter` turns into undefined.
  const inviters = {
    '/api/vip/info': ({ params }: { params: Record<string, unknown> }) => ({
      data: { can_invite: params.invite_code === 'AB12', nickname: '小林' },
    }),
  }

  it('binds the inviter of the launch when the user agrees', async () => {
    const { auth, settle, tap, text, sent, kept } = openAuth({
      info: stranger,
      invite_code: 'AB12',
      answers: { ...inviters, [BIND]: {} },
    })
    const answer = auth.getLogin(true)
    expect(await settle(answer)).toBe('notyet')
    expect(text()).toContain('小林')
    await tap('成为ta的粉丝')
    expect(answer.state()).toBe('resolved')
    // The exact comparison also shows that no `type` is sent; that is kept for the company's own
    // inviter.
    expect(sent.find(({ path }) => path === BIND)?.params).toEqual({ invite_code: 'AB12' })
    expect(kept.get('noforce_invitor')).toBe(1)
  })

  it('leaves the inviter of who has one, and the code of the link', async () => {
    const { auth, settle, sent, services } = openAuth({ invite_code: 'AB12', answers: { [BIND]: {} } })
    // `defaultInvitor` is called without the chain before it. Were the profile not loaded first,
    // no inviter would be known and the link's code would be sent.
    await services.store.getProfile()
    expect(await settle(auth.defaultInvitor())).toBe('resolved')
    expect(sent.filter(({ path }) => path === BIND)).toEqual([])
    expect(services.store.queryVal?.invite_code).toBe('AB12')
  })

  it('checks a typed code without its blanks and hyphens', async () => {
    const { auth, settle, type, text, feedback, sent, tap } = openAuth({
      info: stranger,
      answers: { ...inviters, [BIND]: { code: 9, msg: '已绑定其他邀请人' } },
    })
    const answer = auth.getLogin(true)
    await settle(answer)
    // Nothing is left of this once blanks and hyphens are gone, so it gets another message than
    // XX, which is a code but of nobody who may invite.
    await type(' - ')
    expect(feedback.toast).toHaveBeenLastCalledWith('请填写有效邀请码')
    await type('XX')
    expect(feedback.toast).toHaveBeenLastCalledWith('该会员不能邀请')
    // Becomes AB12 before the look-up, which would otherwise find nobody, and is bound in that
    // form too.
    await type('AB-1 2')
    expect(text()).toContain('小林')
    await tap('成为ta的粉丝')
    expect(sent.at(-1)?.params).toEqual({ invite_code: 'AB12' })
    // The refused binding doesn't end the wait, neither as a success nor as a rejection.
    expect(answer.state()).toBe('notyet')
  })

  it('offers the company as the inviter to those without a code', async () => {
    const { auth, settle, tap, sent } = openAuth({
      info: stranger,
      answers: { [OFFICIAL]: { data: { inviteCode: 'HQ1', nickname: '官方' } }, [BIND]: {} },
    })
    const answer = auth.getLogin(true)
    await settle(answer)
    await tap('没有邀请码？')
    await tap('成为ta的粉丝')
    // `bindInviter` adds the number 1 for an official inviter; the recorded request holds it as
    // text.
    expect(sent.find(({ path }) => path === BIND)?.params).toEqual({ invite_code: 'HQ1', type: '1' })
    expect(answer.state()).toBe('resolved')
  })

  it('when quiet never asks for a code', async () => {
    const { auth, settle, element } = openAuth({ info: stranger, invite_code: 'ZZ', answers: inviters })
    // `getInvite` takes the user from the store and returns at once when there is none, so the
    // profile has to come first.
    await settle(auth.getUserInfo())
    // ZZ finds no inviter. Being quiet, the call stays open instead of showing the input, and
    // doesn't pass as if somebody were bound.
    expect(await settle(auth.getInvite(true))).toBe('notyet')
    expect(element.querySelector('input')).toBeNull()
  })

  it.each([
    ['the server refuses it', { code: 5, msg: '' }, ''],
    ['the network fails', new HttpFailure('network'), 'AB12'],
  ])('binds the launch code silently; when %s, keeps %o', async (_, answer, left) => {
    // The login resolves in both rows because no inviter is required: a failed silent binding is
    // swallowed, and only the launch code shows how it failed.
    const { auth, settle, services } = openAuth({
      info: { ...stranger, invitor_required: 0, invitor_default: 1 },
      invite_code: 'AB12',
      answers: { [BIND]: answer },
    })
    expect(await settle(auth.getLogin(true))).toBe('resolved')
    expect(services.store.queryVal?.invite_code).toBe(left)
  })

  it('asks no inviter of a commission company', async () => {
    // The company's purpose settles the matter before the stranger's `invitor_required` counts.
    const { auth, settle } = openAuth({ info: stranger, purpose: 'commission' })
    expect(await settle(auth.getLogin(true))).toBe('resolved')
  })
})

it('goes on with an upgrade once the user has changed the inviter', async () => {
  const { auth, settle, tap, type, text } = openAuth({
    answers: {
      '/api/vip/info': { data: { can_invite: 1, nickname: '小林' } },
      [OFFICIAL]: { data: { inviteCode: 'HQ1' } },
      [BIND]: {},
    },
  })
  const answer = auth.changeInvite()
  await settle(answer)
  await tap('修改邀请人')
  // The company isn't offered to somebody who changes inviters, although the official one would be
  // found here.
  expect(text()).not.toContain('没有邀请码')
  await type('AB12')
  expect(text()).toContain('小林')
  // Finding the person isn't enough; the answer waits until the binding is confirmed.
  expect(answer.state()).toBe('notyet')
  await tap('成为ta的粉丝')
  expect(answer.state()).toBe('resolved')
})

describe('savePhoto', () => {
  it('resolves when every picture is saved and rejects when one fails', async () => {
    const { auth, settle, album, feedback } = openAuth()
    let finish = () => {}
    // Only the first picture hangs. `finish` gets its real function when `savePicture` is called,
    // so the answer has to be settled once before `finish` is used.
    album.savePicture.mockImplementationOnce(() => new Promise((resolve) => (finish = resolve)))
    const slow = auth.savePhoto(['a', 'b', 'c'])
    expect(await settle(slow)).toBe('notyet')
    finish()
    expect(await settle(slow)).toBe('resolved')
    album.savePicture.mockRejectedValueOnce(new Error('full'))
    expect(await settle(auth.savePhoto(['a', 'b']))).toBe('rejected')
    expect(feedback.toast).toHaveBeenLastCalledWith('保存失败')
  })

  it('leads to the permission settings when the album is closed to it', async () => {
    const { auth, settle, album, tap } = openAuth()
    // Opening the settings still rejects, since no picture was saved.
    album.authorize.mockResolvedValue(false)
    const answer = auth.savePhoto('a')
    expect(await settle(answer)).toBe('notyet')
    await tap('去设置')
    expect(album.openSettings).toHaveBeenCalled()
    expect(answer.state()).toBe('rejected')
    expect(album.savePicture).not.toHaveBeenCalled()
  })
})

it.each([
  [200, 'resolved', '保存成功'],
  [404, 'rejected', '保存失败'],
])('tells how saving a video ends that is answered with %i', async (status, state, told) => {
  const { auth, settle, feedback, services } = openAuth()
  // The download resolves even with 404, so success has to be judged by the status and not by the
  // promise.
  vi.spyOn(platform.http, 'download').mockResolvedValueOnce({ status, path: 'video' })
  expect(await settle(auth.saveVideo('a.mp4'))).toBe(state)
  expect(feedback.toast.mock.lastCall?.[0]).toBe(told)
  expect(services.loading.visible).toBe(false)
})

describe('in a browser that drops downloads', () => {
  it.each([
    [undefined, '长按图片保存'],
    [true, '文案已复制，长按图片保存'],
  ])(
    'shows pictures to be held down, painted ones by their content; text copied: %s',
    async (isCopied, hint) => {
      const { auth, settle, album, pickers } = openAuth()
      album.isByHand.mockReturnValue(true)
      // The kept file has an address that starts with blob:, so its content is read: the bytes of
      // "tea" are dGVh in base64. The plain b.jpg is passed on unchanged.
      const painted = keepFile(new Blob(['tea'], { type: 'image/png' }), 'tea.png')
      const answer = auth.savePhoto([painted, 'b.jpg'], isCopied)
      expect(await settle(answer)).toBe('rejected')
      // The answer may reject before the blob has been read, so the viewer is waited for
      // separately.
      await vi.waitFor(() => expect(pickers.previewImages).toHaveBeenCalled())
      expect(pickers.previewImages.mock.lastCall).toEqual([['data:image/png;base64,dGVh', 'b.jpg'], 0, hint])
      expect(album.savePicture).not.toHaveBeenCalled()
    },
  )

  it("hands over a video's whole address, and downloads nothing", async () => {
    const { auth, settle, tap, device, album } = openAuth()
    album.isByHand.mockReturnValue(true)
    const download = vi.spyOn(platform.http, 'download')
    expect(await settle(auth.saveVideo('/tea.mp4'))).toBe('rejected')
    await tap('复制链接')
    // The copied link is opened outside the page, where a bare path would lead nowhere, so the
    // origin is put before it.
    expect(device.copy).toHaveBeenCalledWith(`${window.location.origin}/tea.mp4`)
    expect(download).not.toHaveBeenCalled()
  })
})

it('asks for the permission only when a chooser failed, not when the user left it', async () => {
  const { auth, settle, pickers, text, tap } = openAuth()
  // `Cancelled` means that the user left the chooser: no question follows and the answer stays
  // open. The plain error below brings up the question about the permission.
  pickers.postalAddress.mockRejectedValueOnce(new Cancelled())
  expect(await settle(auth.chooseAddress())).toBe('notyet')
  expect(text()).not.toContain('通讯地址')
  pickers.postalAddress.mockRejectedValueOnce(new Error('denied'))
  const answer = auth.chooseAddress()
  await settle(answer)
  expect(text()).toContain('需要获取您的通讯地址')
  await tap('取消')
  expect(answer.state()).toBe('rejected')
})

// Parts are filled by position, each ending at the nearest suffix. Shanghai's address gives 上海市
// and then 浦东新区, so the district stands as the city and the county is empty. Without a suffix all
// three are empty.
it.each([
  ['浙江省杭州市西湖区文三路1号', '浙江省', '杭州市', '西湖区'],
  ['上海市浦东新区世纪大道', '上海市', '浦东新区', ''],
  ['内蒙古自治区呼和浩特市赛罕区', '内蒙古自治区', '呼和浩特市', '赛罕区'],
  ['海滨路', '', '', ''],
])('splits %s', (address, province, city, county) => {
  expect(splitAddress(address)).toEqual({ province, city, county })
})
