import { computed, type InjectionKey, inject, provide, reactive, shallowRef } from 'vue'
import type { ChosenPayment } from '@/areas/pay/types'
import { isOffline } from '@/areas/pay/ways'
import type { Id } from '@/common/api'
import type { CheckoutLine } from '@/common/api/cart'
import type { Coupon } from '@/common/api/coupon'
import type { ManagedShop } from '@/common/api/shop'
import { serverDate } from '@/common/clock'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { type BuyingPlace, placeOf } from '@/common/store/buyingPlace'
import { TO_SETTLE, type ToSettle } from '@/common/store/mutations'
import { useKept } from '@/components/page/kept'
import { platform } from '@/platform'
import { usePage } from '@/platform/pages'
import { deliveryOf, slotDays } from './delivery'
import { cartTypeOf, firstOf, orderTypeOf, type Purchase } from './kind'
import { noSummary } from './summary'

/** The order that is being made: what the buyer has chosen, and what follows from it and from the lines. */
function createOrder() {
  const services = useApp()
  const { store, warehouse, $ajax } = services

  // It is loaded anew before its code had come.
  if (!store.nowList.length) Object.assign(store, platform.windowStorage.get<ToSettle>(TO_SETTLE))
  platform.windowStorage.remove(TO_SETTLE)

  const choice = reactive({
    /** Reserved for a pick-up or virtual goods. */
    phone: '',
    desc: '',
    selftype: 0,
    peisongIndex: 0,
    slot: slotDays(serverDate())[0]?.list[0],
    payNowObj: null as ChosenPayment | null,
    /** The vouchers of an offline payment. */
    pay_order: [] as string[],
    coupon: null as Coupon | null,
    /** Of the coupon to use wherever it fits; null: of none. Until it is given, the one that the page was opened with. */
    couponId: undefined as Id | null | undefined,
    usesPoints: false,
    /** As many as the order is priced with. */
    points: 0,
    /** Where the buyer came from. */
    source: '',
    /** The fields that the company has added to its orders. */
    profile: {} as Record<string, string>,
    /** The store into which the goods are booked on receipt. */
    stockIn: { select: false, shop: undefined as ManagedShop | undefined },
  })
  /** As the page was opened: whatever the user looks at meanwhile, the order stays in its cart and its pool. */
  const opened = reactive({
    /** None before the company's configuration has come, and its pools. */
    place: undefined as BuyingPlace | undefined,
    /** Of the inviter whom the buyer has agreed to take. */
    shareCode: store.shareCode,
  })

  const { memories } = store
  /** While the page is covered or away. Another checkout, opened above it, has the store's lines for itself. */
  const ownLines = shallowRef<CheckoutLine[]>()
  const lines = computed({
    get: () => ownLines.value ?? store.nowList,
    set(list) {
      if (ownLines.value) ownLines.value = list
      else store.nowList = list
    },
  })
  usePage({
    onHide() {
      ownLines.value = store.nowList
    },
    onShow() {
      // Whoever has logged in meanwhile finds none.
      if (ownLines.value && store.memories === memories) store.nowList = ownLines.value
      ownLines.value = undefined
    },
  })

  /** A way to pay online may carry a card's number, and is chosen again in the sheet. */
  const ownChoice = () => ({ ...choice, payNowObj: isOffline(choice.payNowObj) ? choice.payNowObj : null })
  const { held } = useKept(
    'checkout',
    () => (store.memories === memories ? { lines: lines.value, opened, choice: ownChoice() } : undefined),
    { immediate: true },
  )
  if (held) {
    ownLines.value = held.lines
    Object.assign(opened, held.opened)
    Object.assign(choice, held.choice)
  }

  /** The shop that sells the lines. The buyer may go to another meanwhile. */
  const shop = shallowRef(store.shop)

  const specilObj = computed(() => firstOf(lines.value, '_specilObj'))
  const purchase = computed<Purchase>(() => ({
    lines: lines.value,
    cartType: cartTypeOf(opened.place?.cart_type ?? 'default', specilObj.value),
    typeMap: store.mine.order?.typeMap,
  }))
  const isDealer = computed(() => store.companyType === 'dealer')
  const type = computed(() => orderTypeOf(purchase.value))

  return reactive({
    choice,
    opened,
    lines,
    purchase,
    shop,
    specilObj,
    isDealer,
    type,
    result: noSummary(),
    async requireShop() {
      shop.value = await store.getShop()
      const shop_id = firstOf(lines.value, 'shop_id')
      if (!shop_id || isSameId(shop_id, shop.value.shop_id)) return
      const { data } = await $ajax('/api/home/conf', { shop_id, onlyshop: 1 }, { noAlert: true }).promise()
      if (!data?.shop) throw { msg: '店铺不存在' }
      shop.value = data.shop
    },
    async requirePlace() {
      await warehouse.requirePolicy()
      opened.place ??= placeOf(lines.value[0] ?? {}, services)
    },
    delivery: computed(() =>
      deliveryOf(purchase.value, { companyType: store.companyType, switches: shop.value?.config }, choice),
    ),
    address: computed(() => specilObj.value?.address ?? store.address),
    policyId: computed(() => specilObj.value?.policy_id || opened.place?.policyId || undefined),
    isReserve: computed(() => purchase.value.cartType === 'reserve'),
    isOffline: computed(() => isOffline(choice.payNowObj)),
    /** Coupons and points are on offer. */
    showYouhuiJifen: computed(
      () =>
        !isDealer.value ||
        (!specilObj.value?.gift_pay && (type.value === 'replenish' || type.value === 'purchase')),
    ),
    isShowStoreSelect: computed(
      () => !!store.mine.order?.showSelectStore && specilObj.value?.order_type === 'agent',
    ),
    /** The company's assembly methods, if it lists any. */
    assembly: computed(() => {
      const methods = store.mine.order?.assemblyMethods
      return methods?.arr?.length ? methods : undefined
    }),
  })
}

export type Order = ReturnType<typeof createOrder>

const ORDER: InjectionKey<Order> = Symbol('order')

export function provideOrder(): Order {
  const order = createOrder()
  provide(ORDER, order)
  return order
}

/** For the sections of the checkout. */
export function useOrder(): Order {
  const order = inject(ORDER)
  if (!order) throw new Error('This component stands in no checkout')
  return order
}
