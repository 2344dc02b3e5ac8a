import { Deferred } from '@/common/deferred'
import { pageAddress } from '@/common/method'
import { useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import type { RoomState } from './state'

export interface DialogOptions {
  /** The message. */
  title: string
  /** A heading above it. */
  zhu?: string
  confirm?: string
  cancle?: string
  /** A tap beside the dialog closes it without an answer. */
  canCloseMask?: boolean
}

/** The room's own dialog, and the ways out of the room. */
export function useExits(room: RoomState, dialog: Placed<typeof VModal>) {
  const leaveFor = useAction(({ leave }, to?: string) => leave({ to }))
  const goList = () => leaveFor(pageAddress('/pages_sub/live/live_list', { companyId: room.companyId }))

  /** Resolves on confirm and rejects on cancel. One that is closed or replaced stays unanswered. */
  function dealDialog({ title, zhu, confirm, cancle, canCloseMask }: DialogOptions) {
    const answer = new Deferred<void, undefined>()
    const texts = { title: zhu, content: title, confirmText: confirm, cancelText: cancle }
    dialog.value
      ?.show({ ...texts, force: !canCloseMask, hidesBeside: true })
      .done(() => answer.resolve())
      .fail((isCancelled) => isCancelled && answer.reject())
    return answer
  }

  return {
    dealDialog,
    goList,
    goRedirect: (path: string) => leaveFor(path),
    backPage: () => (platform.pages.entries.length > 1 ? leaveFor() : goList()),
  }
}

export type Exits = ReturnType<typeof useExits>
