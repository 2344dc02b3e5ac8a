/*
 * Sends a transfer through `useSendOnce` inside a real `useAction`, with replies that get lost,
 * are refused or succeed. A lost reply leaves the subject open in `services.payments`, and the
 * next `transfer` of the same phone comes upon it before it sends. The mocked modal plays the
 * user's answers, and the number of requests at `PATH` shows whether anything went out twice.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { serverPath } from '@/common/ajax'
import { useApp } from '@/common/services'
import { HttpFailure } from '@/platform/http'
import { mountSetup } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import { useAction } from './action'
import { useSendOnce } from './sendOnce'

const PATH = '/api/test/transfer'

afterEach(() => void vi.useRealTimers())

function open(answers: Answers) {
  const phone = freshServices({ token: 't', answers })
  const look = { place: '流水', open: vi.fn(), reload: vi.fn() }
  const { made: transfer } = mountSetup(phone.services, () => {
    const { $ajax } = useApp()
    const sendOnce = useSendOnce(look)
    return useAction((steps) =>
      sendOnce(steps, { subject: 'transfer', note: '转账 ¥5' }, () =>
        $ajax(serverPath(PATH), {}, { type: 'post' }),
      ),
    )
  })
  return { ...phone, look, transfer }
}

it('sends again only after the user has looked whether the first was done', async () => {
  const replies = [new HttpFailure('timeout'), {}]
  const { transfer, feedback, look, sentTo, services } = open({ [PATH]: () => replies.shift() ?? {} })
  // Answers the notice that follows the lost reply, not the question before a second try.
  feedback.modal.mockResolvedValueOnce(false)
  expect(await transfer()).toBe(false)
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('没有收到“转账 ¥5”的结果')

  // Closing the question without a choice ends the run and opens nothing, while `false` is the
  // button that leads to the flows. Neither sends.
  for (const [answer, looks] of [
    [undefined, 0],
    [false, 1],
  ] as const) {
    feedback.modal.mockResolvedValueOnce(answer)
    expect(await transfer()).toBe(false)
    expect([sentTo(PATH).length, look.open.mock.calls.length]).toEqual([1, looks])
  }

  // Only this yes closes the old entry, so the second request goes out, and its answer closes the
  // new one.
  feedback.modal.mockResolvedValueOnce(true)
  expect(await transfer()).toBe(true)
  expect(sentTo(PATH)).toHaveLength(2)
  expect(services.payments.find('transfer')).toBeUndefined()
})

it('tells the next morning when the first was sent', async () => {
  // Without fake timers this sets the date alone, and promises and timeouts run on as usual.
  vi.setSystemTime('2026-12-31T23:45:10+08:00')
  const { transfer, feedback } = open({ [PATH]: new HttpFailure('timeout') })
  feedback.modal.mockResolvedValue(false)
  await transfer()
  vi.setSystemTime('2027-01-01T08:00:00+08:00')
  await transfer()
  // The time is that of the first sending, not of the question, and is told to the minute.
  const content =
    '上一次“转账 ¥5”没有收到结果（2026-12-31 23:45发出）。请先查看流水：没有成功，或这次是另外一笔，再继续'
  expect(feedback.modal.mock.lastCall?.[0]).toMatchObject({ content, confirmText: '已核对，继续' })
})

it('lets a refused one be tried again at once', async () => {
  const { transfer, feedback, sentTo } = open({ [PATH]: { code: 1, msg: '余额不足' } })
  await transfer()
  await transfer()
  // A refusal is an answer: it closes the entry, so the second try meets no question.
  expect([sentTo(PATH).length, feedback.modal.mock.calls]).toEqual([2, []])
})

it('asks nobody to look who has lost their login, but leads them to the next one', async () => {
  const { transfer, feedback, services, pages, sentTo } = open({ [PATH]: new HttpFailure('timeout') })
  await transfer()
  services.token.remove()
  // Drops the notice of the first try, so that only modals of the second are counted.
  feedback.modal.mockClear()
  await transfer()
  expect([sentTo(PATH).length, feedback.modal.mock.calls]).toEqual([1, []])
  expect(vi.mocked(pages.navigateTo).mock.calls).toEqual([['/pages/login/index?back=1']])
})
