import { reactive, shallowRef } from 'vue'
import { QUIET } from '@/common/ajax/options'
import type { LiveRoom, LiveSharer } from '@/common/api/live/records'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import type { Exits } from './exits'
import type { RoomState } from './state'

/** The code by which a room is refused whose live has ended. */
export const OVER = 2

export const isOnAir = ({ status }: LiveRoom) => Number(status ?? 1) === 1

/** What `dealBang` does with the ranking. */
export const RANKING = { close: 0, open: 1 } as const

/** Ending the live, and the ranking of those who shared it. */
export function useClosing(room: RoomState, { dealDialog, backPage }: Exits, stopVideo: () => void) {
  const { $ajax } = useApp()
  /** The ranking, while it is open during the live. */
  const fissionsPage = shallowRef<LiveSharer[] | null>(null)

  const getRanking = (noAlert: boolean) =>
    $ajax('/api/live/statistics/liveFissions', { liveId: room.liveId }, { noAlert })

  /** Whether the server says so; without an answer the live may go on. */
  const isOver = async () =>
    !isOnAir(room.res ?? {}) ||
    $ajax('/api/live/detail', { roomId: room.roomId, liveId: room.liveId }, QUIET)
      .promise()
      .then(
        ({ data }) => !isOnAir(data ?? {}),
        ({ code }) => Number(code) === OVER,
      )

  const endLive = useAction(async ({ mask }) => {
    mask()
    // The call names no live: once this one is over, it would end the anchor's next one.
    const hasStopped =
      (await isOver()) ||
      (await $ajax('/api/live/stop', {}, { type: 'post', canNoToken: true })
        .promise()
        .then(
          () => true,
          () => false,
        ))
    if (!hasStopped && !(await isOver())) {
      const title = '直播未能关闭，可能仍在进行'
      dealDialog({ title, confirm: '重新关闭', cancle: '继续直播', canCloseMask: true }).done(endLive)
      return
    }
    const answer = await $ajax('/api/live/statistics/liveData', { liveId: room.liveId }, { noAlert: true })
      .promise()
      .catch(() => undefined)
    stopVideo()
    if (!answer?.data) return backPage()
    room.overPage = { ...answer.data, fissions: undefined }
    getRanking(true).done(({ data }) => {
      if (room.overPage) room.overPage.fissions = data ?? []
    })
  })

  /** It has ended without this phone; `title` says how. */
  function showEnd(title: string) {
    if (!endLive.busy && !room.overPage) dealDialog({ title, confirm: '确定' }).done(endLive)
  }

  function closeLive() {
    if (endLive.busy || room.overPage) return
    const cancle = room.isObs ? '退出后台' : '继续直播'
    dealDialog({
      title: '是否退出当前直播？退出后直播即刻结束',
      confirm: '关闭直播',
      cancle,
      canCloseMask: true,
    })
      .done(endLive)
      .fail(() => room.isObs && backPage())
  }

  const openRanking = useAction(async () => {
    fissionsPage.value = (await getRanking(false).promise()).data ?? []
  })

  function dealBang(what: (typeof RANKING)[keyof typeof RANKING]) {
    if (what === RANKING.open) openRanking()
    else fissionsPage.value = null
  }

  return reactive({ fissionsPage, closeLive, showEnd, dealBang })
}
