import type { TeamDetail } from '@/common/api/activity/group'
import { getYuan } from '@/common/filters/money'
import { isGiven } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'
import type { RootStore } from '@/common/store/types'
import type { ShareInfo } from '@/platform/pages'

/** Names a team. With a `market_id` it is an over-group's. */
export type TeamLink = Record<'og_id' | 'group_id' | 'market_id', string>

const SHARE_TITLE = '还差%remain%人，%name%团购价%price%元'

/** To whoever wasn't drawn, a formed over-group has failed. */
export function withDraw(detail: TeamDetail): TeamDetail {
  const { group } = detail
  if (group?.state !== 1 || group.lottery_state === 1) return detail
  return { ...detail, group: { ...group, state: -1, fail_type: 2 } }
}

/** The prices are fen; without those of the activity there is neither. */
export function toGood({ goods, group }: TeamDetail) {
  if (!goods) return undefined
  const [spec] = (goods.group ?? goods.over_group)?.spec ?? []
  return {
    img: goods.head?.[0]?.pic_thumb,
    name: goods.goods_name,
    describe: goods.describe,
    n_total: group?.n_total,
    group_price: spec?.group_price,
    origin_price: spec && goods.spec?.[0]?.origin_price,
  }
}

export type TeamGood = NonNullable<ReturnType<typeof toGood>>

export function toShareInfo(
  detail: TeamDetail,
  link: TeamLink,
  { mine, userInfo, companyCode }: Pick<RootStore, 'mine' | 'userInfo' | 'companyCode'>,
): ShareInfo {
  const { img, name, group_price } = toGood(detail) ?? {}
  return {
    // By functions, or a "$&" in the name would be read as a pattern.
    title: (mine.group?.shareTitle || SHARE_TITLE)
      .replace('%price%', () => (isGiven(group_price) ? getYuan(group_price) : ''))
      .replace('%remain%', () => `${detail.group?.n_remain ?? ''}`)
      .replace('%name%', () => name ?? ''),
    imageUrl: img,
    path: pageAddress('/pages/index', {
      invite_code: userInfo?.info.invite_code ?? '',
      url: pageAddress('/pages_third/me/group_detail', link),
      ...(companyCode && { header: companyCode }),
    }),
  }
}
