import type { AuthAnswer } from '@/areas/account/vAuth.vue'
import { serverPath } from '@/common/ajax'
import { POST } from '@/common/ajax/options'
import type { PeltoAction, PeltoDialog } from '@/common/api/layout'
import type { Services } from '@/common/services'
import { useAction } from '@/components/action/action'
import { useGoOn } from '@/components/action/goOn'
import { useLoginOffer } from '@/components/action/loginOffer'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'
import { fillAddress, fillDialog } from './placeholders'
import { isSet } from './values'

/** In the order in which they count. An empty `clickIndex` is an action too. */
const ACTIONS = [
  'clickIndex',
  'login',
  'url',
  'invitorWx',
  'showChangShen',
  'modal',
  'tip',
  'goShop',
] as const

type ActionName = (typeof ACTIONS)[number]

export const findAction = (record: PeltoAction): ActionName | undefined =>
  ACTIONS.find((name) => (name === 'clickIndex' ? isSet(record[name]) : record[name]))

/** What a layout's actions reach beside the services. */
interface Reach {
  getLogin(skipInvitation?: boolean): AuthAnswer
  changeInvite(): AuthAnswer
  showDialog(options: ModalOptions): void
  askWechat(wx: string): void
  choose(clickIndex: unknown): void
}

/** A page of the app, whose address is complete. */
const isPage = (link: string) => link.startsWith('/') && !link.includes('${')

export function useTaps<T extends PeltoAction>(
  { store, token, $ajax, goPage, trust }: Services,
  reach: Reach,
  getValue: (record: T) => unknown,
) {
  const goOn = useGoOn()
  const offerLogin = useLoginOffer()
  const { toast } = platform.feedback

  const upgrade = useAction(async (steps) => {
    await steps.ask(reach.changeInvite())
    const id = store.userInfo?.progress?.id
    if (!id) return
    await $ajax('/api/vip/progress/confirm', { id }, POST).promise()
    toast('升级成功', { icon: 'success' })
    await store.getProfile(true)
  })

  /** The data of a server path; nothing when it fails. */
  const ask = (path: string) =>
    $ajax(serverPath(path), {}, { noAlert: true, canNoToken: true, loading: true })
      .promise()
      .then(
        ({ data }) => data,
        () => undefined,
      )

  async function openDialog(dialog: PeltoDialog) {
    const { title, cancelText, confirmText, rich } = dialog
    const content = await fillDialog(dialog, ask)
    reach.showDialog({ title, cancelText, confirmText, content, html: Boolean(rich) })
  }

  const run: Record<ActionName, (record: T) => void> = {
    clickIndex: ({ clickIndex }) => reach.choose(clickIndex),
    login: () => reach.getLogin(true),
    url(record) {
      const fill = (value: unknown) => fillAddress(record.url ?? '', value)
      const getLink = () => trust(fill(getValue(record)))
      // On the way through the login `goPage` knows the page. What only a user's data completes waits for them: there
      // is no value for a visitor whose request was refused.
      if (token.token || !isPage(fill(getValue(record) || undefined)))
        reach.getLogin(true).done(() => goOn(getLink()))
      else goPage(getLink())
    },
    invitorWx: () =>
      reach.getLogin().done(() => {
        $ajax('/api/vip/index', {}, { loading: true })
          .done(({ data }) => reach.askWechat(data?.info?.wx ?? ''))
          .fail(offerLogin)
      }),
    showChangShen: () => upgrade(),
    modal: ({ modal }) => modal && openDialog(modal),
    tip: ({ tip }) => toast(tip ?? ''),
    goShop({ goShop }) {
      store.setVal({ key: 'onGoshop', val: goShop === 'seller' ? 'seller' : 'buyer' })
      goPage('/pages/index')
    },
  }

  /** Runs a record's action. An element without one leaves the tap to a layout that leads somewhere. */
  return function goPageAuth(record: T, layout: T) {
    const acting = findAction(record) || record.stopClick || !layout.url ? record : layout
    const action = findAction(acting)
    if (action) run[action](acting)
  }
}
