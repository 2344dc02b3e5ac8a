import { computed, onScopeDispose, reactive, watch } from 'vue'
import { linesAmount } from '@/areas/cart/amount'
import type { CartLine } from '@/common/api/cart'
import type { PresentEntry } from '@/common/api/market'
import { marketFilter } from '@/common/filters/market'
import { type CartMarketStates, getCartMarketObj, isShutOut } from '@/common/market'
import { isSameId } from '@/common/method/record'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import type { CartLines } from './lines'
import { type HeldDetails, heldDetails, heldStates, outdateDetails } from './marketStore'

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

  const states = computed(() => heldStates(services).value)
  /** What the states are of, or are being loaded for. A load that fails is forgotten. */
  let current: { signature: string; fresh: Set<number>; done: Promise<boolean> } | undefined
  let request: { abort(): void } | undefined

  /** Its answer counts no longer. */
  function giveUpRequest() {
    const outdated = request
    request = undefined
    outdated?.abort()
  }
  onScopeDispose(giveUpRequest)

  /** From the details that are known. The gifts chosen so far stay chosen. */
  function setStates(lines: Lines, { details }: HeldDetails) {
    const records = marketIdsOf(lines).flatMap((id) => details.get(id) ?? [])
    heldStates(services).value = getCartMarketObj(lines, records, states.value)
  }

  async function recompute(lines: Lines, held: HeldDetails) {
    giveUpRequest()
    const { details, fresh } = held
    const missing = marketIdsOf(lines).filter((id) => !fresh.has(id))
    const isKnown = () => missing.every((id) => details.has(id))
    // Older details stand until the new ones come.
    if (isKnown()) setStates(lines, held)
    if (!missing.length) return true

    const asked = $ajax(
      '/api/goods/market/batch_detail',
      { market_list: missing.join(), shop_id: store.shop?.shop_id, cart_type: store.cart_type },
      { noAlert: true, transfer: 'lower', header: policyHeader(warehouse.policy) },
    )
    request = asked
    const answer = await asked.promise().catch(() => undefined)
    if (request !== asked) return false
    request = undefined
    if (answer) {
      for (const id of missing) {
        const detail = answer.data?.find(({ market_id }) => isSameId(market_id, id))
        if (detail) details.set(id, detail)
        else details.delete(id)
        fresh.add(id)
      }
    } else current = undefined
    // After a failure too, the promotions that are known follow their lines.
    setStates(lines, held)
    return !!answer || isKnown()
  }

  /** Makes the states those of these lines, unless they are. Tells whether what they depend on is known. */
  function follow(lines: Lines = cart.checkList): Promise<boolean> {
    const held = heldDetails(services)
    const signature = held.owner + signatureOf(lines)
    // An answer that is on its way is new enough.
    const isOutdated = !request && current?.fresh !== held.fresh
    if (current?.signature !== signature || isOutdated)
      current = { signature, fresh: held.fresh, done: recompute(lines.filter(takesPart), held) }
    return current.done
  }
  watch(
    () => signatureOf(cart.checkList),
    () => follow(),
  )

  /** Takes the gifts as their sheet hands them back. Its promotion's state may be a newer one by then. */
  function choose(marketId: number, list: PresentEntry[]) {
    const state = states.value[marketId]
    if (!state) return
    state.list = list
    setStates(cart.checkList.filter(takesPart), heldDetails(services))
  }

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

  return reactive({ states, offers, total, follow, choose, outdate: () => outdateDetails(services) })
}

export type CartMarkets = ReturnType<typeof useCartMarkets>
