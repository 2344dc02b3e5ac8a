import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { linesAmount } from '@/areas/cart/amount'
import type { CartLine } from '@/common/api/cart'
import type { MarketActivity } from '@/common/api/market'
import { marketFilter } from '@/common/filters/market'
import { type CartMarketStates, getCartMarketObj, isShutOut } from '@/common/market'
import { isSameId } from '@/common/method/record'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import type { CartLines } from './lines'
import { heldDetails } from './marketStore'

type Lines = readonly CartLine[]

const takesPart = ({ _market: market }: CartLine) => !!marketFilter(market?._type) && market?._state !== 0

const marketIdsOf = (lines: Lines) => [...new Set(lines.flatMap(({ _market }) => _market?._id ?? []))]

/** All of the lines that the states of their promotions depend on. */
const signatureOf = (lines: Lines) =>
  lines
    .filter(takesPart)
    .map(({ _market, spec, num, buy_unit }) => [
      _market?._id,
      spec?.spec_id,
      spec?.price,
      num,
      buy_unit?.unit_id,
    ])
    .join(';')

/** How far the ticked lines have come in their promotions, and what they bring. */
export function useCartMarkets(cart: CartLines) {
  const services = useApp()
  const { $ajax, store, warehouse } = services

  const states = ref<CartMarketStates>({})
  /** What the states are of, or are being loaded for. A load that fails is forgotten. */
  let current: { signature: string; details: Map<number, MarketActivity>; done: Promise<boolean> } | undefined
  let request: { abort(): void } | undefined
  onScopeDispose(() => request?.abort())

  /** Nothing where a newer load has taken its place. */
  async function loadDetails(ids: number[]) {
    const asked = $ajax(
      '/api/goods/market/batch_detail',
      { market_list: ids.join(), shop_id: store.shop?.shop_id, cart_type: store.cart_type },
      { noAlert: true, transfer: 'lower', header: policyHeader(warehouse.policy) },
    )
    request = asked
    const answer = await asked.promise().catch(() => undefined)
    if (request !== asked) return undefined
    request = undefined
    if (!answer) current = undefined
    return { loaded: answer?.data ?? [], isWhole: !!answer }
  }

  async function recompute(lines: Lines, details: Map<number, MarketActivity>) {
    const outdated = request
    request = undefined
    outdated?.abort()
    const ids = marketIdsOf(lines)
    const missing = ids.filter((id) => !details.has(id))
    const outcome = missing.length ? await loadDetails(missing) : { loaded: [], isWhole: true }
    if (!outcome) return false
    // After a failure too, the promotions that are known follow their lines.
    const { loaded, isWhole } = outcome
    for (const id of missing) {
      const detail = loaded.find(({ market_id }) => isSameId(market_id, id))
      if (detail) details.set(id, detail)
    }
    const records = ids.flatMap((id) => details.get(id) ?? [])
    states.value = getCartMarketObj(lines, records, states.value)
    return isWhole
  }

  /** Makes the states those of these lines, unless they are. Tells whether that has worked. */
  function follow(lines: Lines = cart.checkList): Promise<boolean> {
    const signature = signatureOf(lines)
    const details = heldDetails(services)
    if (current?.signature !== signature || current.details !== details)
      current = { signature, details, done: recompute(lines.filter(takesPart), details) }
    return current.done
  }
  watch(
    () => signatureOf(cart.checkList),
    () => follow(),
  )

  /** The states of the ticked lines' promotions that offer this user gifts or add-on goods. */
  const offers = computed(() => {
    const offering: CartMarketStates = {}
    for (const id of marketIdsOf(cart.checkList)) {
      const state = states.value[id]
      if (state?.list && !isShutOut(state)) offering[id] = state
    }
    return offering
  })

  /** In fen, before the server takes anything off. */
  const total = computed(() => {
    const swapping = cart.checkList.filter(({ _market }) => _market?._type === 'present_gap')
    const swaps = marketIdsOf(swapping).flatMap((id) => offers.value[id]?.list ?? [])
    return linesAmount(cart.checkList) + linesAmount(swaps.filter(({ _check }) => _check))
  })

  return reactive({ states, offers, total, follow })
}

export type CartMarkets = ReturnType<typeof useCartMarkets>
