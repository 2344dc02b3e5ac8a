import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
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
  expect(await open()).toBeNull()
  detail.mockReturnValue(found)
  expect((await open())?.value).toBe('工商银行')
})
