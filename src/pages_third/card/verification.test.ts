/*
 * Drives the write-off page by taps and typing, on fake timers and a stubbed server. The way
 * through it is the same each time: tick an item, enter a count, press the write-off button,
 * confirm. The tests disturb that way with bad counts, a list that changes meanwhile and an answer
 * that gets lost. They count the requests sent, since one too many would use up a customer's
 * visits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Verification from './verification.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Uses the first input that isn't disabled, so each test ticks a single item beforehand. Setting
 * the value from code fires no events, hence the input and blur sent by hand.
 */
async function typeCount(text: string) {
  const field = document.querySelector<HTMLInputElement>('input:not([disabled])') ?? expect.unreachable()
  field.value = text
  for (const type of ['input', 'blur']) field.dispatchEvent(new Event(type))
  await pass()
}

test('only ticked items with a count are written off, once', async () => {
  // The index becomes the cardItemId: item 0 has nothing left and must not be listed, item 1 has
  // three visits and item 2 has two.
  const data = [0, 3, 2].map((availableNum, cardItemId) => ({
    cardItemId,
    availableNum,
    userId: 9,
    goodsCombinedName: '体验',
    specName: `剩${availableNum}`,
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
  // Four is more than the three that are left; the request below carries 3.
  await typeCount('4')
  // Coming back to the page must keep the tick and the count, as the button still says 1
  // afterwards.
  emit(page, 'onShow')
  await pass()
  // A double tap on the button must still end in a single request.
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

test('a visit that a colleague has just written off is not written off once more unseen', async () => {
  const item = { cardItemId: 1, availableNum: 3, userId: 9, goodsCombinedName: '体验', specName: '护理' }
  // The answer is a function that copies the item, so each request sees its current count while
  // the page's earlier copy stays as it was.
  const answers = { '/api/cardItem/list': () => ({ data: [{ ...item }] }), '/api/cardItem/verification': {} }
  const { services, sentTo, feedback } = freshServices({ token: 'token', answers })
  mountComponent(Verification, services, { url: '/pages_third/card/verification?id=7' })
  await pass()
  await tapText('体验 护理')
  await typeCount('2')
  await tapText('核销(1)')
  // The count drops from 3 to 2 while the confirmation is open. The entered 2 would still fit, yet
  // the page must stop and show the change first.
  item.availableNum = 2
  await tapText('确定')
  expect(feedback.toast).toHaveBeenCalledWith('内容已更新，请核对后再操作')
  expect(sentTo('/api/cardItem/verification')).toEqual([])
  // Once the new count has been shown, the same two taps go through.
  for (const text of ['核销(1)', '确定']) await tapText(text)
  expect(sentTo('/api/cardItem/verification')).toMatchObject([{ items: [{ num: 2 }] }])
})

test('a write-off whose answer is lost shows what is left, and is not sent again unasked', async () => {
  const item = { cardItemId: 1, availableNum: 3, userId: 9, goodsCombinedName: '体验', specName: '护理' }
  const VERIFY = '/api/cardItem/verification'
  const answers = {
    '/api/cardItem/list': () => ({ data: [{ ...item }] }),
    // The server does write off two of the three visits, and only its answer fails. The page can't
    // tell this from a request that never arrived.
    [VERIFY]: () => {
      item.availableNum = 1
      return new HttpFailure('timeout')
    },
  }
  const { services, sentTo, feedback } = freshServices({ token: 'token', answers })
  mountComponent(Verification, services, { url: '/pages_third/card/verification?id=7' })
  await pass()
  // This refuses the warning that the page gives before sending again.
  feedback.modal.mockResolvedValue(false)
  await tapText('体验 护理')
  await typeCount('2')
  // The second round meets that warning, so only the first one reaches the server.
  for (let time = 0; time < 2; time++) for (const text of ['核销(1)', '确定']) await tapText(text)
  expect(sentTo(VERIFY)).toHaveLength(1)
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('请先查看剩余次数')
  expect(sentTo('/api/cardItem/list').length).toBeGreaterThan(1)
})
