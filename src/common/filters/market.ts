/**
 * Names promotion types and words who may join one; an unknown type or role adds no text.
 */
const MARKET_NAMES = [
  ['discount', '满折'],
  ['rebate', '满减'],
  ['present', '满赠'],
  ['package', '一口价'],
  ['period_discount', '限时折扣'],
  ['present_gap', '加价购'],
  ['pre_sell', '预售'],
] as const

/** The promotion types with their names. */
export function getMarketMap(): Map<string, string> {
  return new Map(MARKET_NAMES)
}

export function marketFilter(type?: string | null): string {
  return getMarketMap().get(type ?? '') ?? ''
}

/** Who may take part in a promotion. */
export function getMarketIdentityLimit(role?: string | null, levels?: readonly string[] | null): string {
  // 'new' with the levels 金卡 and 银卡 gives 新用户且是金卡/银卡; an empty part drops out together with its
  // 且是.
  const identity = role === 'new' ? '新用户' : role === 'old' ? '老用户' : ''
  return [identity, levels?.join('/')].filter(Boolean).join('且是')
}
