import type { GuideRecord } from '@/common/api/store/guides'
import { isSameId } from '@/common/method/record'
import type { Services } from '@/common/services'
import { platform } from '@/platform'

const IDENTITY_WORDS = new Map([
  ['manager', '店长'],
  ['clerk', '导购'],
])

export const identityWord = (identity?: string) => IDENTITY_WORDS.get(identity ?? '') ?? ''

/** The user and the store they work in, as far as they can be had. A visitor isn't sent to the login for them. */
export const loadStanding = ({ store, token, workplace }: Services) =>
  Promise.allSettled([token.token && store.getProfile(), store.getShop(), workplace.find()])

const handOverKey = ({ CONFIG }: Services) => `${CONFIG.header_platform}_shopper`

/** From the list to the permission page. */
export function handOver(services: Services, guide: GuideRecord) {
  platform.windowStorage.set(handOverKey(services), { ...guide, _identity: identityWord(guide.identity) })
}

/** A link may name another guide than the one who was handed over last. */
export function takeOver(services: Services, userId?: string): GuideRecord | undefined {
  const guide = platform.windowStorage.get<GuideRecord>(handOverKey(services))
  return guide && isSameId(guide.userId, userId) ? guide : undefined
}
