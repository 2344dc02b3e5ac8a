import { createHash } from 'node:crypto'
import type { PasswordKind } from '@/common/api/account'
import { Refusal } from './endpoint'
import { memory, type Place } from './world'

export const digest = (text: string) => createHash('md5').update(text).digest('hex')

/**
 * The digests of the users' passwords by their ids. Whoever has a phone begins with "velmora1" for the
 * login and "123456" for payments, except the one with nothing yet.
 */
export const passwords = memory(
  ({ people }) =>
    new Map<number, Partial<Record<PasswordKind, string>>>(
      people.map(({ info }) => {
        const hasNone = !info.phone || info.user_id % 10 === 8
        return [info.user_id, hasNone ? {} : { account: digest('velmora1'), payment: digest('123456') }]
      }),
    ),
)

/** Before money or stock moves on the user's word. `given` is the digest that the app sends. */
export function checkPayPassword(call: Place & { userId: number }, given: string | undefined) {
  const held = passwords(call).get(call.userId)?.payment
  if (!held) throw new Refusal(1, '请先设置支付密码')
  if (given !== held) throw new Refusal(1, '支付密码错误')
}
