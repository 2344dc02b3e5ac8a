/*
 * Checks a pay password without charging anything, and writes a mark built from the user's id into
 * that user's own info.
 */
import { type Area, endpoint, text } from '../../endpoint'
import { checkPayPassword } from '../../passwords'
import { me } from '../../people'

export const endpoints: Area = {
  'POST /api/user/pay/success': endpoint({
    params: { payPassword: text() },
    answer: (call) => checkPayPassword(call, call.params.payPassword),
  }),
  'POST /api/wx_app/phone/auth': endpoint({
    params: { code: text() },
    ignored: ['errMsg'],
    answer(call) {
      me(call).info.open = `wx-${call.userId}`
    },
  }),
}
