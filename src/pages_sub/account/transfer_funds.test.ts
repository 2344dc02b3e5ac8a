/*
 * Mounts the transfer page, chooses an account, then hides and shows the page with a changed
 * balance. The return must refresh the amount without losing the choice.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import TransferFunds from './transfer_funds.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('whoever comes back sees what is left by then, and finds the chosen account', async () => {
  let amtAvailable = 5000
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/bank/account_info': () => ({ data: { type: 0, amtAvailable } }),
      '/api/bank/rollout/list/account': { data: [{ type: 3 }, { type: 4 }] },
    },
  })
  const { element, page } = mountComponent(TransferFunds, services, {
    url: '/pages_sub/account/transfer_funds?type=0',
  })
  await pass()
  await tapText('请选择')
  await tapText('确定')
  // The answer reads this variable at each request, so only a new request can show 2000 fen as
  // 20.00. The s flag below lets the match span line breaks.
  amtAvailable = 2000
  emit(page, 'onHide')
  emit(page, 'onShow')
  await pass()
  expect(element.textContent).toMatch(/货款账户.*可使用金额 20.00元/s)
})
