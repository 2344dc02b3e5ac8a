/*
 * Turns a company's sample goods into what depends on time: activities, promotions, opening times
 * and lessons. The tables hold only offsets and percentages; `buildSchedule` adds them to the
 * start it is given, so the same company can be scheduled from another moment. Goods are looked up
 * through `find`, and an entry whose goods the company doesn't carry drops out, so one set of
 * tables serves all catalogues. Amounts are in fen, as the specs' prices are.
 */
import type { CompanyType } from '@/common/api/home'
import type { Activity, ActivityTerms } from '../../model/activities'
import { DAY, HOUR, MINUTE, onTheHour } from '../../model/clock'
import type { Goods } from '../../model/goods'
import type { Promotion } from '../../model/promotions'
import type { Schedule } from '../tenant'
import { SAMPLES, type Sample } from './samples'

interface Company {
  /**
   * Base of all ids here: goods count from ten times it, activities and promotions from the number
   * itself.
   */
  first: number
  purpose: CompanyType
  /**
   * Gives undefined for a sample that the catalogue has no row for; callers must allow for that.
   */
  find(sample: Sample): Goods | undefined
}

/** Begin and end, from the world's start. */
type Span = [begin: number, end: number]

/**
 * Offsets, not times: a negative one lies before the start. This span began two days earlier and
 * has five days left.
 */
const RUNNING: Span = [-2 * DAY, 5 * DAY]
const SOON: Span = [3 * HOUR, 5 * DAY]
const OVER: Span = [-6 * DAY, -DAY]

/** The specs' prices at so many percent, in whole jiao. */
const pricesAt = (percent: number, { specs }: Goods) =>
  Object.fromEntries(specs.map(({ id, price }) => [id, Math.round((price * percent) / 1000) * 10]))

/**
 * Terms common to several rows of `ACTIVITIES`, which spread them and override single fields, such
 * as `teamSize: 2` in `groupSoon`.
 */
const team = { kind: 'group', teamSize: 3, hours: 24, showsTeams: true } as const
const bigTeam = { kind: 'over_group', teamSize: 5, sellsAlone: true, mostAtOnce: 2 } as const
/**
 * The number of supporters follows from the sum: 3,268,000 / 21,000 is 155.6, so 156. Against the
 * target of 5,000,000, `crowdWon` lies above and `crowdLost` below.
 */
const crowd = (raisedBefore: number): ActivityTerms => ({
  kind: 'crowd',
  target: 5_000_000,
  partAmount: 100,
  raisedBefore,
  supportersBefore: Math.round(raisedBefore / 21_000),
})

/**
 * The percentage is what remains of each spec's price: at 70, a baguette of 1800 fen costs 1260. A
 * sample may stand here only once, since the activity's id is made from it.
 */
const ACTIVITIES: [Sample, Span, percent: number, ActivityTerms][] = [
  [
    'seckill',
    [-HOUR, 9 * HOUR],
    70,
    { kind: 'seckill', quota: 60, limit: { period: 'permanent', count: 3 } },
  ],
  ['seckillEnding', [-HOUR, 20 * MINUTE], 60, { kind: 'seckill', quota: 12 }],
  ['seckillSoldOut', [-HOUR, 9 * HOUR], 50, { kind: 'seckill', quota: 0 }],
  ['seckillSoon', [2 * HOUR, 12 * HOUR], 65, { kind: 'seckill', quota: 100 }],
  ['seckillOver', [-6 * HOUR, -2 * HOUR], 60, { kind: 'seckill', quota: 0 }],
  ['group', RUNNING, 75, { ...team, limit: { period: 'daily', count: 5 } }],
  ['groupSoon', SOON, 80, { ...team, teamSize: 2 }],
  ['groupOver', OVER, 80, team],
  ['overGroup', RUNNING, 50, { ...bigTeam, limit: { period: 'permanent', count: 10 } }],
  ['overGroupSoon', SOON, 48, { ...bigTeam, sellsAlone: false }],
  ['overGroupOver', OVER, 50, bigTeam],
  ['crowd', [-9 * DAY, 12 * DAY + 6 * HOUR], 80, crowd(3_268_000)],
  ['crowdSoon', SOON, 80, crowd(0)],
  ['crowdWon', OVER, 80, crowd(6_820_000)],
  ['crowdLost', OVER, 80, crowd(1_150_000)],
  ['share', RUNNING, 78, { kind: 'share', quota: 80, visitors: 36, limit: { period: 'monthly', count: 4 } }],
  ['shareSoon', SOON, 80, { kind: 'share', quota: 80, visitors: 0 }],
  ['shareOver', OVER, 80, { kind: 'share', quota: 0, visitors: 212 }],
  ['newUser', RUNNING, 50, { kind: 'new_user', admitsOthers: true }],
  ['newUserOnly', RUNNING, 20, { kind: 'new_user', admitsOthers: false }],
  ['newUserSoon', SOON, 50, { kind: 'new_user', admitsOthers: true }],
  ['resale', RUNNING, 85, { kind: 'resale' }],
]

function buildActivities({ first, find }: Company, start: number): Activity[] {
  return ACTIVITIES.flatMap(([sample, [begin, end], percent, terms]) => {
    const goods = find(sample)
    // An empty list makes `flatMap` leave the row out.
    if (!goods) return []
    // Flash sales are listed under the time at which they begin.
    const times = { begin: (terms.kind === 'seckill' ? onTheHour(start) : start) + begin, end: start + end }
    // The terms are cloned because the table outlives the call: without that, the nested `limit`
    // objects would be shared by all schedules built from it.
    return {
      id: first + SAMPLES[sample],
      goodsId: goods.id,
      ...times,
      prices: pricesAt(percent, goods),
      ...structuredClone(terms),
    }
  })
}

/**
 * Only the type is required; `buildPromotions` supplies defaults for the measure, tiers and
 * prices.
 */
type Terms = Pick<Promotion, 'type'> & Partial<Promotion>

const tiers = (...pairs: [threshold: number, value: number][]) =>
  pairs.map(([threshold, value]) => ({ threshold, value }))

/**
 * A row's first sample gives the promotion its id, so `rebate` and `rebate2` share one promotion
 * under the number of `rebate`. A row with a percentage names a single sample, as prices are
 * worked out for the first goods alone.
 */
function listPromotions({ first, purpose, find }: Company, start: number): [Sample[], Span, Terms][] {
  // One entry for each spec, not for each goods: a gift in two colours yields two. Samples that
  // the company lacks add nothing.
  const gifts = (...samples: Sample[]) =>
    samples.flatMap((sample) => find(sample)?.specs ?? []).map(({ id }) => ({ specId: id, count: 1 }))
  // From 99 yuan the smaller gift, from 199 yuan both.
  const giftTiers = [
    { threshold: 9900, value: 0, gifts: gifts('gift2') },
    { threshold: 19_900, value: 0, gifts: gifts('gift', 'gift2') },
  ]
  const swaps = gifts('gift', 'gift2').map((gift) => ({ ...gift, price: 590 }))
  // Makes absolute times of a span, for periods that differ from the promotion's own.
  const window = ([begin, end]: Span) => ({ begin: start + begin, end: start + end })
  // The promotion itself runs for days while its window covers from an hour ago to a day ahead.
  // `periodSoon` replaces the window with one that opens in four hours, although its promotion is
  // already running.
  const period: Terms = { type: 'period_discount', percent: 85, window: window([-HOUR, DAY]) }
  const rebate: Terms = { type: 'rebate', tiers: tiers([5000, 800]) }
  // 30 yuan paid count for 50. Its period opens on day 5, the very moment at which `RUNNING` ends.
  const deposit = { amount: 3000, countsFor: 5000, ...window([5 * DAY, 8 * DAY]) }
  return [
    [['rebate', 'rebate2'], RUNNING, { type: 'rebate', tiers: tiers([10_000, 1000], [20_000, 3000]) }],
    [['rebateLoop'], RUNNING, { type: 'rebate', tiers: tiers([10_000, 1500]), loops: true, cap: 4500 }],
    [
      ['discount', 'discount2'],
      RUNNING,
      { type: 'discount', measure: 'pieces', tiers: tiers([2, 90], [4, 75]) },
    ],
    [['present'], RUNNING, { type: 'present', tiers: giftTiers }],
    [
      ['presentLoop'],
      RUNNING,
      {
        type: 'present',
        measure: 'pieces',
        loops: true,
        givesAll: true,
        tiers: [{ threshold: 2, value: 0, gifts: gifts('gift', 'gift2') }],
      },
    ],
    [
      ['unitsPresent'],
      RUNNING,
      {
        type: 'present',
        measure: 'pieces',
        loops: true,
        givesAll: true,
        tiers: [{ threshold: 12, value: 0, gifts: gifts('gift') }],
      },
    ],
    [['unitsPeriod'], RUNNING, period],
    [['unitsPreSale'], RUNNING, { type: 'pre_sell', percent: 80, ships: { withinDays: 10 } }],
    [
      ['package', 'package2', 'package3'],
      RUNNING,
      { type: 'package', measure: 'pieces', distinct: true, tiers: tiers([2, 2800], [3, 3900]) },
    ],
    [['packageAny'], RUNNING, { type: 'package', measure: 'pieces', tiers: tiers([3, 2990]) }],
    [['swap'], RUNNING, { type: 'present_gap', tiers: tiers([6000, 0]), loops: true, swaps }],
    [['period'], RUNNING, period],
    [['periodSoon'], RUNNING, { ...period, percent: 70, window: window([4 * HOUR, DAY]) }],
    [['preSale'], RUNNING, { type: 'pre_sell', percent: 88, ships: { on: start + 12 * DAY } }],
    [['preSaleDeposit'], RUNNING, { type: 'pre_sell', percent: 100, deposit, ships: { withinDays: 7 } }],
    [['forNew'], RUNNING, { ...rebate, role: 'new' }],
    [
      ['forLevel'],
      RUNNING,
      { ...period, percent: 80, levels: [purpose === 'dealer' ? '总代理' : '普通会员'] },
    ],
    [['usedUp'], RUNNING, { ...period, timesEach: 1, joinedBefore: [first + 1] }],
    [['promotionSoon'], SOON, rebate],
    [['promotionOver'], OVER, rebate],
  ]
}

function buildPromotions(company: Company, start: number): Promotion[] {
  return listPromotions(company, start).flatMap(([samples, [begin, end], terms]) => {
    const goods = samples.flatMap((sample) => company.find(sample) ?? [])
    // A group survives with part of its goods, but not with none. The id still comes from the
    // first sample named, even if only the second was found.
    if (!goods[0] || !samples[0]) return []
    // The terms are spread last so that they override the defaults, as `measure: 'pieces'` does.
    // Prices are rounded to whole jiao: 22,800 fen at 88 percent would be 20,064 and becomes
    // 20,060.
    return {
      id: company.first + SAMPLES[samples[0]],
      goodsIds: goods.map(({ id }) => id),
      begin: start + begin,
      end: start + end,
      measure: 'amount' as const,
      tiers: [],
      prices: terms.percent ? pricesAt(terms.percent, goods[0]) : {},
      ...terms,
    }
  })
}

function buildLessons(firstId: number, start: number): Goods['lessons'] {
  // `as const` keeps each `format_type` a literal rather than any string. Only the last two
  // lessons have an opening time.
  const lessons = [
    { title: '认识六大茶类', format_type: 'video', content_trial_time: 5 },
    { title: '水温与茶量', format_type: 'video' },
    { title: '盖碗的用法', format_type: 'audio' },
    { title: '存茶的五个误区', format_type: 'article' },
    { title: '冷泡与调饮', format_type: 'video', opensAt: start + 2 * DAY },
    { title: '布置一方茶席', format_type: 'video', opensAt: start + 9 * DAY },
  ] as const
  // Ids follow the order of the list, so a lesson inserted in the middle renumbers those after it.
  return lessons.map((lesson, at) => ({ ...lesson, content_id: firstId + at }))
}

/** Dealers order stock: they have promotions, but none of the activities for consumers. */
export function buildSchedule(company: Company, start: number): Schedule {
  // Must match the way `buildCatalogue` numbers samples, or the entries below would belong to no
  // goods.
  const idOf = (sample: Sample) => company.first * 10 + SAMPLES[sample]
  // The entries under `goods` are written without asking `find`, so they are there even for a
  // company without such goods.
  return {
    activities: company.purpose === 'dealer' ? [] : buildActivities(company, start),
    promotions: buildPromotions(company, start),
    goods: {
      [idOf('opensSoon')]: { opensAt: onTheHour(start) + 6 * HOUR },
      [idOf('opensLater')]: { opensAt: onTheHour(start) + 6 * DAY },
      [idOf('course')]: { lessons: buildLessons(idOf('course') * 10, start) },
    },
  }
}
