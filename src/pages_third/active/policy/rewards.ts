/** How many shares of each size a repayment poster celebrates. The sizes are yuan. */
export type Tally = Record<1000 | 3888 | 8000 | 30000 | 42500 | 80000 | 100000 | 160000, number>

export const NO_SHARES: Tally = {
  1000: 0,
  3888: 0,
  8000: 0,
  30000: 0,
  42500: 0,
  80000: 0,
  100000: 0,
  160000: 0,
}

/** What one share of each size brings. */
const STORES = { 30000: 1, 42500: 1, 80000: 1, 100000: 1, 160000: 1 }
const SEATS = { 42500: 1, 80000: 2, 100000: 2, 160000: 4 }
const PACKS = { 3888: 1, 8000: 2, 30000: 7, 42500: 13, 80000: 20, 100000: 25, 160000: 41 }
const TRIALS = {
  1000: 70,
  3888: 272,
  8000: 640,
  30000: 3000,
  42500: 5000,
  80000: 9600,
  100000: 12000,
  160000: 19200,
}

const PRIVILEGES = [
  '限量赠礼特权：',
  '购Ombrisa焕颜精华，赠同款旅行装',
  '购修护面霜，赠补水面膜一盒',
  '购洁面套装，赠柔肤洁面巾',
  '购防晒乳，赠晒后修护凝露',
]

/** The numbered entries of a repayment poster, each with its rows. */
export function rewardsOf(tally: Tally): string[][] {
  const earned = (each: Partial<Tally>) =>
    Object.entries(each).reduce((total, [size, one]) => total + one * tally[Number(size) as keyof Tally], 0)
  const [stores, seats, packs, trials] = [earned(STORES), earned(SEATS), earned(PACKS), earned(TRIALS)]
  const { 1000: starters, 100000: seconds, 160000: tops } = tally
  const entries: [earned: unknown, ...rows: string[]][] = [
    [stores, `${stores}个5A微体验店开店名额，价值${3 * stores}万元`],
    [stores, `${stores}份5A微体验店开业礼包，价值${6800 * stores}元`],
    [tops, `${2 * tops}场沙龙会费用支持，价值${4000 * tops}元产品补贴`],
    [tops, `${stores}个线上课程支持名额及${tops}场线下会议支持，价值${3800 * stores + 20000 * tops}元`],
    [stores && !tops, `${stores}个线上课程支持名额，价值${3800 * stores}元`],
    [seats, `${seats}个春季财富峰会席位，价值${5888 * seats}元`],
    [stores, `${stores}个店长成长计划培训名额，价值${2888 * stores}元`],
    [tops, `${tops}台旗舰款手机，价值${6799 * tops}元`],
    [seconds, `${seconds}台臻选款手机，价值${5299 * seconds}元`],
    [true, ...PRIVILEGES],
    [packs, `${packs}份双喜临门礼包，每份含：`, '焕颜护肤礼盒一套', '新春定制周边一套'],
    [starters && !packs, `${starters}份开运礼包，共价值${1000 * starters}元`],
    [trials, `零售价${trials}元的体验装`],
  ]
  return entries.flatMap(([isEarned, ...rows]) => (isEarned ? [rows] : []))
}

/** The campaign lines of a slot poster, for its shares of 80,000 and of 160,000 yuan. */
export const slotLines = (small: number, large: number) => [
  `${50 * small + 100 * large}份顾客体验装，价值${4950 * small + 9900 * large}元`,
  `${small + large}个训练营名额，价值6888元`,
  `${small + large}个视频号系列课程名额，价值1888元`,
]
