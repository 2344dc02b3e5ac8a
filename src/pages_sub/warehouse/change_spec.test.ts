/*
 * Plays one conversion of pieces between two specs against a small server whose answer is lost
 * after it has done the work. The page has to load the stock again, show it, and not send the
 * change a second time. What it keeps in the window storage is looked at before and during the
 * request, since a draft left there would be offered again.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import ChangeSpec from './change_spec.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('converts pieces once when the answer is lost, and shows what is held then', async () => {
  const items = [
    { specId: 1, specName: '大', num: 8 },
    { specId: 2, specName: '小', num: 3 },
  ]
  const CONVERT = '/api/dealer/transfer_spec/confirm'
  const kept = () => platform.windowStorage.get('conversion_1')
  let keptAsSent: unknown
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      '/api/dealer/transfer_spec/list': () => ({
        data: structuredClone([{ goodsId: 1, specs: [{ total: 11, items }] }]),
      }),
      // Applies the signed changes, -2 and +2 here, to the stock before failing, so 8 and 3 become
      // 6 and 5.
      [CONVERT]({ params }) {
        keptAsSent = kept()
        const changes = params.specs as typeof items
        for (const item of items) item.num += changes.find(({ specId }) => specId === item.specId)?.num ?? 0
        return new HttpFailure('timeout')
      },
    },
  })
  const { element } = mountComponent(ChangeSpec, services)
  await pass()
  const boxes = () => [...element.querySelectorAll<HTMLInputElement>('input')]
  for (const [at, count] of ['6', '5'].entries()) {
    const box = boxes()[at] ?? expect.unreachable()
    box.value = count
    for (const type of ['input', 'blur']) box.dispatchEvent(new Event(type))
    await pass()
  }
  // The typed draft is kept until it is sent.
  expect(kept()).toHaveLength(1)
  // The last tap finds counts equal to the stock, so nothing is left to send.
  for (const text of ['确认转换', '确定', '确认转换']) await tapText(text)
  // A phone that drops the page by then would offer them once more.
  expect(keptAsSent).toEqual([])
  expect(boxes().map(({ value }) => value)).toEqual(['6', '5'])
  expect([items.map(({ num }) => num), sentTo(CONVERT).length]).toEqual([[6, 5], 1])
})
