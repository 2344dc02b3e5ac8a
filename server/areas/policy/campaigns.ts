/*
 * Holds the campaigns, which are fixed, and the changing records around them: repayments, shares
 * and sign-ups, each kept apart for every place. The other policy areas reach shares through the
 * finders here, which check the owner and throw a refusal instead of returning nothing. Rights are
 * not stored on a share but read from its grade, and how much of them is used is counted
 * elsewhere.
 */
import type { ActivityGrade, ActivityRight, PolicyActivity } from '@/common/api/policy/activity'
import { Refusal } from '../../endpoint'
import { DAY } from '../../model/clock'
import { activeDealer } from '../../model/dealers'
import { memory, type Place } from '../../world'

export type User = Place & { userId: number }
/**
 * packNum is required here, so that sums over rights need no fallback.
 */
export type Right = ActivityRight & { packNum: number }
export type Grade = Required<Omit<ActivityGrade, 'rightsList'>> & { rightsList: Right[] }

/**
 * Shares can be taken only while the state is 1.
 */
export interface Campaign extends Required<Pick<PolicyActivity, 'activeName' | 'activeType' | 'state'>> {
  id: number
  rechargePolicyId: number
  /** Gift-pack money is paid into the first. */
  rightsPolicyList: number[]
  grades: Grade[]
}

/**
 * One grade taken by one user, with the campaign and grade held as objects and not by id. The same
 * grade taken twice makes two shares, each with its own full set of rights.
 */
export interface Share {
  id: number
  userId: number
  campaign: Campaign
  grade: Grade
  time: number
}

export const SIGN_UP_PAGE = '/dev/site/sign-up'

/**
 * Each rightId has to match the rightsId of a meeting right below: meeting 71 goes with right 2,
 * meeting 72 with right 3.
 */
export const MEETINGS = [
  { meetingId: 71, rightId: 2, meetingName: '春季财富峰会', address: '杭州国际博览中心' },
  { meetingId: 72, rightId: 3, meetingName: '店长成长训练营', address: '广州白云国际会议中心' },
]

/**
 * Shared with the count of opened shops, which adds the sign-ups recorded under this right.
 */
export const SHOP_RIGHT = 5

/** A grade's rights grow with its size. The gift pack counts in yuan. */
const rights = (size: number): Right[] => [
  { rightsId: 1, rightsType: 'bag', packNum: 800 * size },
  {
    rightsId: 2,
    rightsType: 'meeting',
    packNum: 3 * size,
    meetingNo: 'M71',
    isAllow: true,
    types: ['come', 'hotel'],
  },
  { rightsId: 3, rightsType: 'meeting', packNum: size, meetingNo: 'M72', isAllow: false },
  { rightsId: 4, rightsType: 'gift', packNum: 2 * size },
  { rightsId: SHOP_RIGHT, rightsType: 'shop', packNum: 2 * size },
  { rightsId: 6, rightsType: 'voucher', packNum: 3 * size },
]

/**
 * Ids run on from the first and the size from 1, so grades(11) gives B the id 12 and size 2, with
 * 1,600 yuan of gift pack, 4 gifts and 4 shops. Starting points must lie at least three apart, or
 * the ids of two campaigns overlap.
 */
const grades = (first: number): Grade[] =>
  [
    { gradeName: 'A', gradeAmt: 3_000_000, downPayment: 300_000, selectable: true },
    { gradeName: 'B', gradeAmt: 8_000_000, downPayment: 800_000, selectable: true },
    { gradeName: 'C', gradeAmt: 16_000_000, downPayment: 1_600_000, selectable: false },
  ].map((grade, at) => ({ ...grade, gradeId: first + at, rightsList: rights(at + 1) }))

/**
 * The order matters: the starting shares are made from the first two entries.
 */
const CAMPAIGNS: Campaign[] = [
  {
    id: 601,
    activeName: '开门红回款政策',
    activeType: 'common',
    state: 1,
    rechargePolicyId: 501,
    rightsPolicyList: [501, 502],
    grades: grades(11),
  },
  {
    id: 602,
    activeName: '年终卡位赛',
    activeType: 'hold',
    state: 1,
    rechargePolicyId: 502,
    rightsPolicyList: [502],
    grades: grades(21),
  },
  {
    id: 603,
    activeName: '去年秋季订货会',
    activeType: 'common',
    state: 2,
    rechargePolicyId: 504,
    rightsPolicyList: [504],
    grades: grades(31),
  },
]

/** The dealer who has taken part already. */
export const VETERAN = 2001
export const daysAgo = (days: number) => Date.now() - days * DAY

/**
 * Together 20,000,000 in pool 501 and 2,000,000 in pool 502, enough to cover the starting shares
 * below.
 */
export const repayments = memory(() => [
  { id: 1, userId: VETERAN, poolId: 501, amount: 12_000_000, time: daysAgo(30) },
  { id: 2, userId: VETERAN, poolId: 502, amount: 2_000_000, time: daysAgo(21) },
  { id: 3, userId: VETERAN, poolId: 501, amount: 8_000_000, time: daysAgo(12) },
])

/**
 * Grade B of the first two campaigns, which makes the share ids 6011 and 6021.
 */
export const shares = memory((): Share[] =>
  CAMPAIGNS.slice(0, 2).flatMap((campaign) =>
    campaign.grades
      .slice(1, 2)
      .map((grade) => ({ id: campaign.id * 10 + 1, userId: VETERAN, campaign, grade, time: daysAgo(10) })),
  ),
)

/** Who has been signed up for a meeting or a shop on the company's page. */
export const signUps = memory(() => ['林晓晴', '周雨桐'].map((name) => ({ shareId: 6011, rightId: 2, name })))

/**
 * A share can have sign-ups for several rights, so both ids have to match.
 */
export const signedUp = (place: Place, { id }: Share, rightId: number) =>
  signUps(place).filter((one) => one.shareId === id && one.rightId === rightId).length

export function findCampaign(user: User, activeId: number): Campaign {
  const campaign = CAMPAIGNS.find(({ id }) => id === activeId)
  // A tenant without pools has nothing to repay into, and gets the same answer as for an unknown
  // campaign.
  if (!campaign || !user.tenant.pools.length) throw new Refusal(404, '活动不存在')
  // The result is dropped, so the call counts only for what it does itself; it runs after the
  // lookup, so an unknown campaign is answered first.
  activeDealer(user)
  return campaign
}

export const sharesIn = (user: User, { id }: Campaign) =>
  shares(user).filter(({ userId, campaign }) => userId === user.userId && campaign.id === id)

export function findShare(user: User, shareId: number): Share {
  // Another user's share gets the same answer as one that does not exist.
  const share = shares(user).find(({ id, userId }) => id === shareId && userId === user.userId)
  if (!share) throw new Refusal(404, '权益不存在')
  return share
}

/** How many of a kind of right a share carries. */
export const allotted = ({ grade }: Share, kind: string) =>
  grade.rightsList.find(({ rightsType }) => rightsType === kind)?.packNum ?? 0
