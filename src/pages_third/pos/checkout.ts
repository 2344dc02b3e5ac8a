import { computed, reactive, ref, watch } from 'vue'
import { POST_JSON_UNMASKED } from '@/common/ajax/options'
import type { GuideRecord } from '@/common/api/store/guides'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { useLoginOffer } from '@/components/action/loginOffer'
import { useHandedBack } from '@/components/page/handBack'
import { useLoad } from '@/components/page/load'
import { useEvents } from '@/components/time/events'
import { usePage } from '@/platform/pages'
import { isShort, keepTerms, readBill, readTerms } from './bill'
import { findUnsupported, type Sale, smallChangeOf, toBody } from './sale'

/** The sale at checkout, with the server's newest preview of it. */
export function useCheckout() {
  const { store, METHOD, $ajax } = useApp()
  const offerLogin = useLoginOffer()
  const sale = reactive<Sale>({
    lines: readBill().filter((line) => !isShort(line)),
    guides: [],
    member: null,
    isOnCredit: false,
    waivesChange: false,
    smallChange: '',
    remark: '',
    ...readTerms(),
  })
  watch(
    () => {
      const { lines, ...terms } = sale
      return terms
    },
    keepTerms,
    { deep: true },
  )
  /** The user, where they serve as a clerk: they stay among the guides. */
  const clerk = ref<GuideRecord>()
  const bodyOf = (lines = sale.lines, given = sale) =>
    toBody(given, lines, METHOD.decode(store.queryVal?.attach ?? ''))

  const smallChange = computed({
    get: () => sale.smallChange,
    set(yuan) {
      Object.assign(sale, { smallChange: yuan, isChangeTyped: true })
    },
  })

  const previewing = useLoad(
    async ({ wait }) => {
      const preview = (given = sale) =>
        wait($ajax('/api/order/preview', bodyOf(sale.lines, given), POST_JSON_UNMASKED))
      if (!sale.waivesChange && !sale.smallChange) sale.isChangeTyped = false
      if (sale.isChangeTyped) return (await preview()).data
      // What there is to waive shows only while nothing is waived.
      const { data } = await preview({ ...sale, waivesChange: false })
      if (!sale.isChangeTyped) sale.smallChange = smallChangeOf(data?.amt_total)
      return sale.waivesChange && sale.smallChange ? (await preview()).data : data
    },
    { on: 'call' },
  )
  watch(
    () => previewing.failure,
    (failure) => {
      if (!failure) return
      previewing.data = undefined
      offerLogin(failure)
    },
    { flush: 'sync' },
  )
  const preview = computed(() => previewing.data ?? undefined)
  const sellable = computed(() => sale.lines.filter((line) => !findUnsupported(preview.value, line)))
  const refresh = () => previewing.reload()

  const ownGuide = useLoad(() => $ajax('/api/worker/guide/curr'), {
    on: 'call',
    done(data) {
      if (data?.identity !== 'clerk') return
      if (!sale.guides.length) sale.guides = [data]
      if (sale.guides.some(({ userId }) => isSameId(userId, data.userId))) clerk.value = data
    },
  })
  const readClerk = () => void ownGuide.reload().then(refresh)

  // Once its money is collected the bill is gone, and must not be sold again from here.
  const close = useAction(({ leave }) => leave())
  useEvents().on('posBillReplaced', close)

  usePage({
    onLoad() {
      if (sale.lines.length) readClerk()
    },
    onShow() {
      if (!sale.lines.length || !readBill().length) close()
      // Others sell out of the same stock.
      else if (preview.value) refresh()
    },
  })

  useHandedBack('setHuiyuan', (member) => {
    Object.assign(sale, { member, isOnCredit: false })
    readClerk()
  })

  return {
    sale,
    smallChange,
    clerk,
    preview,
    sellable,
    refresh,
    /** After a failure, which may have kept the clerk from being known, too. */
    retry: readClerk,
    hasFailed: computed(
      () => !ownGuide.pending && !previewing.pending && (!!previewing.failure || previewing.data === null),
    ),
    /** Of all lines: only the cashier takes one out. */
    bodyToCreate: () => bodyOf(),
  }
}
