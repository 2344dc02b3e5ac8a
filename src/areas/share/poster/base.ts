import type { ParamsOf } from '@/common/api'
import type { PosterSubjects } from '@/common/api/share'
import type { Services } from '@/common/services'
import type { PosterBackground, PosterData } from './types'

interface PosterKind {
  params: Pick<ParamsOf<'GET /api/poster/list'>, 'type' | 'category'>
  /** Stands in when the company has no backgrounds. */
  builtIn: PosterBackground
  /** The company's backgrounds are not used. */
  isFixed?: boolean
}

const PLAIN = { url: '', style: 'style1' }
const FRAMED = { url: '/static/image/post_good.png', style: 'style1' }

const KINDS: Record<keyof PosterSubjects, PosterKind> = {
  shop: { params: { type: 0 }, builtIn: PLAIN },
  invitation: { params: { type: 1 }, builtIn: PLAIN },
  goods: { params: { type: 2 }, builtIn: FRAMED },
  note: { params: { type: 3, category: 'recommendZone' }, builtIn: FRAMED },
  live: { params: { type: 4 }, builtIn: PLAIN, isFixed: true },
}

/**
 * What every poster begins with: the sharer, the code and the backgrounds. A poster function adds its own:
 * `async () => ({ ...(await getPosterBase(services, 'goods', { goods_id, shop_id })), cover, title })`.
 * The share sheet tells of a failure.
 */
export async function getPosterBase<Kind extends keyof PosterSubjects>(
  { $ajax, store }: Pick<Services, '$ajax' | 'store'>,
  kind: Kind,
  subject: PosterSubjects[Kind],
): Promise<PosterData & { bgimg: PosterBackground[] }> {
  const { params, builtIn, isFixed } = KINDS[kind]
  const asked: ParamsOf<'GET /api/poster/list'> = { ...subject, ...params, page: 1, num: 5 }
  const [{ data }] = await Promise.all([
    $ajax('/api/poster/list', asked, { canNoToken: true, noAlert: true }).promise(),
    // A login that has lapsed is answered like a visitor, whose code names no inviter.
    store.userInfo && store.getProfile(true),
  ])
  const { nickname, avatar, qrcode, data: posters } = data ?? {}
  const own = isFixed
    ? []
    : (posters ?? []).map(({ pic, style, describe }) => ({ url: pic, style, describe }))
  return { nickname, avatar, qrcode, bgimg: own.length ? own : [builtIn] }
}
