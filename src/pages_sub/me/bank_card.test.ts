/*
 * Mounts the bank card page with faked answers and checks what becomes of typed text when the page
 * is dropped and built anew. A drop is imitated by emptying the body and mounting again with the
 * same services, so what outlasts it must be kept outside the component. The second group changes
 * the server's card during the edit and follows two saves: the first is held back with a notice,
 * the second goes out.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { type } from '../../../tests/support/lossyLine'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import BankCard from './bank_card.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('what was typed outlasts a reload that finds no network, too', async () => {
  const found = { data: { id: 1, bankName: '农业银行', username: '林晓晴' } }
  const detail = vi.fn().mockReturnValue(found)
  const { services } = freshServices({ token: 'token', answers: { '/api/bank/card/detail': detail } })
  const open = async () => {
    document.body.replaceChildren()
    mountComponent(BankCard, services, { url: '/pages_sub/me/bank_card?id=1' })
    await pass()
    return document.querySelector<HTMLInputElement>('input[placeholder*=开户行]')
  }
  await open()
  await tapText('修改银行卡')
  const bank = document.querySelector<HTMLInputElement>('input[placeholder*=开户行]') as HTMLInputElement
  bank.value = '工商银行'
  bank.dispatchEvent(new Event('input'))
  await pass()
  detail.mockReturnValue(new HttpFailure('network'))
  // A failed load leaves the page without its bank field, hence null and not an empty value.
  expect(await open()).toBeNull()
  detail.mockReturnValue(found)
  // The server still answers 农业银行, so 工商银行 can only come from what was kept.
  expect((await open())?.value).toBe('工商银行')
})

const OLD = {
  username: '林晓晴',
  idCard: '1',
  bankName: '农业银行',
  bankCardNo: '6228480402560001',
  phone: '138',
}
const NEW = { ...OLD, bankName: '招商银行', bankCardNo: '6225880137216688' }
const TYPED = '6222021202030002'

// In the first two rows the typed 农行 gives way to the colleague's whole card. In the third the
// typed number goes out with the old bank, not with 招商银行.
test.each([
  ['corrects the bank', { 开户行: '农行' }, false, NEW],
  ['corrects the bank, and finds the page anew,', { 开户行: '农行' }, true, NEW],
  ['has typed a number', { 银行卡号: TYPED }, false, { ...OLD, bankCardNo: TYPED }],
])(
  'whoever %s writes over no card that a colleague has entered, and mixes none',
  async (_, typed, isDropped, sent) => {
    let card = OLD
    const { services, sentTo, feedback } = freshServices({
      token: 'token',
      answers: { '/api/bank/card/detail': () => ({ data: card }), '/api/bank/card/update': {} },
    })
    const open = () => mountComponent(BankCard, services, { url: '/pages_sub/me/bank_card?id=1' })
    open()
    await pass()
    await tapText('修改银行卡')
    for (const [label, text] of Object.entries({ ...typed, 验证码: '888888' })) await type(label, text)
    await pass()
    // The answer reads `card` at each request, so loads from here on bring the colleague's card.
    card = NEW
    if (isDropped) {
      document.body.replaceChildren()
      open()
      await pass()
    }
    const save = async () => {
      document.querySelector('form')?.dispatchEvent(new Event('submit'))
      await pass()
      await tapText('确定')
    }
    await save()
    expect(sentTo('/api/bank/card/update')).toEqual([])
    expect(feedback.toast).toHaveBeenLastCalledWith('银行卡信息已变化，请核对后再保存')
    await save()
    expect(sentTo('/api/bank/card/update')).toMatchObject([sent])
  },
)
