import { computed, reactive, ref, shallowRef } from 'vue'
import { useOwnAddress } from '@/areas/address/ownAddress'
import type { Id } from '@/common/api'
import type { AddressRecord } from '@/common/api/address'
import type { AfterSaleAddress, AfterSaleRecord } from '@/common/api/afterSale'
import { isSameForm, isSameId, sentId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useUnsaved } from '@/components/action/unsaved'
import { useKept } from '@/components/page/kept'
import { useLoad } from '@/components/page/load'
import { useLostAnswers } from '@/components/page/lostAnswers'
import { usePage } from '@/platform/pages'
import {
  type ApplicationForm,
  type ClaimLine,
  fitExchange,
  fitReason,
  mergePreview,
  RECEIVED,
  toChoices,
} from './application'

/** An application as it is being filled in. Counts and amounts are those of the server's newest preview. */
export function useDraft() {
  const { store, $ajax } = useApp()
  useOwnAddress()

  let addressTaken: Promise<void> | undefined
  let lastCurrent: AddressRecord | null | undefined
  const { query } = usePage({
    onShow() {
      addressTaken = store.getAddress().then(takeCurrent, () => {})
    },
  }).entry
  const { id = '', type, sid, launchType } = query

  const form = reactive<ApplicationForm>({
    orderId: id,
    afterSaleId: sid || undefined,
    type,
    reason: '',
    describe: '',
    phone: '',
    images: [],
  })
  const address = ref<AfterSaleAddress>()
  const lines = ref<ClaimLine[]>([])
  /** The counts that the user has set, by their lines. The server lowers others. */
  const chosen: Record<number, number> = {}
  /** Of `lastCurrent`, which a reload forgets. */
  const currentId = ref<Id>()
  /** What the earlier application said. */
  const earlierWords = shallowRef({ describe: '', images: [] as string[] })
  const { held } = useKept('claim', () => ({
    form,
    earlierWords: earlierWords.value,
    address: address.value,
    lines: lines.value,
    chosen,
    currentId: currentId.value,
  }))
  if (held) {
    Object.assign(form, held.form)
    earlierWords.value = held.earlierWords
    address.value = held.address
    lines.value = held.lines
    Object.assign(chosen, held.chosen)
    currentId.value = held.currentId
  }
  useUnsaved(() => !isSameForm({ describe: form.describe, images: form.images }, earlierWords.value))
  const isVirtual = computed(() => lines.value.some(({ orderCategory }) => orderCategory))

  function takeAddress(given?: AfterSaleAddress | null) {
    if (!given) return
    address.value = given
    form.addressId = given.addressId
    form.phone = given.phone ?? ''
  }

  /** Only an address that was chosen anew: a return from the album keeps the phone that was typed. */
  function takeCurrent(current: AddressRecord | null) {
    // After a reload, the same one comes anew.
    const isKnown = current === lastCurrent || (!lastCurrent && isSameId(current?.addr_id, currentId.value))
    if (current && !isKnown) takeAddress({ ...current, addressId: current.addr_id })
    lastCurrent = current
    currentId.value = current?.addr_id
  }

  function takeEarlier(earlier: AfterSaleRecord) {
    form.orderId = earlier.orderId ?? form.orderId
    form.goodsState = earlier.goodsState
    form.reason = earlier.reason ?? ''
    form.describe = earlier.describe ?? ''
    form.images = earlier.extPic ?? []
    earlierWords.value = { describe: form.describe, images: [...form.images] }
    form.addressId = earlier.addressId || form.addressId
    takeAddress(earlier.address)
    // It may have been of another type.
    fitReason(form)
  }

  const preview = useLoad(
    async ({ wait, isFirst }) => {
      // Without lines, the user hasn't seen the form that was kept.
      if (sid && isFirst && !held?.lines.length) {
        const { data } = await wait($ajax('/api/after-sale/detail', { id: sentId(sid) }))
        // The earlier request's address counts, however late the usual one comes.
        await wait(addressTaken)
        if (data) takeEarlier(data)
      }
      const choices = toChoices(lines.value)
      // Asked without a choice, the server proposes all that can be claimed.
      if (lines.value.length && !choices.length) return { rows: [] }
      const body = {
        orderId: sentId(form.orderId),
        type,
        launchType,
        afterSaleId: form.afterSaleId,
        itemList: choices.length ? choices : undefined,
      }
      const options = { type: 'post', isJson: true, loading: !isFirst, noAlert: true } as const
      const { data } = await wait($ajax('/api/after-sale/preview', body, options))
      return { rows: data ?? [] }
    },
    {
      pull: false,
      done({ rows }) {
        lines.value = mergePreview(lines.value, rows)
        if (isVirtual.value) form.goodsState = RECEIVED
      },
    },
  )

  // Somebody else may have claimed the same pieces.
  useLostAnswers(preview.reload)

  function setCount(line: ClaimLine, count: number) {
    if (count === line.count) return
    // Whoever has asked for fewer new pieces goes on doing so.
    if (line.newSpec?.num === line.count) line.newSpec.num = count
    line.count = count
    chosen[line.orderItemId] = count
    fitExchange(line)
    preview.reload()
  }

  return { query, form, address, lines, chosen, isVirtual, preview, setCount }
}
