/*
 * Carries a tap on a button of the spec chooser through to the cart, the checkout or an exchange.
 * handleClick asks for the login, reads what the sheet shows, has validateGoods check it, and
 * passes the result on as a Tap. A rejection at one step keeps the later ones from running, so
 * each may rely on those before it. The dialogs belong to the sheet and are reached through the
 * refs it lends, while cartTransformList goes back to it for the transform dialog.
 */
import { shallowRef } from 'vue'
import type VAuth from '@/areas/account/vAuth.vue'
import { ADDED_TO_CART, cartCalls } from '@/areas/cart/cartCalls'
import type ModalTransform from '@/areas/cart/modalTransform.vue'
import type PurchaseGuide from '@/areas/cart/purchaseGuide.vue'
import { askTransform, CHECKOUT_PAGE, PROMOTIONS_MISSING } from '@/areas/cart/settlement'
import type { Failure } from '@/common/api'
import type { TransformedGoods } from '@/common/api/cart'
import { usedUpNotice } from '@/common/market'
import { useApp } from '@/common/services'
import { isPermitted } from '@/common/store/rights'
import { type Steps, useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import type { GoodsDetail } from '../goodsDetail'
import { sellingShopId } from '../sellingShop'
import type { ChooserButton } from './buttons'
import { toCheckoutLine, transformLine } from './checkoutLine'
import { type ChooserProps, type ChosenSpec, isExchange } from './choice'
import type { Chooser } from './chooser'
import { objectionTo, type Terms } from './terms'

/** What the sheet lends to its buttons. */
interface Sheet {
  auth: Placed<typeof VAuth>
  modal: Placed<typeof VModal>
  guide: Placed<typeof PurchaseGuide>
  transform: Placed<typeof ModalTransform>
  showError(message?: string): void
  flyToCart(num: number): void
  onAdded(num: number): void
  onExchanged(spec: ChosenSpec & { num: number }): void
  hide(): void
}

/** A tap that has passed the check. */
interface Tap extends Steps {
  terms: Terms
  spec: ChosenSpec
  track(et: 'cart' | 'order'): void
}

/** Set once the user has been offered the membership. */
const OFFERED_KEY = 'vipGoods'
const MEMBERSHIP_OFFER = {
  title: '提示',
  content: '升级成为会员可享受更多加个优惠，是否升级？',
  cancelText: '取消',
  confirmText: '确定',
  force: true,
}

/**
 * A block without a `group_type` counts as a team; a missing block does not.
 */
const isInTeam = (block?: { group_type?: string } | null) => !!block && block.group_type !== 'single'

/** What the buttons of the spec chooser do. */
export function usePurchase(props: ChooserProps, chooser: Chooser, sheet: Sheet) {
  const services = useApp()
  const { store, goPage, $report } = services
  const { toast } = platform.feedback
  // Shallow, so only replacing the whole list redraws; a change inside it would go unnoticed.
  const cartTransformList = shallowRef<TransformedGoods[] | null>()

  function isMembershipDue({ goods_type }: GoodsDetail) {
    const info = store.userInfo?.info
    if (store.companyType === 'dealer' || isExchange(props.action) || goods_type === 'vip') return false
    // The stored key ends the offers for good, whichever way the user answered the first one.
    return store.mine.detail?.showGoVip && info && !info.can_invite && !platform.storage.get(OFFERED_KEY)
  }

  /** Gives the spec, or tells the user why not and rejects. */
  async function validateGoods({ ask }: Steps, terms: Terms): Promise<ChosenSpec> {
    const objection = objectionTo(terms, store)
    if (objection && 'error' in objection) sheet.showError(objection.error)
    else if (objection) sheet.modal.value?.show({ content: objection.notice, confirmText: '知道了' })
    // The objection is already on the screen, so the rejection carries no message.
    if (objection || !terms.currentSpec) throw undefined
    if (!isMembershipDue(terms.goods)) return terms.currentSpec

    // A refusal rejects the dialog's promise. Turning it into false lets a user who declines go on
    // with the purchase.
    const isWanted = await ask(sheet.modal.value?.show(MEMBERSHIP_OFFER)).then(
      () => true,
      () => false,
    )
    // Stored before the answer is looked at, so that neither yes nor no brings the offer up again.
    platform.storage.set(OFFERED_KEY, 'true')
    if (!isWanted) return terms.currentSpec
    goPage('/pages_four/member/gift_package')
    // The user is on the way to the gift page, so this tap must not also add or order anything.
    throw undefined
  }

  function celebrate({ goods, num }: Terms) {
    if (!props.showAnimation) return toast('加入成功', { icon: 'success' })
    // Crowd fundings and teams skip the flight, but a used-up promotion is still told.
    if (!goods.crowd && !isInTeam(goods.group)) sheet.flyToCart(num)
    const notice = usedUpNotice([goods.common_market])
    if (notice) toast(notice)
  }

  async function addCart({ terms, spec, mask, track }: Tap) {
    const { goods, num } = terms
    const { goods_id, goods_name } = goods
    const { spec_id, buy_unit } = spec
    const unit_id = buy_unit?.unit_id
    mask()
    const added = await cartCalls(services)
      .add(
        { shop_id: sellingShopId(goods, store, props.specilObj), goods_id, spec_id, num, unit_id },
        goods,
        { noAlert: true },
      )
      .catch((failure?: Failure) => {
        toast('添加购物车失败')
        sheet.showError(failure?.msg)
        // Thrown on after the messages, so that the cart is not reloaded, nothing is tracked and
        // the sheet stays open.
        throw failure
      })
    // The spec named in the answer goes first; the tapped one serves when the answer names none.
    store.getCartList({ cache: true, id: added?.spec_id ?? spec_id, unit_id })
    celebrate(terms)
    $report('other', { ...ADDED_TO_CART, goods_id, goods_name, spec_id, i_val: num })
    track('cart')
    sheet.onAdded(num)
    sheet.hide()
  }

  async function buyNow({ terms, spec, ask, track }: Tap) {
    // Returns before any dialog and leaves the sheet open.
    if (terms.activities.overMarketTimes) return toast(usedUpNotice([terms.goods.common_market]))
    // Remembers which opening of the sheet this purchase belongs to. After each wait it is
    // compared by identity, so closing the sheet, or opening it anew with another query, ends the
    // purchase instead of leading to the checkout.
    const query = chooser.showing.value?.query
    /** Waits for a step, and ends the purchase if the user has closed the sheet meanwhile. */
    async function wait<T>(step: Promise<T> | undefined) {
      const outcome = await ask(step, { busy: true })
      if (chooser.showing.value?.query !== query) throw undefined
      return outcome
    }

    let lines = [toCheckoutLine(terms, spec, store, props.specilObj)]
    const { goesOn, isConfirmed } = await wait(sheet.guide.value?.canAviliable(lines))
    if (isConfirmed) track('order')
    // Not asked when the guide has stopped the purchase; `transform` is then false and the lines
    // stay as they are.
    const transform = goesOn && (await wait(askTransform(services, lines, 'direct')))
    if (transform) {
      // Must be set before the dialog opens, since this is the list it has to show.
      cartTransformList.value = transform.goodsList
      await wait(sheet.transform.value?.show().promise())
      // One line can become several, one for each spec it is settled in, hence flatMap.
      lines = lines.flatMap((line) => transformLine(line, terms.goods, transform))
    }
    // An empty list would lead to a checkout with nothing in it. The sheet closes either way.
    if (goesOn && lines.length) {
      store.setNowList(lines)
      goPage(CHECKOUT_PAGE)
    }
    sheet.hide()
  }

  function exchange({ terms, spec }: Tap) {
    sheet.onExchanged({ ...spec, num: terms.num })
    sheet.hide()
  }

  function subscribe(goods?: GoodsDetail) {
    // The first block that is a real team gives the topic, so `group` goes before `over_group`.
    // Buying alone asks for no subscription.
    const topic = (['group', 'over_group'] as const).find((block) => isInTeam(goods?.[block]))
    if (topic) sheet.auth.value?.subscribe(topic)
  }

  const handleClick = useAction(async (steps, { kind, label }: ChooserButton, event: MouseEvent) => {
    const login = sheet.auth.value?.getLogin(true, kind === 'cart')
    // Runs before the first await, so the terms may not be there yet and the goods is optional.
    if (kind === 'buy') subscribe(chooser.terms.value?.goods)
    await steps.ask(login)
    // Renews an old profile. Whoever has no right to order is told so below.
    await isPermitted(services, 'order')

    // Read only after the waits above, because the user may have changed the choice or closed the
    // sheet during the login.
    const showing = chooser.showing.value
    const terms = chooser.terms.value
    if (!showing || !terms) return
    // Without the promotions the price could be wrong, so this tap only loads them and the user
    // has to tap again.
    if (!showing.hasLoadedMarket) {
      chooser.getCommonMarket()
      return toast(PROMOTIONS_MISSING)
    }
    const spec = await validateGoods(steps, terms)
    const { goods_id, goods_name } = terms.goods
    const click = {
      action: 'click',
      goods_id,
      goods_name,
      s_val: label,
      loc_x: event.pageX,
      loc_y: event.pageY,
    }
    // `activityData` is spread last, so its keys win over those of the click.
    const track: Tap['track'] = (et) =>
      $report('other', { ct: 'goods', dt: 'drawer', et, ...click, ...showing.query.activityData })
    await { cart: addCart, buy: buyNow, exchange }[kind]({ ...steps, terms, spec, track })
  })

  return { handleClick, cartTransformList }
}
