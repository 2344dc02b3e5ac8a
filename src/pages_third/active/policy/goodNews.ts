/*
 * Composes two kinds of celebration poster as plain data: a layout of items plus the texts that
 * fill them. The slot poster picks its look from the target amount. The repayment poster first
 * reduces shares or a record to a tally and a total; the total then picks background, heading and
 * colour, while the tally picks the rewards. Pictures stay bare names until `withArtwork` turns
 * them into addresses. Amounts come in as fen, but the slot tiers and the tally's sizes are yuan.
 */
import { type PosterItem, type PosterLayout, type PosterManner, TEXT } from '@/areas/share/post/items'
import type { ExchangeItem } from '@/common/api/policy/activity'
import { sum } from '@/common/method/number'
import { NO_SHARES, rewardsOf, slotLines, type Tally } from './rewards'

/** Ten thousand yuan, in fen. */
const WAN = 1_000_000
const GOLD = '#f8dbb9'
/** So narrow that each character has a line of its own. */
const VERTICAL = 9

export const GOOD_NEWS_MANNER: PosterManner = {
  baseline: 'alphabetic',
  drop: (size) => size - 15,
  cut: (line) => `${line}...`,
}

/** Fen as ten-thousands of yuan, to two significant digits. */
export const getWang = (fen?: number) => `${Number((Number(fen) || 0).toPrecision(2)) / WAN}万`

/** Its pictures are named, not addressed: see `withArtwork`. */
export interface GoodNews {
  layout: PosterLayout
  data: Record<string, string | undefined>
}

/**
 * Whom the poster names; both kinds of poster share these two texts.
 */
interface Honoured {
  name?: string
  member?: string
}

/**
 * The background comes first in the list and fills the whole 900 by 1800 canvas.
 */
const poster = (background: string, items: PosterItem[], data: GoodNews['data']): GoodNews => ({
  layout: {
    width: 900,
    height: 1800,
    list: [{ type: 'img', img: background, x: 0, y: 0, w: 900, h: 1800 }, ...items],
  },
  data,
})

/** Gives the pictures their addresses, in the scheme of the page that fetches them. */
export function withArtwork(layout: PosterLayout, pattern: string, protocol: string): PosterLayout {
  // Only a page on "http:" gets "http:"; any other scheme ends up with "https:". Items without a
  // picture keep their empty `img`.
  const address = pattern.replace(/^https?:/, protocol === 'http:' ? protocol : 'https:')
  return {
    ...layout,
    list: layout.list.map((item) => ({ ...item, img: item.img && address.replace('{name}', item.img) })),
  }
}

/**
 * Ordered from high to low, because the first tier that the target reaches is taken. In whole
 * yuan: 60,000 gets `slot_3`, and anything under 30,000 gets `LOWEST_SLOT`.
 */
const SLOT_TIERS = [
  { from: 160_000, picture: 'slot_5', stroke: '#a65614' },
  { from: 80_000, picture: 'slot_4', stroke: '#c10015' },
  { from: 50_000, picture: 'slot_3', stroke: '#f5378d' },
  { from: 30_000, picture: 'slot_2', stroke: '#4710c2' },
]
const LOWEST_SLOT = { picture: 'slot_1', stroke: '#0b34f0' }

/**
 * Takes numbers and numeric strings and drops the rest of a yuan: "12345" gives 123. What can't be
 * read as a number gives 0.
 */
const wholeYuan = (fen: unknown) => Math.trunc((Number.parseInt(String(fen), 10) || 0) / 100)

/** The slot poster: the deposit `ka` and the target `mu`, in fen. */
export function getKaPost({
  name,
  member,
  ka,
  mu,
  tips,
}: Honoured & { ka: unknown; mu: unknown; tips?: string[] }) {
  const target = wholeYuan(mu)
  const { picture, stroke } = SLOT_TIERS.find(({ from }) => target >= from) ?? LOWEST_SLOT
  const upright = { type: 'text', color: '#ffc892', w: VERTICAL, strokeStyle: stroke } as const
  const amount = { type: 'text', x: 530, size: 48, color: '#ffd4a5' } as const
  const lines = (tips ? [1153, 1202, 1253] : []).map(
    (y, at): PosterItem => ({ type: 'text', text: tips?.[at], x: 190, y, size: 30, color: '#924a10' }),
  )
  return poster(
    tips ? `lines_${target >= 160_000 ? 1 : 2}` : picture,
    [
      { ...upright, lei: 'name', x: 720, y: 440, size: 50 },
      { ...upright, lei: 'member', x: 810, y: 400, size: 40 },
      { ...amount, lei: 'ka', y: 985, template: `卡位 ${TEXT} 元` },
      { ...amount, lei: 'mu', y: 1055, template: `目标 ${TEXT} 元` },
      ...lines,
    ],
    { name, member, ka: String(wholeYuan(ka)), mu: String(target) },
  )
}

/** Only shares of 80,000 and 160,000 yuan count on a slot poster. */
export function slotsOf(shares: ExchangeItem[]) {
  // The grade must match exactly, in fen: 8 × `WAN` is 80,000 yuan.
  const small = shares.filter(({ gradeAmt }) => gradeAmt === 8 * WAN)
  const large = shares.filter(({ gradeAmt }) => gradeAmt === 16 * WAN)
  return {
    ka: sum([...small, ...large], ({ downPayment }) => downPayment ?? 0),
    mu: (8 * small.length + 16 * large.length) * WAN,
    tips: slotLines(small.length, large.length),
  }
}

/** A record's amount counts as one share of the size that it has reached. */
const RECORD_TIERS: { from: number; size: keyof Tally; total: number }[] = [
  { from: 5_000_000, size: 42500, total: 5_000_000 },
  { from: 3_000_000, size: 30000, total: 3_000_000 },
  { from: 800_000, size: 8000, total: 800_000 },
  { from: 388_800, size: 3888, total: 388_800 },
  { from: 1, size: 1000, total: 100_000 },
]

/** The totals from which each background is used; the last is for less. */
const BACKGROUNDS = [
  100 * WAN,
  48 * WAN,
  32 * WAN,
  16 * WAN,
  10 * WAN,
  8 * WAN,
  4_250_000,
  3 * WAN,
  800_000,
  388_800,
]
/**
 * From this rank on, which means totals under 4,250,000 fen, the badge and the rewards sit 70
 * lower.
 */
const FIRST_LOWERED = 8

const headingOf = (total: number) =>
  total >= 48 * WAN ? '独占鳌头' : total >= 32 * WAN ? '实力标杆' : '开门鸿运'

/**
 * Ordered from low to high for the same kind of first match; totals of 10 × `WAN` and more fall
 * through to `RED`.
 */
const HEADING_COLOURS = [
  { below: 3 * WAN, colour: '#002d68' },
  { below: 8 * WAN, colour: '#621990' },
  { below: 10 * WAN, colour: '#0b586c' },
]
const RED = '#c22626'

/**
 * Cuts off instead of rounding: 1,234,567 fen gives "1.23万". Exactly `WAN` is still written in
 * yuan, as "10000元".
 */
export const amountText = (fen: number) =>
  fen > WAN ? `${Math.trunc(fen / 10_000) / 100}万` : `${Math.trunc(fen / 100)}元`

interface Repaid extends Honoured {
  specialIdentity?: boolean
  shares?: ExchangeItem[]
  repayment?: number
  /** The amount of a good-news record. */
  mu?: number
}

/**
 * Shares are counted by size in yuan, leaving out unknown sizes and 1000; only those from 42,500
 * up add to the total. A record of 900,000 fen reaches the 800,000 tier, so it counts as one share
 * of 8000 with a total of 800,000.
 */
function tallyOf({ shares = [], repayment, mu = 0 }: Repaid) {
  // A copy, since the counts are raised in place and `NO_SHARES` is shared.
  const tally = { ...NO_SHARES }
  let total = 0
  for (const { gradeAmt = 0 } of shares) {
    const size = (gradeAmt / 100) as keyof Tally
    if (size in tally && size !== 1000) tally[size]++
    if (size in tally && size >= 42500) total += gradeAmt
  }
  const tier = RECORD_TIERS.find(({ from }) => mu >= from)
  if (tier) tally[tier.size] = 1
  // A given repayment wins, even one of 0, then the record's tier, then the sum of the shares.
  return { tally, total: repayment ?? tier?.total ?? total }
}

/**
 * `row` runs on across the entries, so an entry of several rows pushes the later ones down. The
 * dot reads it before the entry's own rows raise it: after entries of one and five rows, the third
 * dot is at `top` + 39 × 6 - 8.
 */
function rewardItems(entries: string[][], top: number): PosterItem[] {
  let row = 0
  return entries.flatMap((rows, at): PosterItem[] => [
    { type: 'dot', x: 100, y: top + 39 * row - 8, w: 16, bgc: GOLD, text: String(at + 1), color: '#7a110f' },
    ...rows.map((text): PosterItem => ({ type: 'text', text, x: 140, y: top + 39 * row++ - 10, size: 24 })),
  ])
}

const REPAID = { type: 'text', lei: 'mu', template: `回款${TEXT}`, lineWidth: 5 } as const
const IN_GOLD = { type: 'text', color: GOLD } as const

/** From a million yuan up the amount stands alone. */
const GRAND: PosterItem[] = [
  { ...IN_GOLD, lei: 'member', x: 730, y: 800, size: 50, w: VERTICAL },
  { ...IN_GOLD, lei: 'name', x: 800, y: 850, size: 64, w: VERTICAL, strokeStyle: GOLD, lineWidth: 4 },
  { ...REPAID, x: 450, y: 1290, size: 78, center: true, color: RED, strokeStyle: RED },
]

/** The repayment poster, with the rewards that were earned. */
export function getOpenPost(repaid: Repaid): GoodNews {
  const { tally, total } = tallyOf(repaid)
  // The amount shown is the record's own, not its tier: 900,000 fen reads "9000元" though the total
  // is 800,000.
  const data = { name: repaid.name, member: repaid.member, mu: amountText(repaid.mu || total) }
  // One more than the number of thresholds above the total. For 800,000 fen eight are higher,
  // which gives `repay_9`; a total below them all gives `repay_11`.
  const rank = BACKGROUNDS.filter((from) => total < from).length + 1
  // The top background has no room for rewards in this layout, so the tally is left unused.
  if (rank === 1) return poster('repay_1', GRAND, data)
  const shift = rank >= FIRST_LOWERED ? 70 : 0
  const color = HEADING_COLOURS.find(({ below }) => total < below)?.colour ?? RED
  const badge = repaid.specialIdentity
    ? { img: 'badge_special', x: 90, w: 723, h: 59 }
    : { img: 'badge', x: 210, w: 477, h: 77 }
  const named = { ...IN_GOLD, x: 70, line: 1, strokeStyle: GOLD }
  return poster(
    `repay_${rank}`,
    [
      { ...named, lei: 'name', y: 440, size: 104, w: 830, lineWidth: 6 },
      { ...named, lei: 'member', y: 600, size: 55, w: 800, lineWidth: 1 },
      { type: 'text', text: headingOf(total), x: 180, y: 815, size: 60, color },
      { ...REPAID, x: 480, y: 815, size: 60, color, strokeStyle: color },
      { type: 'img', y: 965 + shift, ...badge },
      ...rewardItems(rewardsOf(tally), 1090 + shift),
    ],
    data,
  )
}
