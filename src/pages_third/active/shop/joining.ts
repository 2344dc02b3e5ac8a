import type { Failure, Flag, Id } from '@/common/api'
import { useApp } from '@/common/services'
import type { RootStore } from '@/common/store/types'
import { useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type { PagerHandle } from '@/components/list/pager'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'

export interface JoinButton {
  text: string
  disabled?: boolean
  /** It ends the shop's part. */
  leaves?: boolean
}

export interface Joinable {
  joinState?: Flag
}

/** A label with its value, or its lines. */
export type Term = [label: string, value?: string | number | string[] | null]

/** Starts the pager on the activities in one state; without `n`, on the pages already shown. */
export type ActivitySource<Row> = (
  pager: PagerHandle<Row>,
  parm: { shopId: number; state: number },
  n?: number,
) => void

/** Tells the server that a shop joins an activity, or leaves it. */
export type Enter<T> = (activity: T, shopId: Id, joins: boolean) => { promise(): Promise<unknown> }

/** The id of the user's own shop, if there is one. A visitor has none, and that is no failure. */
export async function findOwnShopId(store: RootStore, renewsProfile?: boolean) {
  await store.getProfile(renewsProfile).catch(() => {})
  await store.getShop()
  return store.shop?.my_shop?.shop_id
}

export const withReason = (failure?: Failure) =>
  Promise.reject({ ...failure, msg: failure?.msg || '未知错误' })

export function footerButton({ joinState }: Joinable, hasEnded: boolean): JoinButton {
  if (hasEnded) return { text: '已结束', disabled: true }
  return joinState ? { text: '取消参与', leaves: true } : { text: '参与活动' }
}

/** Joins an activity after asking, or leaves one that is joined. */
export function useJoining<T extends Joinable>(
  modal: Placed<typeof VModal>,
  enter: Enter<T>,
  done: (activity: T, joinState: boolean) => void,
  duration = 1000,
) {
  const { store } = useApp()
  return useAction(async ({ ask }, activity: T) => {
    const joins = !activity.joinState
    const content = joins ? '是否确认参与活动？' : '确定取消参与活动？'
    await ask(modal.value?.show({ content, confirmText: '确定', cancelText: '取消' }))
    await enter(activity, store.shop?.my_shop?.shop_id ?? '', joins).promise()
    platform.feedback.toast('操作成功', { icon: 'success', duration })
    done(activity, joins)
  })
}
