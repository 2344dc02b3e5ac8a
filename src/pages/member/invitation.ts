import type { LevelCount } from '@/common/api/member/home'

const SHARE_TITLE = '%name%邀请您领取正品好货，点击进入享受更多优惠'

export const shareTitle = (title?: string, nickname?: string) =>
  (title || SHARE_TITLE).replace('%name%', () => nickname ?? '')

/** The levels whose invitees are listed. A commission company shows members to members, and fans to fans. */
export const listedLevels = (team: LevelCount[], isCommission: boolean, isMember: boolean) =>
  team
    .map(({ level }) => level)
    .filter((level) => !isCommission || level > 0 === isMember)
    .join(',')
