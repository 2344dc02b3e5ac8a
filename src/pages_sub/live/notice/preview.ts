import type VAuth from '@/areas/account/vAuth.vue'
import { anchorAddress, roomAddress } from '@/areas/live/links'
import type { Id } from '@/common/api'
import type { LivePreview } from '@/common/api/live/records'
import { isOff, sentId } from '@/common/method/record'
import { decode } from '@/common/method/url'
import { useApp } from '@/common/services'
import { switchCompany } from '@/common/store/company'
import { type Steps, useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import { useAsked } from '@/components/page/asked'
import { type Load, useLoad } from '@/components/page/load'
import type { Placed } from '@/components/page/placed'
import { hasBegun, type PreviewItem, previewItem } from '../home/items'

const EXPIRED = { content: '预告已到期，前往主播首页', confirmText: '前往', force: true }
const LOGIN_OFFER = { content: '请先登录', confirmText: '去登录', cancelText: '取消' }

/** The viewer stays on the page until they have a ticket. */
export const showPay = ({ free, shouldOrder }: LivePreview) => isOff(free) && !!shouldOrder

/** Loads a preview and leads on from one that has begun or is due. */
export function useLivePreview(auth: Placed<typeof VAuth>, modal: Placed<typeof VModal>) {
  const services = useApp()
  const { $ajax, CONFIG, store, token } = services
  const { companyId, shop_id } = useAsked('companyId', 'shop_id')

  /** A tap during the switch waits for it, and asks for no second token. */
  let switching: Promise<boolean> | undefined
  const enterCompany = (id?: Id) =>
    (switching ??= switchCompany(services, id, shop_id).finally(() => (switching = undefined)))

  const preview: Load<PreviewItem | undefined> = useLoad(
    async ({ query, wait, isFirst }) => {
      // The server looks for the preview in the company of the login.
      await wait(enterCompany(companyId).catch(() => {}))
      await wait(store.getProfile().catch(() => {}))
      const options = { canNoToken: true, noAlert: true, loading: isFirst } as const
      const { data } = await wait(
        $ajax('/api/live/preacquaint/detail', { id: decode(query.id ?? '') }, options),
      )
      return data ? previewItem(data) : undefined
    },
    { on: 'show', done: route },
  )

  function route(record?: PreviewItem) {
    modal.value?.hide()
    if (!record) return
    if (hasBegun(record) && !showPay(record)) return void enterRoom(record)
    if (!record.until) expire(record)
    settleIn(record).catch(() => {})
  }

  const enterRoom = useAction(({ leave }, record: LivePreview) => leave({ to: roomAddress(record) }))

  function expire(record: LivePreview) {
    if (!showPay(record)) modal.value?.show(EXPIRED).done(() => leaveForAnchor(record))
  }

  const leaveForAnchor = useAction(async ({ ask, leave }, record: LivePreview) => {
    await getReady(ask, record)
    leave({ to: anchorAddress(record.userId) })
  })

  async function recordVisit({ id }: LivePreview) {
    await store.getShop()
    const launch = store.queryVal
    if (!launch?._firstData || !launch.invite_code) return
    services.sendRecord({ live_id: '', pre_id: sentId(id), type: 'live_share', times: 0 })
    launch._firstData = false
  }

  const logIn = () => auth.value?.getLogin(CONFIG.isDvBo, true)

  /** What follows each login; tells whether the company was switched. */
  async function arrive(record: LivePreview) {
    const hasSwitched = await enterCompany(record.companyId)
    recordVisit(record).catch(() => {})
    return hasSwitched
  }

  async function settleIn(record: LivePreview) {
    await logIn()?.promise()
    if (await arrive(record)) {
      $ajax('/api/live/preacquaint/detail', { id: record.id }, { noAlert: true }).done(({ data }) => {
        if (data && preview.data) preview.data.isSubscribe = data.isSubscribe
      })
    }
    auth.value?.getInvite(true)
  }

  /** Only the live-only build opens the login page unasked. `back` keeps a shared link's visitor here. */
  function offerLogin() {
    const isVisitor = !token.token || (store.userInfo && !store.userInfo.info.phone)
    if (isVisitor && !CONFIG.isDvBo)
      modal.value?.show(LOGIN_OFFER).done(() => services.goPage('/pages/login/index?back=1'))
  }

  /** The login step of the page's actions. */
  async function getReady(ask: Steps['ask'], record: LivePreview) {
    await ask(logIn()?.fail(offerLogin))
    await arrive(record)
  }

  return { preview, getReady }
}
