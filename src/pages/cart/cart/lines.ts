import { computed, reactive, ref } from 'vue'
import type { CartLine } from '@/common/api/cart'
import { serverNow, TOLERANCE_MS } from '@/common/clock'
import { cartFilter, getDisabledCartList } from '@/common/market'
import { useApp } from '@/common/services'
import { cartInUse } from '@/common/store/cart'
import type { CartItem } from '@/common/store/types'
import { getDisabled } from './lineRules'

/** Cuts the lines into cards, before a promotion's first line and after its last. */
export function toCards(lines: readonly CartItem[]): CartItem[][] {
  const cards: CartItem[][] = []
  for (const [at, line] of lines.entries()) {
    if (!at || line._hasTitle || lines[at - 1]?._hasBorder) cards.push([])
    cards.at(-1)?.push(line)
  }
  return cards
}

/**
 * When a promotion or the sale of one of the lines begins or ends, and with it a price; nothing ahead: none. As the
 * server's clock may be a little behind, each time comes once more shortly after.
 */
export function nextPriceChange(lines: readonly CartLine[]): number | undefined {
  const times = lines.flatMap(({ common_market: market, regular_sale }) => {
    const { trepeat_begin, trepeat_end } = market?.market_config ?? {}
    const seconds = [
      market?.t_start,
      market?.t_end,
      trepeat_begin,
      trepeat_end,
      regular_sale?.tips?.next_begin_time,
    ]
    return seconds.flatMap((time) => (time ? [time * 1000, time * 1000 + TOLERANCE_MS] : []))
  })
  return times.filter((time) => time > serverNow()).sort((one, other) => one - other)[0]
}

/** The store's lines as the cart shows them, and their ticks. */
export function useCartLines() {
  const services = useApp()
  const { store } = services
  const isEdit = ref(false)

  /** After a switch of the stock mode, the shop or the pool, the store holds the other cart until this one has come. */
  const isHeld = computed(() => store.cartList._cart === cartInUse(services))
  const held = computed(() => (isHeld.value ? store.cartList : []))
  const cartList = computed(() => cartFilter(held.value))
  const canTick = (line: CartItem) => isEdit.value || !getDisabled(line, store)
  const tickable = computed(() => cartList.value.filter(canTick))
  const checkList = computed(() => tickable.value.filter(({ _check }) => _check))
  const checkAll = computed(() => checkList.value.length === tickable.value.length)

  return reactive({
    isEdit,
    isHeld,
    cartList,
    disabledList: computed(() => getDisabledCartList(held.value)),
    checkList,
    checkAll,
    toggle(line: CartItem) {
      if (!line.readonly) line._check = canTick(line) && !line._check
    },
    toggleAll() {
      const isOn = !checkAll.value
      for (const line of cartList.value) line._check = isOn && canTick(line)
    },
  })
}

export type CartLines = ReturnType<typeof useCartLines>
