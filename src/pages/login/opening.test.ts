/*
 * Checks how the login page opens by laying the few values of a row over one usual case and
 * comparing the whole answer. A row therefore shows just what differs from a login that has
 * WeChat, allows passwords and remembers no earlier choice.
 */
import { expect, it } from 'vitest'
import { chooseOpening } from './opening'

type Given = Parameters<typeof chooseOpening>[0]
const usual: Given = {
  companyType: 'social_mall',
  login: {},
  canPassLogin: true,
  hasWxAPP: true,
  lastWay: undefined,
}
const code = { phoneLogined: true, isPassWord: false }
const password = { phoneLogined: true, isPassWord: true }

// In the first row lastWay is 1, yet isPassWord stays false because the phone form is not shown.
it.each<[string, Partial<Given>, object]>([
  ['WeChat first', { lastWay: 1 }, { phoneLogined: false, isPassWord: false }],
  ['no WeChat', { hasWxAPP: false }, code],
  ['no WeChat, password last', { hasWxAPP: false, lastWay: 1 }, password],
  ['password advanced', { hasWxAPP: false, login: { passAdvance: 1 } }, password],
  ['password advanced, code last', { hasWxAPP: false, login: { passAdvance: 1 }, lastWay: 2 }, code],
  ['no passwords', { hasWxAPP: false, canPassLogin: false, lastWay: 1 }, code],
  ['commission', { companyType: 'commission' }, code],
  ['only passwords', { login: { onlyPass: 1 }, canPassLogin: false, lastWay: 2 }, password],
  ['admin', { companyType: 'admin', lastWay: 2 }, password],
])('opens right: %s', (_, given, expected) => {
  expect(chooseOpening({ ...usual, ...given })).toEqual(expected)
})
