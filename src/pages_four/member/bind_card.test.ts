/*
 * Mounts the card page over fake services and works it as a user would, by placeholder and button
 * text. `open` brings the page up on a road, types the first card number and hands back the
 * recorded requests and feedback; `fillIn` types the other fields, and each test then taps its way
 * to the request or message it checks. Several answers are functions that read variables of their
 * test, so that the server can say something else between two taps. Timers are faked, so slow and
 * lost answers cost no real time.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import BindCard from './bind_card.vue'

// The `void` keeps the hook from returning a value, since Vitest takes a function returned by
// `beforeEach` as a cleanup.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const [FIRST, SECOND] = ['6228480402560001', '6222021202030002']
/**
 * Matches any part of a placeholder and takes the first hit, so a fragment such as 卡号 is enough.
 * It gives null while no such field is shown, in spite of the cast, and some tests rely on that to
 * tell that a field is absent.
 */
const field = (label: string) => document.querySelector(`input[placeholder*="${label}"]`) as HTMLInputElement

async function type(label: string, value: string) {
  field(label).value = value
  // A value set by script fires no event by itself, so the page would not notice the new text
  // without this one.
  field(label).dispatchEvent(new Event('input'))
  await pass()
}

/**
 * `road` becomes the query's `t`, and `query` is appended as it stands, so it has to begin with
 * `&`. The answers must be complete before mounting, as the page may ask while it opens.
 */
async function open(answers: Answers, road = 7, query = '') {
  const { services, sent, sentTo, feedback, pages } = freshServices({ token: 'token', answers })
  vi.spyOn(services.store, 'getHomeConfig').mockResolvedValue({} as never)
  vi.spyOn(services.store, 'getProfile').mockResolvedValue({ info: { user_id: 1 } } as never)
  mountComponent(BindCard, services, { url: `/pages_four/member/bind_card?t=${road}&ac=0${query}` })
  // The form has to be there before the number is typed: `field` would give null and `type` would
  // throw.
  await pass()
  await type('卡号', FIRST)
  return { sent, sentTo, feedback, pages }
}

/**
 * The card number is left out, as `open` has typed it. A key in `more` that is already listed
 * replaces that value in its place, while a new one, such as 开户行, is typed last.
 */
async function fillIn(more: Record<string, string> = {}) {
  const typed = {
    姓名: '林晓晴',
    身份证: '330106199305200021',
    手机号: '13800138001',
    验证码: '888888',
    ...more,
  }
  for (const [label, value] of Object.entries(typed)) await type(label, value)
}

test('a late lookup does not name the bank of an older number', async () => {
  // Only the first number gets a slow answer, after 5000 ms; the second is answered at once, so
  // the two answers arrive in reverse order.
  await open({
    '/api/bank/get/card/bank': ({ params }) =>
      params.bankCard === FIRST
        ? new Promise((resolve) => setTimeout(resolve, 5000, { data: { bankName: '农业银行' } }))
        : { data: { bankName: '工商银行' } },
  })
  // Gives the first lookup time to start before the number changes; otherwise there might be no
  // late answer to ignore.
  await pass(1000)
  await type('卡号', SECOND)
  // By now 7000 ms have passed in all, so the answer for the first number has arrived and could
  // have overwritten the newer bank name.
  await pass(6000)
  expect(field('自动识别').value).toBe('工商银行')
})

// The code is requested for the first card. Typing the same number again keeps its 'T1', while
// another number must be confirmed with an empty `transId`.
test.each([
  [FIRST, 'T1'],
  [SECOND, ''],
])('a code confirms only the card that it was sent for: %s', async (number, transId) => {
  const { sent } = await open({
    '/api/bank/get/card/bank': { data: {} },
    '/api/pay/open_account': { data: 'T1' },
    '/api/pay/confirm_bind_bankCard': {},
  })
  await fillIn()
  await tapText('获取验证码')
  // The number is typed after the code was requested, and in the first row it is the same one, so
  // an input event alone must not discard the id.
  await type('填写银行卡号', number)
  await tapText('确认绑定')
  await tapText('确定')
  // If no confirmation was sent, `find` gives undefined and the match fails, so this also proves
  // that the request went out.
  expect(sent.find(({ path }) => path.endsWith('confirm_bind_bankCard'))?.params).toMatchObject({ transId })
})

// Each row holds the answer to the second lookup and how many code requests may follow. A credit
// card stops the code, while a failed lookup or one that never settles must not hold it up for
// good.
test.each([
  ['a credit card', { data: { type: 'C' } }, 0],
  ['nothing', new HttpFailure('network'), 1],
  ['no answer', new Promise<never>(() => {}), 1],
])(
  'a lookup that was lost is made up for before the code is sent, and finds %s',
  async (_, second, codes) => {
    // The counter is read before it is raised: the first call sees 0 and fails, and later calls
    // get `second`.
    let lookups = 0
    const { sentTo } = await open(
      {
        '/api/bank/get/card/bank': () => (lookups++ ? second : new HttpFailure('network')),
        '/api/pay/bind/quick/bankcard': { data: 'T1' },
      },
      4,
    )
    // Lets the first lookup run and fail before the form is filled, so that the one at the code
    // button is really a second try.
    await pass(1000)
    await fillIn()
    await tapText('获取验证码')
    await pass(5000)
    // The month and year field is expected exactly when no code was sent: with `codes` 0 it must
    // be there, with 1 it must not. The count of 2 also rules out further retries.
    expect([lookups, !!field('月份/年份')]).toEqual([2, !codes])
    expect(sentTo('/api/pay/bind/quick/bankcard')).toHaveLength(codes)
  },
)

test('a card for quick pay whose answer was lost is found among the cards for that', async () => {
  // Filled by the confirmation below and read by the list, so the two fake answers behave like one
  // server. The list gives it out only for `categoryType` '1'; a page asking for another category
  // would find no card and could not report success.
  const bound: object[] = []
  const { feedback } = await open(
    {
      '/api/bank/get/card/bank': { data: { type: 'D' } },
      '/api/bank/card/list/V2': ({ params }) => ({ data: params.categoryType === '1' ? bound : [] }),
      '/api/pay/bind/quick/bankcard': { data: 'T1' },
      '/api/pay/confirm_bind_bankCard'() {
        // The card is stored before the failure is returned: the binding took effect, and only its
        // answer was lost.
        bound.push({ id: 1, username: '林晓晴', idCard: '330106199305200021', bankCardNo: FIRST })
        return new HttpFailure('timeout')
      },
    },
    4,
  )
  await pass(1000)
  await fillIn()
  await tapText('获取验证码')
  await tapText('确认绑定')
  await tapText('确定')
  expect(feedback.toast).toHaveBeenLastCalledWith('成功绑定银行卡', { icon: 'success' })
})

test('the card of the payroll platform is replaced, not the first of the list', async () => {
  // The query names card 1, yet on road 2 the card with `type` 2 has to be picked. Placing it
  // second shows that neither the order nor the id in the address decides.
  const data = [
    { id: 1, type: 1, bankCardNo: '6228480402561111' },
    { id: 2, type: 2, bankCardNo: '6228480402562222' },
  ]
  const answers = { '/api/bank/card/list/V2': { data }, '/api/bank/card/binder': {} }
  const { sent } = await open(answers, 2, '&id=1')
  expect(document.body.textContent).toContain('2222')
  await fillIn()
  await tapText('确认换绑')
  await tapText('确定')
  // Looks at the last request, as the list was asked for earlier. The id is expected as text, not
  // as a number.
  expect(sent.at(-1)).toMatchObject({ path: '/api/bank/card/binder', params: { id: '2' } })
})

test('a card that is bound without a signing page ends on the page before, which is told of it', async () => {
  // The signing address is answered without a url, which is what sends the page down the path
  // without a signing page.
  const { feedback, pages } = await open(
    {
      '/api/bank/card/list/V2': { data: [] },
      '/api/bank/card/bind': {},
      '/api/salary/electric_sign/url': { data: {} },
    },
    11,
  )
  const heard = vi.fn()
  // `on` gives back the function that removes the listener, and handing it to `onTestFinished`
  // removes it even when an expectation fails.
  onTestFinished(platform.events.on('cardBound', heard))
  await fillIn({ 开户行: '农业银行' })
  await tapText('确认绑定')
  await tapText('确定')
  await pass(2000)
  // Comparing the whole list of calls, and not just the last, shows that no second toast followed.
  expect(vi.mocked(feedback.toast).mock.calls).toEqual([['成功绑定银行卡', { icon: 'success' }]])
  expect(pages.navigateBack).toHaveBeenCalledOnce()
  // Listeners are told only the last four digits, here '0001', and only once.
  expect(heard).toHaveBeenCalledExactlyOnceWith(FIRST.slice(-4))
})

// Each row gives the road, the extra query, the bound cards and whether the notice is shown. On
// road 1 a bound card removes it; on road 10 it stays in spite of the card, until an `id` in the
// query says that a card is being replaced.
test.each([
  ['a first card', 1, '', [], true],
  ['a bound card', 1, '', [{ id: 1 }], false],
  ['a contract, with a card', 10, '', [{ id: 1 }], true],
  ['another card for a contract', 10, '&id=1', [{ id: 1 }], false],
])('says what a first withdrawal needs: %s', async (_, road, query, data, isTold) => {
  await open({ '/api/bank/card/list/V2': { data } }, road, query)
  expect(document.body.textContent?.includes('首次提现需')).toBe(isTold)
})

test('what was typed outlasts a reload that finds no network, too', async () => {
  // The same services serve all three loads. `open` will not do here: it creates new services and
  // types the card number again, which would hide a lost draft.
  const { services } = freshServices({ token: 'token', answers: { '/api/pay/open_account': { data: 'T1' } } })
  const getProfile = vi
    .spyOn(services.store, 'getProfile')
    .mockResolvedValue({ info: { user_id: 1 } } as never)
  vi.spyOn(services.store, 'getHomeConfig').mockResolvedValue({} as never)
  const load = async () => {
    // Removes the earlier page's elements, or `field` could find an input of the old form and read
    // its value.
    document.body.replaceChildren()
    mountComponent(BindCard, services, { url: '/pages_four/member/bind_card?t=7&ac=0' })
    await pass()
  }
  await load()
  await type('卡号', FIRST)
  await fillIn()
  await tapText('获取验证码')
  // Rejects once only, so the second load fails and the third gets the profile again from the
  // standing mock.
  getProfile.mockRejectedValueOnce({ msg: '网络异常' })
  await load()
  // Proves that the load really failed: without the profile no form is shown, so what was typed
  // has to survive outside of it.
  expect(field('卡号')).toBeNull()
  await load()
  expect([field('卡号').value, field('姓名').value]).toEqual([FIRST, '林晓晴'])
})

test('a card that a colleague has entered meanwhile is shown, and not replaced by the old one', async () => {
  const old = { id: 1, username: '林晓晴', idCard: '1', bankName: '农业银行', bankCardNo: FIRST }
  // The list answer reads this variable at each request, so assigning it later changes what the
  // server holds while the form is open.
  let card = old
  const { sentTo, feedback } = await open(
    { '/api/bank/card/list/V2': () => ({ data: [card] }), '/api/bank/card/binder': {} },
    1,
    '&id=1',
  )
  await type('开户行', '农行')
  await type('手机号', '13800138001')
  await type('验证码', '888888')
  // The change comes after the page has read the old card and after the user has typed, so only a
  // fresh read at saving can reveal it.
  card = { ...old, bankName: '工商银行', bankCardNo: SECOND }
  await tapText('确认换绑')
  await tapText('确定')
  expect(sentTo('/api/bank/card/binder')).toEqual([])
  expect(feedback.toast).toHaveBeenLastCalledWith('银行卡信息已变化，请核对后再保存')
  // The new card fills both fields, and 工商银行 also replaces the 农行 that the user had typed.
  expect([field('银行卡号').value, field('开户行').value]).toEqual([SECOND, '工商银行'])
})

test('a login that lapses while the code is read leads to the next one', async () => {
  const bound = {
    data: [{ id: 1, username: '林晓晴', idCard: '1', bankName: '农业银行', bankCardNo: FIRST }],
  }
  let answer: object = bound
  // The handler gives back whatever `answer` holds at that moment: the card while the page opens,
  // and the lapsed login once it is reassigned below.
  const { pages } = await open({ '/api/bank/card/list/V2': () => answer }, 1, '&id=1')
  await type('手机号', '13800138001')
  await type('验证码', '888888')
  // Set only after the form is filled, so that the lapse hits a list request made while confirming
  // and not the opening of the page.
  answer = { code: -23, msg: '请先登录' }
  await tapText('确认换绑')
  await tapText('确定')
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages/login/index?back=1')
})
