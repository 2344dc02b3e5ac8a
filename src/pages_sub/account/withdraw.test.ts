/*
 * Mounts the withdrawal page on fake timers and checks what is finally paid: to which card, under
 * which parameter names and after which confirmation. Most of the risk lies in what changes
 * between opening the page and confirming, so the answers are often functions that read variables
 * the test changes on the way. The onShow events stand for the user's return and make the page
 * look again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { chooseAbove, pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import Withdraw from './withdraw.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * withdrawType only feeds the default account. A test for another road passes its own account
 * answer in more, which is spread last and wins.
 */
async function open(withdrawType: 1 | 2, more: Answers = {}, query = '') {
  const answers: Answers = {
    '/api/bank/account_info': { data: { withdrawType, amtAvailable: 5000 } },
    '/api/bank/card/list/V2': {
      data: [
        { id: 1, bankCardNo: '1111' },
        { id: 2, bankCardNo: '2222', type: 2 },
      ],
    },
    '/api/bank/new/cash_out_fee': { data: {} },
    '/api/bank/new/cash_out': {},
    '/api/bank/cashout': {},
    ...more,
  }
  const { services, sent, pages } = freshServices({ token: 'token', answers })
  vi.spyOn(services.store, 'getProfile').mockResolvedValue({} as never)
  vi.spyOn(services.store, 'permission', 'get').mockReturnValue({ operate: true } as never)
  const url = `/pages_sub/account/withdraw?m=19.99${query}`
  const { page, element } = mountComponent(Withdraw, services, { url })
  await pass()
  return {
    page,
    element,
    /** The phone had dropped the page. */
    async loadAnew() {
      // The new mount shares the services and the address, so a card choice that survives must
      // have been kept outside the component.
      element.remove()
      mountComponent(Withdraw, services, { url })
      await pass()
    },
    pages,
    // The pattern ends at the path's end, so it takes cash_out and cashout but leaves out
    // cash_out_fee.
    paid: () => sent.filter(({ path }) => /cash_?out$/.test(path)).map(({ params }) => params),
  }
}

// A tapped card that is still listed stays chosen; once 2222 is gone, the first of the list, 3333,
// takes over. Tapping 1111 a second time leads to an empty card number, which the new 3333 must
// not fill.
test.each([
  ['2222', '3333 1111 2222', '2222', false],
  ['2222', '3333 1111', '3333', false],
  ['1111', '3333 1111 2222', '', false],
  ['2222', '3333 1111 2222', '2222', true],
  ['1111', '3333 1111 2222', '', true],
])(
  'with %s tapped and the cards %s on the return, the money goes to "%s" (loaded anew: %s)',
  async (tapped, later, expected, isAnew) => {
    let cards = '1111 2222'
    const { page, paid, loadAnew } = await open(1, {
      '/api/bank/account_info': { data: { withdrawType: 3, amtAvailable: 5000 } },
      '/api/bank/card/list/V2': () => ({
        data: cards.split(' ').map((bankCardNo) => ({ id: Number(bankCardNo), bankCardNo })),
      }),
    })
    await tapText('1111')
    await tapText(tapped)
    cards = later
    if (isAnew) await loadAnew()
    emit(page, 'onShow')
    await pass()
    await tapText('立即提现')
    // Coming back while the confirmation is open must not change the card either.
    emit(page, 'onShow')
    await pass()
    await tapText('确定')
    expect(paid()).toMatchObject([{ bankCardNo: expected }])
  },
)

test.each([1, 7])(
  'on the road %i, a new card is bound beside a closed one, and takes the money then and later',
  async (road) => {
    // The cards need the type that belongs to the road, here 3 for road 7 and 1 for road 1.
    const type = road === 7 ? 3 : 1
    const mine = { id: 3, username: '周出纳', bankCardNo: '6222 **** **** 4711', type }
    const cards = [{ id: 1, username: '李会计', bankCardNo: '6222 **** **** 0018', type }]
    const { page, paid, element, pages, loadAnew } = await open(1, {
      '/api/bank/account_info': { data: { withdrawType: road, amtAvailable: 5000 } },
      '/api/bank/card/list/V2': () => ({ data: cards }),
    })
    await tapText('0018')
    await tapText('绑定新卡')
    await pass()
    expect(pages.navigateTo.mock.calls).toEqual([[`/pages_four/member/bind_card?t=${road}&ac=&shop=`]])
    // A colleague's is there first, and the user turns back once before they bind their own.
    cards.push({ id: 2, username: '王店长', bankCardNo: '6222 **** **** 5566', type })
    // A card that is merely new in the list must not be taken, so the page still shows the first
    // one.
    emit(page, 'onShow')
    await pass()
    expect(element.querySelector('.card-line')?.textContent).toContain('李会计')
    cards.push(mine)
    // This event, naming the last digits 4711, is what makes the page take the new card rather
    // than the colleague's 5566, which is new as well.
    chooseAbove('cardBound', '4711')
    emit(page, 'onShow')
    await pass()
    await tapText('立即提现')
    // What a colleague changes meanwhile isn't what was asked.
    cards.pop()
    emit(page, 'onShow')
    await pass()
    expect(element.textContent).toContain('到账银行卡：周出纳 尾号4711')
    await tapText('确定')
    // The card is back in the list before the page is loaded anew. The second withdrawal taps no
    // card, so its number in the payment shows that the choice was remembered.
    cards.push(mine)
    emit(page, 'onUnload')
    await loadAnew()
    await tapText('立即提现')
    await tapText('确定')
    expect(paid().map(({ bankCardNo }) => bankCardNo)).toEqual(Array(2).fill('6222 **** **** 4711'))
  },
)

test('a withdrawal to WeChat names no card', async () => {
  const { element } = await open(1, {
    '/api/bank/account_info': { data: { withdrawType: 12, amtAvailable: 5000 } },
  })
  await tapText('立即提现')
  expect(element.textContent).toContain('19.99元的提现申请')
  expect(element.textContent).not.toContain('到账银行卡')
})

// The faked fee is a tenth of the amount and takes half a second: 19.99 yuan gives 2.00, and 30
// yuan gives 3.00.
test('whoever cancels and enters another amount agrees to its own fee, and never sees that of the first', async () => {
  const { element } = await open(1, {
    '/api/bank/new/cash_out_fee': ({ params }) =>
      new Promise((resolve) => setTimeout(resolve, 500, { data: { amtFee: Number(params.amtTrade) / 10 } })),
  })
  await tapText('立即提现')
  await pass(500)
  expect(element.textContent).toContain('综合服务费：2.00元')
  await tapText('取消')
  const amount = element.querySelector('input') ?? expect.unreachable()
  amount.value = '30'
  amount.dispatchEvent(new Event('input'))
  await tapText('立即提现')
  // The lookahead demands that no fee follows the new request text while the second answer is
  // still out; the old 2.00 would break it.
  expect(element.textContent).toMatch(/30元的提现申请(?!.*综合服务费)/)
  await pass(500)
  expect(element.textContent).toContain('综合服务费：3.00元')
})

// Only the answer 1 lets the withdrawal go on to its confirmation. The money then goes to 2222,
// the card with type 2, although 1111 comes first. The empty list demands that nothing is paid, as
// toMatchObject also compares array lengths.
test.each([
  [1, [{ bank_card_no: '2222' }]],
  [2, []],
])('a signing to be confirmed, which the platform answers with %i', async (answer, expected) => {
  let electric_sign = 3
  const { paid } = await open(2, {
    '/api/vip/vip_balance': () => ({ data: { electric_sign } }),
    '/api/gongmall/electric_sign/update': () => {
      electric_sign = answer
      return { data: { electric_sign } }
    },
  })
  await tapText('立即提现')
  if (answer === 1) await tapText('确定')
  expect(paid()).toMatchObject(expected)
})

const signed = { '/api/vip/vip_balance': { data: { electric_sign: 1 } } }

test.each([1, 2] as const)(
  "on the road %i, a shop's chosen awards leave the shop's account",
  async (road) => {
    const { paid } = await open(road, signed, `&type=0&shop=1&aids=${encodeURIComponent('[8,9]')}`)
    await tapText('立即提现')
    await tapText('确定')
    // The two roads send the same values under different names, camel case on road 1 and snake
    // case on road 2. The JSON list [8,9] from the address arrives as 8,9.
    const names = road === 1 ? ['accountType', 'awardIds'] : ['account_type', 'award_ids']
    expect(paid().map((params) => names.map((name) => params[name]))).toEqual([['shop', '8,9']])
  },
)

test.each([1, 2, 7])('on the road %i, a card for the money of a shop is bound for the shop', async (road) => {
  // With no card listed, the page offers to bind one. The address must carry the road as t, the
  // account type 0 as ac, and the shop mark.
  const answers: Answers = {
    '/api/bank/account_info': { data: { withdrawType: road, amtAvailable: 5000 } },
    '/api/bank/card/list/V2': { data: [] },
    '/api/vip/vip_balance': { data: { electric_sign: 2 } },
  }
  const { pages } = await open(2, answers, '&type=0&shop=1')
  await tapText('绑定卡号')
  await pass()
  const address = `/pages_four/member/bind_card?t=${road}&ac=0&shop=1`
  expect(vi.mocked(pages.navigateTo).mock.calls.flat()).toEqual([address])
})
