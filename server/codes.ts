import { randomInt } from 'node:crypto'
import { Refusal } from './endpoint'
import { now } from './model/clock'
import { memory, type Place } from './world'

/** A new code can be had after a minute; the phone's clock and the network are given a second. */
const PAUSE_MS = 59_000
const LIFE_MS = 10 * 60_000

/** No message leaves this server: the code stands in its log, and this one is always taken. */
const ANY_TIME = '888888'

/** The last code by its purpose and phone. */
const sent = memory(() => new Map<string, { code: string; time: number }>())

export function sendCode(place: Place, purpose: string, phone: string) {
  const key = `${purpose} ${phone}`
  const last = sent(place).get(key)
  if (last && now(place) - last.time < PAUSE_MS) throw new Refusal(429, '验证码发送过于频繁，请稍后再试')
  const code = String(randomInt(100_000, 1_000_000))
  sent(place).set(key, { code, time: now(place) })
  console.info(`SMS to ${phone}: ${code}`)
}

export function checkCode(place: Place, purpose: string, phone: string, code: string) {
  const last = sent(place).get(`${purpose} ${phone}`)
  const isRight = last?.code === code && now(place) - last.time < LIFE_MS
  if (!isRight && code !== ANY_TIME) throw new Refusal(400, '验证码错误或已失效')
}
