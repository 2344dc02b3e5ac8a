import type { Flag } from '..'
import type { WithdrawTip } from '../withdraw'

declare module '../home' {
  interface MineConfig {
    member?: MemberSettings
  }
}

/** The company's settings of its membership programme. No defaults are merged in. */
export interface MemberSettings {
  /** Behind the head of the member home. */
  hdMainImg?: string
  tag?: MemberTagRule[]
  /** The company's word for the mentor. */
  masterName?: string
  masterNameNew?: string
  masterNameOld?: string
  masterIsInvitor?: Flag

  /** The notice of the month's objective: its picture, and the style of its text. */
  objective?: { bg?: string; textStl?: Record<string, string | number> }
  accountDataTab?: AccountCell[]
  showMemberWeekMonthData?: Flag
  salesSchedule?: Flag
  showSettlementIncome?: Flag

  invitePic?: string
  hideProfit?: Flag
  /** 2: two columns. */
  profitCell?: number | string
  hideTeam?: Flag
  teamTitle?: string
  teamCountTitle?: string

  /** No upgrade rights. */
  hideOpen?: Flag
  /** A picture in place of the rights, and the page that it opens. */
  upImg?: string
  upImgUrl?: string
  rightList?: RightsItem[]
  /** The picture of the college. */
  articlePic?: string
  /** In place of the gift goods. */
  openPic?: OpenPicture[]
  hideOpenGoods?: Flag
  openGoodsTitle?: string
  openGoodsCell?: number | string

  /** At the top of the invitation page. */
  topImg?: string
  /** The share card that invites members. Its title's first "%name%" stands for the nickname. */
  inviteTitle?: string
  inviteCover?: string
  sharePath?: string

  /** Stand in place of the withdraw pages' own tips. */
  cashOutTip?: WithdrawTip[] | null
  hideCashOutTime?: Flag
}

/** Pictures of levels, by the value at a dotted path: `key` into one's own record, `listKey` into a team's row. */
export interface MemberTagRule {
  key: string
  listKey?: string
  val: Record<string, string>
}

/** A figure that the company has chosen to show. */
export interface AccountCell {
  label: string
  /** Where it stands in the record of figures. */
  value: string
  /** A display filter: "getYuan", or "number" for a plain count. */
  filter?: string
  url?: string
  showInOther?: Flag
  /** The income page leaves it out. */
  isHiden?: Flag
}

export interface OpenPicture {
  img?: string
  url?: string
  /** The levels that see it, both included. */
  minLevel?: number | null
  maxLevel?: number | null
  noMargin?: Flag
}

export interface RightsItem {
  name?: string
  pic?: string
  desc?: string
}
