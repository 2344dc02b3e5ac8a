/*
 * Checks the plain functions behind a policy activity: weighing chosen shares against an amount,
 * the rules of a reimbursement, the names of rights, the address of an outer page, and the figures
 * on posters. The tests call them directly with small literal records; nothing is mounted or
 * stubbed, and no test depends on another.
 */
import { expect, test } from 'vitest'
import { amountText, type GoodNews, getKaPost, getOpenPost, getWang, slotsOf } from './goodNews'
import { weighChoice } from './grades'
import { findFault, isFilingAllowed, requiredKinds, toForm } from './reimbursement'
import { labelOf, outerPage } from './rights'

const gradeList = [
  { gradeId: 7, gradeAmt: 30_000, downPayment: 10_000 },
  { gradeId: 9, gradeAmt: 50_000, downPayment: 0 },
]

// Under 'common' a share weighs its gradeAmt: three of grade 7 take 90,000 of the 100,000, and the
// 10,000 left is too little for a share of 50,000. A fourth makes 120,000, so the balance stops at
// 0 while the other limit falls to -1. Under 'hold' the downPayment weighs instead: four take
// 40,000, and the grade without one gets the limit 0.
test.each([
  ['common', {}, [3, 2], 100_000, false],
  ['common', { 7: 3 }, [3, 0], 10_000, false],
  ['common', { 7: 4 }, [3, -1], 0, true],
  ['hold', { 7: 4 }, [10, 0], 60_000, false],
] as const)('a %s activity with the shares %o', (activeType, counts, limits, balance, isOver) => {
  const choice = weighChoice({ activeType, availableAmount: 100_000, gradeList }, counts)
  expect(choice.rows.map(({ limit }) => limit)).toEqual(limits)
  expect(choice).toMatchObject({ balance, isOver })
})

test.each([
  ['2', true],
  ['1', false],
  ['3', false],
])('a reimbursement under the right %s is allowed: %s', (id, isAllowed) => {
  const grade = (rightsId: number, isAllow: boolean) => ({
    gradeId: rightsId,
    rightsList: [{ rightsId, isAllow }],
  })
  // The id is text while rightsId is a number, and both must still match. An id found in no grade,
  // here '3', is refused, but an empty grade list allows any id.
  expect(isFilingAllowed({ gradeList: [grade(1, false), grade(2, true)] }, id)).toBe(isAllowed)
  expect(isFilingAllowed({ gradeList: [] }, id)).toBe(true)
})

test('rights are numbered only among several of a kind', () => {
  const list = ['meeting', 'gift', 'meeting', 'trip'].map((rightsType, rightsId) => ({
    rightsId,
    rightsType,
  }))
  expect(list.map((right) => labelOf(right, list))).toEqual(['会议1', '礼品', '会议2', '其它'])
})

test('the outer page gets its parameter encoded twice', () => {
  const visit = {
    activeId: '6',
    right: { rightsId: 1, rightsType: 'shop' },
    signUp: { exchangeItemId: 1, exchangeItemNo: 'X1' },
  }
  const [, sent = ''] = outerPage({ meetingUrl: 'https://a.example/m', activeName: '红(1)!' }, visit).split(
    '=',
  )
  // The brace shows both encodings: { becomes %7B, then %257B. Brackets and the exclamation mark,
  // which encodeURIComponent leaves alone, must be escaped too, and only once.
  expect(sent).toMatch(/^%257B.*%281%29%21/)
  expect(decodeURIComponent(decodeURIComponent(sent))).toBe(
    '{"activeId":"6","activeName":"红(1)!","type":"store","shopType":"5A","detailsId":"X1"}',
  )
})

test('a reimbursement needs the kinds that it had and those of its right', () => {
  const filed = { reimbursementId: 1, otherImages: ['a', 'b', 'c', 'd'] }
  const kinds = requiredKinds(
    { gradeList: [{ gradeId: 1, rightsList: [{ rightsId: 2, types: ['hotel'] }] }] },
    '2',
    filed,
  )
  // The right asks for hotel pictures alone; 'other' is required because the filed record already
  // has such images. Its four images exceed the limit of three, yet the missing hotel picture is
  // reported first.
  expect(kinds).toEqual(['other', 'hotel'])
  expect(findFault(toForm(filed), kinds)).toBe('请上传住宿图片')
  expect(findFault({ ...toForm(filed), hotelImages: ['e'] }, kinds)).toBe('最多只能上传3张图片')
})

test('amounts are written without exponents or lost fen', () => {
  // Amounts are in fen. getWang rounds to two significant digits, so 4,250,000 fen, or 42,500
  // yuan, gives 4.3万. amountText cuts instead of rounding, and still writes exactly 10,000 yuan in
  // yuan.
  expect([4_250_000, 388_800, 8_000_000, 125_000_000].map(getWang)).toEqual([
    '4.3万',
    '0.39万',
    '8万',
    '130万',
  ])
  expect([8_200_000, 4_259_999, 1_000_000, 388_800].map(amountText)).toEqual([
    '8.2万',
    '4.25万',
    '10000元',
    '3888元',
  ])
})

const drawn = ({ layout }: GoodNews) => layout.list.flatMap(({ img, text }) => img ?? text ?? [])

test('a slot poster counts only the two large grades', () => {
  const shares = [8, 8, 16, 3].map((wan) => ({
    exchangeItemId: 1,
    gradeAmt: wan * 1e6,
    downPayment: wan * 1e5,
  }))
  const poster = getKaPost(slotsOf(shares))
  // One 万 is 1e6 fen, so 8, 8 and 16 make 320,000 yuan, with a tenth of it as down payment. The
  // share of 3 is left out of both sums.
  expect(poster.data).toMatchObject({ ka: '32000', mu: '320000' })
  expect(drawn(poster).slice(0, 2)).toEqual(['lines_1', '200份顾客体验装，价值19800元'])
})

test('a small record earns the starter rewards, and a million yuan stands alone', () => {
  const starter = getOpenPost({ mu: 250_000 })
  expect(starter.data.mu).toBe('2500元')
  expect(drawn(starter)).toEqual(
    expect.arrayContaining(['repay_11', '开门鸿运', '1份开运礼包，共价值1000元', '零售价70元的体验装']),
  )
  expect(drawn(getOpenPost({ repayment: 1_000_000_000 }))).toEqual(['repay_1'])
})
