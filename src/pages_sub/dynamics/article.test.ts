/*
 * Pins the texts around an article or course: the length of a trial, the age of a post and the
 * notice on locked content.
 */
import { expect, it } from 'vitest'
import { noticeOf, timeText, trialText } from './article'

const DAY = 86_400_000

it.each([
  [90, '1分30秒'],
  [45.9, '45秒'],
  [180, '3分钟'],
  [0.5, '0分钟'],
])('a trial of %d seconds is %s', (seconds, text) => expect(trialText(seconds)).toBe(text))

it.each([
  [-1, ''],
  [30_000, '刚刚'],
  [59 * 60_000, '59分钟前'],
  [29 * DAY, '4周前'],
  [364 * DAY, '12月前'],
  [400 * DAY, '1年前'],
])('an age of %d ms is "%s"', (age, text) => {
  // The stored time names no zone and is read as UTC+8, so ages start from that same instant.
  expect(
    timeText({ createdAt: '2024-03-01 08:00:00' }, new Date('2024-03-01T08:00+08:00').getTime() + age),
  ).toBe(text)
})

it('locks a course by its time, and an article as the server says', () => {
  const unLockTime = new Date('2199-01-02T03:04:05+08:00').getTime()
  expect(noticeOf({ formatType: 'audio', unLockTime })).toBe(
    '此课程未解锁，暂不能收听\n解锁时间：2199-01-02 03:04:05',
  )
  // A course goes by its time alone, so the server's lock flag changes nothing here.
  expect(noticeOf({ formatType: 'video', unLockTime: -1, isLock: 1 })).toBeUndefined()
  // For an article it is the reverse: a future time without the flag locks nothing.
  expect(noticeOf({ unLockTime })).toBeUndefined()
  expect(noticeOf({ unLockTime, isLock: 1 })).toContain('暂不能观看')
  expect(noticeOf({ unLockTime, isLock: 1, error: { code: 'Con010002' } })).toContain('等级不足')
})
