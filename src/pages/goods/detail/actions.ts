/*
 * Turns taps on the goods detail page into calls on the goods modal, the login component, the
 * share dialog and the server. The first composable settles how a purchase is opened and carries
 * the chosen spec between chooser and page; the second puts a login before what needs an account.
 * They call nothing of each other, but read the same goods and link and write small changes
 * straight into the loaded goods. That object may be undefined or replaced while a handler waits,
 * so it is read again after each login.
 */
import { computed, type Ref, ref } from 'vue'
import type VAuth from '@/areas/account/vAuth.vue'
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import type GoodsModal from '@/areas/goods/goodsModal.vue'
import type VShare from '@/areas/share/vShare.vue'
import type { OpenTeam } from '@/common/api/activity/group'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { placeOf } from '@/common/store/buyingPlace'
import { switchCompany } from '@/common/store/company'
import { useAction } from '@/components/action/action'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { usePage } from '@/platform/pages'
import type { PurchaseWay } from './buttons'
import type { DetailLink } from './link'
import { getKefuSession, getPoster, getShareInfo } from './sharing'

/**
 * Readonly guards only the ref: a handler can't swap the goods, yet may write its fields, as
 * happens below with activeIndex, group_type and is_collection.
 */
type Shown = Readonly<Ref<GoodsDetail | undefined>>

/** Opens the page's spec chooser. */
export function useSpecChooser(
  chooser: Placed<typeof GoodsModal>,
  goods: Shown,
  link: Readonly<Ref<DetailLink>>,
) {
  const services = useApp()
  const onlyAddCart = ref(false)

  /** The goods is sold in no pool that is open to the dealer. */
  const isOutOfPool = computed(() => {
    const { policy_id } = goods.value ?? {}
    const { policyId } = placeOf(goods.value ?? {}, services)
    // With a policyId of 7, a policy_id of 7 passes, while 8, 0 or null blocks. An undefined
    // policy_id passes, so nothing is blocked before the goods has loaded.
    return !!policyId && policy_id !== undefined && (!policy_id || !isSameId(policy_id, policyId))
  })

  function purchase(way: PurchaseWay) {
    if (!goods.value) return
    if (isOutOfPool.value) return platform.feedback.toast('该商品不可购买')
    const team = goods.value.group ?? goods.value.over_group
    // "buy" must clear the mark that an earlier "single" tap left on the same object, or the team
    // purchase would still count as single. A cart tap leaves the mark as it is.
    if (team && way !== 'cart') team.group_type = way === 'single' ? way : undefined
    onlyAddCart.value = way === 'cart'
    const { goods_id, shop_id, crowd_id, group_id, gb_id, action, market_id } = link.value
    // After a login the chooser loads by this query, and must find the listing again, not the plain goods.
    const listing = action === 'resale' && { action, market_id }
    // For any action but "resale", listing is false, and spreading false adds no keys.
    chooser.value?.show({ goods_id, shop_id, crowd_id, group_id, gb_id, ...listing }, goods.value)
  }

  /** Other specs may have been on sale when the chooser got its goods. */
  function keepChoice({ spec, activeIndex }: GoodsDetail) {
    if (!goods.value) return
    // The index can't be copied, since the two lists may differ: the spec at 2 in the chooser may
    // stand at 1 here. So it is translated through spec_id, and becomes null when the spec isn't
    // found.
    const chosen = spec[activeIndex ?? -1]
    const at = goods.value.spec.findIndex(({ spec_id }) => isSameId(spec_id, chosen?.spec_id))
    goods.value.activeIndex = at < 0 ? null : at
  }

  function specChange(activeIndex: number | null) {
    if (goods.value) goods.value.activeIndex = activeIndex
    // Comes after the index is stored, because purchase hands the goods, with its activeIndex, to
    // the chooser.
    purchase('buy')
  }

  function joinGruop({ og_id }: OpenTeam) {
    const { goods_id, shop_id } = link.value
    onlyAddCart.value = false
    chooser.value?.show({ goods_id, shop_id, og_id })
  }

  return { onlyAddCart, isOutOfPool, purchase, keepChoice, specChange, joinGruop }
}

interface Host {
  auth: Placed<typeof VAuth>
  shareDialog: Placed<typeof VShare>
  reload(): void
}

/** What takes a login. */
export function useUserActions(
  { auth, shareDialog, reload }: Host,
  goods: Shown,
  link: Readonly<Ref<DetailLink>>,
) {
  const services = useApp()
  const { CONFIG, $ajax, goPage, goKefuForApp } = services

  /** The live-only build serves many companies: the link names the goods' own. */
  const enterCompany = useAction(async ({ ask }, company_id: string) => {
    await ask(auth.value?.getLogin(true, true))
    // The page reloads only if the switch reports success.
    if (await switchCompany(services, company_id, link.value.shop_id)) reload()
  })

  usePage({
    onReady: () => CONFIG.isDvBo && link.value.company_id && enterCompany(link.value.company_id),
    onShareAppMessage: () => goods.value && getShareInfo(services, goods.value, link.value),
  })

  function showShare() {
    // The poster callback runs later, when a reload may have replaced goods.value; the constant
    // keeps it on the goods that was shared.
    const shared = goods.value
    if (!shared) return
    shareDialog.value?.show(
      () => getPoster(services, shared, link.value),
      getShareInfo(services, shared, link.value),
    )
    auth.value?.subscribe('profile')
  }

  const toggleFav = useAction(async ({ ask }) => {
    await ask(auth.value?.getLogin(true, true))
    const kept = goods.value
    if (!kept) return
    const { goods_id, shop_id, is_collection: before } = kept
    const is_collection = before ? 0 : 1
    // Marked before the request, so that the change needn't wait for the answer. From 0 it goes to
    // 1, and a failure writes 0 back to this same object.
    kept.is_collection = is_collection
    await $ajax('/api/goods/collection', { goods_id, shop_id, is_collection }, { type: 'post' })
      .fail(() => (kept.is_collection = before))
      .promise()
    // A reload may have come meanwhile, with the mark as it was.
    if (goods.value) goods.value.is_collection = is_collection
  })

  const goKefu = useAction(async ({ ask }) => {
    await ask(auth.value?.getLogin(true))
    if (goods.value) goKefuForApp(getKefuSession(services, goods.value, link.value))
  })

  const chooseAddress = useAction(async ({ ask }) => {
    await ask(auth.value?.getLogin(true))
    goPage('/pages/me/address_list?c=1')
  })

  return { enterCompany, showShare, toggleFav, goKefu, chooseAddress }
}
