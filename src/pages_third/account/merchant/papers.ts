/*
 * Takes a picture from upload to filled form. `upload` stores the new address in the draft, then
 * has the licence or the card read, and the reading fills the items and is summed up to the user.
 * Since a reading may arrive late, it is dropped if another picture has taken its place by then.
 */
import { isOff } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { platform } from '@/platform'
import type { Draft } from './draft'
import type { OpeningFormItem } from './forms'
import { fillFromCard, fillFromLicence, type Tally, wrongKind } from './recognition'
import type { TypeId } from './types'

interface PapersHost {
  /**
   * The draft is looked up through `form` at each use, so the host may replace `form.draft`, but
   * must keep the same `form` object.
   */
  form: { list: OpeningFormItem[]; draft: Draft; typeId: TypeId }
  onScope(isRefused: boolean): void
  onAllRead(): void
}

/** Uploads the pictures of a licence or an identity card, and fills the form with what is read of them. */
export function usePapers({ form, onScope, onAllRead }: PapersHost) {
  const { $ajax, store } = useApp()
  const { toast } = platform.feedback

  // Three of seven gives the hint about partial reading, none the one about failure; a full count
  // goes to the host without a toast.
  function sumUp({ filled, full }: Tally) {
    if (filled >= full) onAllRead()
    else
      toast(filled ? '部分信息无法自动识别，请手动输入' : '无法自动识别，请重新上传或手动输入', {
        duration: 3000,
      })
  }

  function readLicence(url: string, isCurrent: () => boolean) {
    $ajax('/api/ocr/discern/business', { url }, { loading: true }).done(({ data }) => {
      if (!data?.success || !isCurrent()) return
      // Checked before anything is filled, so a licence of the wrong kind leaves the items as they
      // were.
      const refusal = wrongKind(form.typeId, data)
      if (refusal) return toast(refusal, { duration: 5000 })
      const tally = fillFromLicence(form.list, form.draft, form.typeId, data)
      const isRefused = isOff(data.scopeState)
      // Reset by each accepted reading, so that the refusal of an earlier picture doesn't linger.
      form.draft.scopeErrTip = isRefused ? data.scopeErrMsg || '暂不支持该经营范围' : undefined
      onScope(isRefused)
      // With a refused scope the items are filled all the same, but the form must not go on as
      // completely read.
      if (!isRefused) sumUp(tally)
    })
  }

  function readCard(url: string, position: number, isCurrent: () => boolean) {
    // Position 0 is the portrait side, although its key says "Back".
    $ajax('/api/ocr/discern/card', { url, side: position ? 'back' : 'face' }, { loading: true }).done(
      ({ data }) => {
        if (data?.success && isCurrent()) sumUp(fillFromCard(form.list, form.draft, data))
      },
    )
  }

  const upload = useAction(async ({ ask }, item: OpeningFormItem, position: number) => {
    const key = item.key[position]
    const [url] = await ask(store.upload({ uploadFormdata: { operateType: 'zjOpen' } }))
    if (!key || typeof url !== 'string') return
    // Must come before the reading starts, as `isCurrent` compares the draft with this address.
    form.draft.values[key] = url
    const isCurrent = () => form.draft.values[key] === url
    if (item.itemType === 'idCard') readCard(url, position, isCurrent)
    else readLicence(url, isCurrent)
  })

  return upload
}
