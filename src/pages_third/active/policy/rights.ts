import type { ActivityRight, ExchangeItem, PolicyActivity } from '@/common/api/policy/activity'

const KINDS = new Map([
  ['bag', '礼包'],
  ['meeting', '会议'],
  ['gift', '礼品'],
  ['shop', '开店'],
  ['voucher', '凭证'],
])

/** Rights of one kind are numbered where a list has several. */
export function labelOf(
  { rightsName, rightsType = '', rightsId }: ActivityRight,
  list?: ActivityRight[] | null,
) {
  if (rightsName) return rightsName
  const alike = list?.filter((right) => right.rightsType === rightsType) ?? []
  const number = alike.length > 1 ? alike.findIndex((right) => right.rightsId === rightsId) + 1 : ''
  return `${KINDS.get(rightsType) ?? '其它'}${number}`
}

export const placesLeft = (right?: Pick<ActivityRight, 'packNum' | 'packUse'> | null) =>
  Math.max(0, (right?.packNum ?? 0) - (right?.packUse ?? 0))

interface Visit {
  activeId: string
  openUserId?: string
  policyName?: string
  right: ActivityRight
  /** The share to sign up with; without one the page is only viewed. */
  signUp?: ExchangeItem
}

/** The page for meetings and shops. It decodes its parameter twice. */
export function outerPage(
  activity: PolicyActivity,
  { activeId, openUserId, policyName, right, signUp }: Visit,
) {
  const isMeeting = right.rightsType === 'meeting'
  const told = {
    activeId,
    openUserId,
    activeName: activity.activeName,
    type: isMeeting ? 'meeting' : 'store',
    policyNo: activity.rechargePolicyId,
    policyName,
    ...(isMeeting ? { meetingNo: right.meetingNo } : { shopType: '5A' }),
    detailsId: signUp?.exchangeItemNo,
  }
  const once = encodeURIComponent(JSON.stringify(told, (_, value) => value ?? undefined))
  const twice = once.replace(/[%!~'()]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`)
  return `${activity.meetingUrl}?jsonstring=${twice}`
}
