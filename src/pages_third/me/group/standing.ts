import type { TeamDetail } from '@/common/api/activity/group'
import { CONFIRMING } from '@/common/payments'

export type Deed = 'invite' | 'join' | 'again' | 'order' | 'home' | 'tabs'
type Control = [text: string, deed: Deed]

/** What the page says of a team, and what it offers. */
export interface TeamStanding {
  /** None while it is forming. */
  text?: string
  /** The text goes on with the link to the balance. */
  namesBalance?: boolean
  button?: Control
  link?: Control
}

const ENDED = '该拼团已结束'
const ORDER: Control = ['订单详情', 'order']

function failure(isMember: boolean, wasInTime: boolean, isOver: boolean): TeamStanding {
  if (!isMember) return { text: ENDED }
  if (isOver) {
    const reason = wasInTime ? '很遗憾～您本次未拼中' : '超过时间未成团，拼团失败'
    return { text: `${reason}，款项将退回`, namesBalance: true }
  }
  return {
    text: wasInTime
      ? '因库存不足等原因活动终止，拼团失败，款项将原路退回~'
      : '超过时间未成团，拼团失败，款项原路退回~',
  }
}

/** `isPaying`: the user has paid for a place, and the server doesn't know yet. */
export function teamStanding({ group, user }: TeamDetail, isOver: boolean, isPaying: boolean): TeamStanding {
  const isMember = !!user?.order_id
  if (isPaying && !isMember) return { text: CONFIRMING, button: [CONFIRMING, 'order'] }
  switch (group?.state) {
    case 0:
      if (!isMember) return { button: ['我要参团', 'join'] }
      return { button: group.n_remain === 0 ? undefined : ['邀请好友', 'invite'], link: ORDER }
    case 1:
      return {
        text: isMember ? '恭喜你，拼团成功' : '人气太高，已经拼团成功了~',
        button: isMember ? ORDER : ['我要拼团', 'again'],
        link: ['随便逛逛', 'home'],
      }
    case -1:
      return {
        ...failure(isMember, group.fail_type === 2, isOver),
        button: isOver ? ['再拼一次', 'again'] : undefined,
        link: ['随便逛逛', 'tabs'],
      }
    default:
      return {}
  }
}
