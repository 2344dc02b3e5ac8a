/*
 * Checks that isPermitted() asks for a new profile only when the held one lacks the right, and
 * what each answer leads to.
 */
import { expect, it } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { freshServices } from '../../../tests/support/services'
import { isPermitted } from './rights'

const profile = (order: 0 | 1) => ({ info: { user_id: 1 }, permission: { order, operate: 0, invite: 0 } })

// The columns after the title are the right held, the server's answer, the outcome and the number
// of requests.
it.each([
  ['has a right waits for no request', 1, {}, true, 0],
  ['has been granted one is not refused by an old profile', 0, { data: profile(1) }, true, 1],
  ['has none is refused', 0, { data: profile(0) }, false, 1],
  ['can’t be asked about stays refused', 0, new HttpFailure('network'), false, 1],
  ['has lost the login is led to the next one', 0, { code: -23, msg: '请先登录' }, -23, 1],
] as const)('a dealer who %s', async (_, held, answer, outcome, asked) => {
  const { services, sent } = freshServices({ token: 't', answers: { '/api/user/profile': answer } })
  Object.assign(services.store, { homeConfig: { app: { purpose: 'dealer' } }, userInfo: profile(held) })
  // A rejection is turned into its code, so -23 can't be mistaken for a refusal, which is false.
  expect(await isPermitted(services, 'order').catch(({ code }) => code)).toBe(outcome)
  expect(sent).toHaveLength(asked)
})
