import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Verification from './verification.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function typeCount(text: string) {
  const field = document.querySelector<HTMLInputElement>('input:not([disabled])') ?? expect.unreachable()
  field.value = text
  for (const type of ['input', 'blur']) field.dispatchEvent(new Event(type))
  await pass()
}

test('only ticked items with a count are written off, once', async () => {
  const data = [0, 3, 2].map((availableNum, cardItemId) => ({
    ...{ cardItemId, availableNum, userId: 9 },
    ...{ goodsCombinedName: '体验', specName: `剩${availableNum}` },
  }))
  const answers = { '/api/cardItem/list': { data }, '/api/cardItem/verification': {} }
  const { services, sent, feedback } = freshServices({ token: 'token', answers })
  const { page } = mountComponent(Verification, services, { url: '/pages_third/card/verification?id=7' })
  await pass()
  expect(document.body.textContent).not.toContain('剩0')

  await tapText('核销(0)')
  await tapText('体验 剩3')
  await typeCount('0')
  await tapText('核销(1)')
  await typeCount('4')
  emit(page, 'onShow')
  await pass()
  await tapText('核销(1)')
  await tapText('核销(1)')
  await tapText('确定')

  expect(vi.mocked(feedback.toast).mock.calls.flatMap(([text]) => text)).toEqual([
    '请选择核销商品',
    '核销次数不能小于1',
    '已核销',
  ])
  expect(sent.filter(({ method }) => method === 'POST').map(({ params }) => params)).toEqual([
    { items: [{ cardItemId: 1, num: 3, userId: 9 }] },
  ])
})
