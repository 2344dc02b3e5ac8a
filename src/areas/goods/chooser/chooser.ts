import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import type { Failure } from '@/common/api'
import type { ChooserQuery } from '@/common/api/goods'
import { sum } from '@/common/method/number'
import { useApp } from '@/common/services'
import { placeOf } from '@/common/store/buyingPlace'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'
import { getGoodsDetail } from '../getGoodsDetail'
import type { GoodsDetail } from '../goodsDetail'
import { lacksMarketDetail, loadMarketDetail } from '../marketDetail'
import {
  type Choice,
  type ChooserProps,
  chooseSupport,
  isExchange,
  type OpeningChoice,
  openChoice,
  specOf,
} from './choice'
import { levelRuleFor, type Occasion, termsOf } from './terms'

/** One goods in the sheet, from `show` to `hide`. */
interface Showing {
  query: ChooserQuery
  /** The opener brought the goods. */
  isGiven: boolean
  hasLoadedMarket: boolean
}

/** Writes on the goods' team activity how it is bought. */
function withTeam(goods: GoodsDetail, team: Pick<NonNullable<GoodsDetail['group']>, 'og_id' | 'group_type'>) {
  if (goods.group) return { ...goods, group: { ...goods.group, ...team } }
  return goods.over_group ? { ...goods, over_group: { ...goods.over_group, ...team } } : goods
}

/**
 * An exchange and the till count pieces, and take them from the goods' own stock, whatever activity runs. Offers and
 * promotions would be judged by the cashier.
 */
function withOwnStock(goods: GoodsDetail): GoodsDetail {
  const spec = goods.spec.map((one) => ({ ...one, ...one._own }))
  return {
    ...goods,
    spec,
    unit_list: null,
    new_user_act: null,
    common_market: null,
    n_available: sum(spec, ({ n_available }) => n_available),
  }
}

/** The state of the spec chooser: which goods it shows, and what is chosen. */
export function useChooser(props: ChooserProps) {
  const services = useApp()
  const { store } = services
  const page = useHostPage()

  const showing = ref<Showing>()
  /** Outlasts the closing: the sheet slides out as it was, and the next goods takes some of it over. */
  const choice = shallowRef<Choice>()
  /** Counts what outdates a load. */
  let turn = 0

  const occasion = computed(
    (): Occasion => ({
      companyType: store.companyType,
      level: store.level,
      policyId: placeOf(choice.value?.goods ?? {}, services).policyId,
      action: props.action,
      isPosterPrice: props.isPosterPrice,
    }),
  )
  const terms = computed(() => choice.value && termsOf(choice.value, occasion.value))

  async function getCommonMarket() {
    const asked = showing.value
    if (!asked || !choice.value) return
    const common_market = await loadMarketDetail(services, choice.value.goods).catch(() => undefined)
    if (!common_market || showing.value !== asked) return
    choice.value = { ...choice.value, goods: { ...choice.value.goods, common_market } }
    asked.hasLoadedMarket = true
  }

  function place(goods: GoodsDetail, opening: OpeningChoice, how: Omit<Showing, 'hasLoadedMarket'>) {
    const shown = props.isAfter ? withOwnStock(goods) : goods
    choice.value = openChoice(
      shown,
      opening,
      choice.value,
      (chosen) => levelRuleFor(chosen, occasion.value).num,
    )
    showing.value = { ...how, hasLoadedMarket: !lacksMarketDetail(shown) }
    if (!showing.value.hasLoadedMarket) getCommonMarket()
    return choice.value.goods
  }

  /**
   * A dealer's goods may be sold by level. An exchange knows none, and whoever makes it at a till may be no agent, whom
   * this would lead away. So it would whoever signs in above the sheet, where the login asks by itself.
   */
  async function knowLevel() {
    const isNeeded = store.companyType === 'dealer' && store.userInfo && props.action !== 'exchange'
    if (isNeeded && platform.pages.current() === page) await services.warehouse.getAgent().catch(() => {})
  }

  /** Rejects when it fails, and when the sheet has moved on meanwhile. */
  async function load({ ...query }: ChooserQuery, known?: GoodsDetail) {
    const asked = ++turn
    const layer = services.$showLoading({ mask: true })
    if (store.companyType === 'agent') {
      // An exchange takes the stock of the shop that has sold the goods.
      if (!props.isAfter) query.shop_id = props.specilObj?.shop_id
      // Asked without one, the server answers for the shop in which it takes the user to be.
      await services.workplace.leave({ isBuying: true }).catch(() => {})
    }
    const detail = getGoodsDetail({ ...query, alone: isExchange(props.action) }, services, known)
    const [goods] = await Promise.all([detail.promise(), knowLevel()])
      .finally(() => services.$hideLoading(layer))
      .catch((failure?: Failure) => {
        if (asked === turn && failure?.msg) platform.feedback.toast(failure.msg)
        throw failure
      })
    if (asked !== turn) throw undefined
    if (!query.og_id) return goods
    // The shop may have left the campaign: the goods would be sold alone, and the team stay one short.
    if (goods.group?.state !== 1 && goods.over_group?.state !== 1) {
      platform.feedback.toast('该拼团已结束')
      throw undefined
    }
    return withTeam(goods, { og_id: query.og_id })
  }

  async function show(query: ChooserQuery, given?: GoodsDetail | null, opening: OpeningChoice = {}) {
    turn++
    return place(given ?? (await load(query)), opening, { query, isGiven: Boolean(given) })
  }

  function close() {
    turn++
    showing.value = undefined
  }
  onScopeDispose(close)

  /** Prices and limits depend on who the user is. */
  async function showAfresh({ query }: Showing) {
    const fresh = await load(query, choice.value?.goods).catch(() => undefined)
    if (!fresh || !choice.value) return
    const { goods, crowdSupport } = choice.value
    const { group_type, og_id } = goods.group ?? goods.over_group ?? {}
    place(
      withTeam(fresh, { group_type, og_id }),
      { spec_id: specOf(goods)?.spec_id },
      { query, isGiven: false },
    )
    if (crowdSupport && fresh.crowd?.state === 1) choice.value = chooseSupport(choice.value, crowdSupport)
  }
  watch(
    () => JSON.stringify(store.userInfo),
    () => {
      // Gifts and add-on goods come with specs and prices of their own, which the goods itself doesn't have.
      const isOffer = showing.value?.isGiven && isExchange(props.action)
      if (showing.value && !isOffer) showAfresh(showing.value)
    },
  )

  /** Takes the user's next choice. A newly chosen spec brings the quantity down to what can be had of it. */
  function choose(next: Choice) {
    const spec = specOf(next.goods)
    const isNewSpec = spec && next.goods.activeIndex !== choice.value?.goods.activeIndex
    const most = isNewSpec ? Math.max(termsOf(next, occasion.value).inputMax, 1) : next.num
    choice.value = { ...next, num: Math.min(next.num, most) }
  }

  return { showing, choice, terms, show, close, choose, getCommonMarket }
}

export type Chooser = ReturnType<typeof useChooser>
