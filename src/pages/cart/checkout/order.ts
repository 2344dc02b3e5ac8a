import { computed, type InjectionKey, inject, provide, reactive, ref, shallowRef, watch } from 'vue'
import type { ChosenPayment } from '@/areas/pay/types'
import type { CheckoutLine } from '@/common/api/cart'
import type { Coupon } from '@/common/api/coupon'
import { serverDate } from '@/common/clock'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { placeOf } from '@/common/store/buyingPlace'
import { useEvents } from '@/components/time/events'
import { platform } from '@/platform'
import { useHostPage, usePage } from '@/platform/pages'
import { deliveryOf, slotDays } from './delivery'
import { cartTypeOf, firstOf, orderTypeOf, type Purchase } from './kind'
import { noSummary } from './summary'

/** The order that is being made: what the buyer has chosen, and what follows from it and from the lines. */
function createOrder() {
  const services = useApp()
  const { store, warehouse, $ajax } = services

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
    usesPoints: false,
    /** As many as the order is priced with. */
    points: 0,
    /** Where the buyer came from. */
    source: '',
  })

  const { memories } = store
  const { windowStorage } = platform
  /** Where a phone that has dropped the page finds its lines again. */
  const key = `checkout_${useHostPage().id}`
  /** While the page is covered or away. Another checkout, opened above it, has the store's lines for itself. */
  const kept = shallowRef(windowStorage.get<CheckoutLine[]>(key))
  const lines = computed({
    get: () => kept.value ?? store.nowList,
    set(list) {
      if (kept.value) kept.value = list
      else store.setNowList(list)
    },
  })
  usePage({
    onHide() {
      kept.value = store.nowList
    },
    onShow() {
      // Whoever has logged in meanwhile finds none.
      if (kept.value && store.memories === memories) store.setNowList(kept.value)
      kept.value = undefined
    },
    onUnload: forget,
  })
  const keeping = watch(lines, (list) => windowStorage.set(key, list), { immediate: true, deep: true })
  // Back from paying, nobody should order them again.
  useEvents(store.emmit).on('order', forget)

  function forget() {
    keeping.stop()
    windowStorage.remove(key)
  }

  const findPlace = () => placeOf(lines.value[0] ?? {}, services)
  /** As the page was opened: whatever the user chooses meanwhile, the order stays in its cart and its pool. */
  const openedIn = findPlace().cart_type
  const openedPool = ref(findPlace().policyId)

  /** The shop that sells the lines. The buyer may go to another meanwhile. */
  const shop = shallowRef(store.shop)

  const specilObj = computed(() => firstOf(lines.value, '_specilObj'))
  const purchase = computed<Purchase>(() => ({
    lines: lines.value,
    cartType: cartTypeOf(openedIn, specilObj.value),
    typeMap: store.mine.order?.typeMap,
  }))
  const isDealer = computed(() => store.companyType === 'dealer')
  const type = computed(() => orderTypeOf(purchase.value))

  return reactive({
    choice,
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
    /** Sees to the pool of a page that was opened before the pools had come. */
    async requirePool() {
      await warehouse.requirePolicy()
      openedPool.value ??= findPlace().policyId
    },
    delivery: computed(() =>
      deliveryOf(purchase.value, { companyType: store.companyType, switches: shop.value?.config }, choice),
    ),
    address: computed(() => specilObj.value?.address ?? store.address),
    policyId: computed(() => specilObj.value?.policy_id || openedPool.value || undefined),
    isReserve: computed(() => purchase.value.cartType === 'reserve'),
    isOffline: computed(() => choice.payNowObj?.payment === 'offline'),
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
