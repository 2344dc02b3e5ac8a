import { type Call, type Endpoint, Refusal } from '../../endpoint'

/** The same endpoint for the enterprise chat, where a missing login has a code of its own. */
export const external = <C extends string>(plain: Endpoint<C> | undefined): Endpoint<`${C}_external`> => ({
  params: plain?.params,
  login: 'optional',
  answer(call: Call) {
    if (!call.userId) throw new Refusal(-33, '企业微信登录已失效')
    return plain?.answer(call)
  },
})
