/*
 * Keeps the extra logins that a user hands out for the own account. findSubAccount turns a login
 * into its owner's id and a key, and the endpoints let the owner list, add, change and remove
 * them. Sessions are ended by that same key, so keyOf must give the same text at sign-in and at
 * removal. Entries are shared by all owners in one list, and the endpoints reach existing ones
 * through `own` or findOwn.
 */
import type { SubAccount } from '@/common/api/wallet/subAccounts'
import { type Area, type Call, endpoint, id, optional, paged, paging, Refusal, text } from '../../endpoint'
import { nextId } from '../../model/ids'
import { digest } from '../../passwords'
import { endLoginsOf } from '../../sessions'
import { memory, type Place } from '../../world'

/**
 * Both added fields stay on the server: toRecord picks the three that may be sent.
 */
interface Kept extends SubAccount {
  ownerId?: number
  /**
   * Compared as it stands, so sign-in has to pass the same digest that was stored.
   */
  password: string
}

/** The newest first. The main user begins with two. */
const kept = memory(({ people }): Kept[] =>
  [
    { acctId: 902, name: '王会计', account: 'caiwu2024' },
    { acctId: 901, name: '李小仓', account: 'cangku01' },
  ].map((one) => ({ ...one, ownerId: people[0]?.info.user_id, password: digest('velmora1') })),
)

/** By which its logins are known. */
const keyOf = ({ tenant }: Place, { acctId }: Kept) => `${tenant.code} ${acctId}`

/** With which somebody signs in to the account of its owner. */
export function findSubAccount(place: Place, account: string, password: string) {
  // The owner is not asked for, which works because an account name is given out once for all
  // owners.
  const found = kept(place).find((one) => one.account === account && one.password === password)
  return found && { ownerId: found.ownerId, key: keyOf(place, found) }
}

const own = (call: Call<unknown>) => kept(call).filter(({ ownerId }) => ownerId === call.userId)
const toRecord = ({ acctId, name, account }: Kept): SubAccount => ({ acctId, name, account })

function findOwn(call: Call<{ acctId: number }>): Kept {
  // The id of somebody else's sub-account ends in the same 404 as an unknown one.
  const found = own(call).find(({ acctId }) => acctId === call.params.acctId)
  if (!found) throw new Refusal(404, '子帐号不存在')
  return found
}

const name = text(/^.{1,20}$/)
const password = text(/^[\da-f]{32}$/)

export const endpoints: Area = {
  'GET /api/user/sub_account/list': endpoint({
    params: paging,
    answer: (call) => paged(own(call).map(toRecord), call.params),
  }),
  'GET /api/user/sub_account/info': endpoint({
    params: { acctId: id() },
    answer: (call) => toRecord(findOwn(call)),
  }),
  'POST /api/user/sub_account/add': endpoint({
    params: { name, account: text(/^[\da-z]{6,15}$/i), password },
    answer(call) {
      // Looks through the entries of all owners, not only the caller's, since sign-in goes by the
      // name alone.
      if (kept(call).some(({ account }) => account === call.params.account))
        throw new Refusal(1, '该帐号已被使用')
      // Put at the front to keep the newest first.
      kept(call).unshift({ ...call.params, acctId: nextId(call), ownerId: call.userId })
    },
  }),
  'POST /api/user/sub_account/modify': endpoint({
    params: { acctId: id(), name, password: optional(password) },
    answer(call) {
      const found = findOwn(call)
      const { name, password } = call.params
      found.name = name
      // Without a new password the old one stays and running logins go on; a change of name alone
      // signs nobody out.
      if (!password) return
      found.password = password
      endLoginsOf(call.world, keyOf(call, found))
    },
  }),
  'POST /api/user/sub_account/delete': endpoint({
    params: { acctId: id() },
    answer(call) {
      const found = findOwn(call)
      // findOwn returns the very object in the list, so indexOf finds it. A copy would give -1,
      // and splice would remove the last entry instead.
      kept(call).splice(kept(call).indexOf(found), 1)
      // Removing the entry only stops new sign-ins; those already signed in are ended here.
      endLoginsOf(call.world, keyOf(call, found))
    },
  }),
}
