import { dataOrNone } from '@/common/ajax/refused'
import type { RequestManner } from '@/common/ajax/types'
import type { Services } from '@/common/services'

/** Somebody whose follower the user can become. */
export interface Inviter {
  code: string
  nickname?: string
  avatar?: string
  /** The company's default inviter. */
  official?: boolean
}

/** The owner of an invitation code, when that person may invite. */
export async function findInviter(
  services: Services,
  code: string,
  loading = false,
): Promise<Inviter | undefined> {
  const asked = services.$ajax('/api/vip/info', { invite_code: code }, { noAlert: true, loading })
  const person = await dataOrNone(services, asked)
  return person?.can_invite ? { code, nickname: person.nickname, avatar: person.avatar } : undefined
}

export async function findOfficialInviter({ $ajax }: Services): Promise<Inviter | undefined> {
  const asked = $ajax('/api/vip/bind/invitor/config/info', {}, { noAlert: true }).promise()
  const person = await asked.then(({ data }) => data).catch(() => undefined)
  if (!person?.inviteCode) return undefined
  return { code: person.inviteCode, nickname: person.nickname, avatar: person.avatar, official: true }
}

/** Makes the user a follower for good. Rejects with the server's refusal. */
export async function bindInviter(
  { $ajax, store }: Services,
  { code, official }: Inviter,
  options: RequestManner,
): Promise<void> {
  const params = { invite_code: code.trim(), ...(official && { type: 1 }) }
  await $ajax('/api/vip/invite_code', params, { type: 'post', ...options }).promise()
  // Until the profile comes again and names the inviter.
  if (store.userInfo) store.userInfo.info.invitor_user_id ||= 1
  store.getProfile(true).catch(() => {})
}
