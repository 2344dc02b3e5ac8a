import { onScopeDispose, ref } from 'vue'
import { roomAddress, thumbnailOf } from '@/areas/live/links'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { Failure, RefusalOf } from '@/common/api'
import type { LiveRoom } from '@/common/api/live/records'
import { pageAddress, withValues } from '@/common/method'
import { useApp } from '@/common/services'
import { switchCompany } from '@/common/store/company'
import { watchLogin } from '@/common/store/login'
import { useAsked } from '@/components/page/asked'
import { platform } from '@/platform'
import { isOnAir, OVER } from './closing'
import type { Exits } from './exits'
import type { RoomState } from './state'

type RoomFailure = Failure<RefusalOf<'GET /api/live/detail'> | null>

interface Listeners {
  /** A record is enough to start the video. */
  onPlayable(record: LiveRoom): void
  onLoaded(record: LiveRoom): void
  /** `before` is what was held until then. */
  onRenewed(record: LiveRoom, before: LiveRoom, askedAt: number): void
  /** The live has ended, and nobody was there to hear it. */
  onMissedEnd(): void
  reEnter(): void
}

const BUSY = '服务繁忙'

/** Loads the room's record, and a quick one beside it so that the video starts early. */
export function useRecord(
  room: RoomState,
  exits: Exits,
  { onPlayable, onLoaded, onRenewed, onMissedEnd, reEnter }: Listeners,
) {
  const services = useApp()
  const { $ajax, store, sendRecord } = services
  const { shop_id } = useAsked('shop_id')
  /** Why there is no room. */
  const failure = ref('')
  /** Counts up when a load begins and ends: what answers later is of no use. */
  let turn = 0
  onScopeDispose(() => turn++)
  /** Whether whoever watches now is the one whose record was asked for. */
  let isSameLogin = watchLogin(services)

  /** The role depends on the profile, which may still be on its way when the app opens on this page. */
  async function withProfile(record: LiveRoom | null) {
    if (record?.curAnchor && !store.userInfo) await store.getProfile().catch(() => {})
    return record
  }

  async function getQuickDetail(params: { roomId?: RoomState['roomId']; liveId?: RoomState['liveId'] }) {
    const mine = turn
    const answer = await $ajax('/api/live/detail/simple', params, QUIET_PUBLIC)
      .promise()
      .catch(() => undefined)
    const record = answer && (await withProfile(answer.data))
    if (!answer || mine !== turn) return
    if (!record) return platform.feedback.toast(BUSY)
    room.roomId = record.roomId ?? room.roomId
    room.companyId = record.companyId ?? room.companyId
    if (record.status === 1) onPlayable(record)
  }

  const getIds = () => withValues({ roomId: room.roomId, liveId: room.liveId })

  function request() {
    if (room.pbId) return $ajax('/api/live/playback/detail', { id: room.pbId }, QUIET_PUBLIC).promise()
    const params = getIds()
    getQuickDetail(params)
    return $ajax('/api/live/detail', params, QUIET_PUBLIC).promise()
  }

  /** Tells whether the room has come. */
  async function getDetail(): Promise<boolean> {
    const mine = ++turn
    failure.value = ''
    await switchCompany(services, room.companyId, shop_id).catch(() => {})
    if (mine !== turn) return false
    isSameLogin = watchLogin(services)
    const outcome = await request().then(
      async ({ data }) => ({ record: await withProfile(data), refusal: undefined }),
      (refusal?: RoomFailure) => ({ record: null, refusal }),
    )
    if (mine !== turn) return false
    turn++
    if (outcome.record) take(outcome.record)
    else fail(outcome.refusal)
    return !!outcome.record
  }

  let renewals = 0

  /** Brings the newest record, or the news that the live is over. */
  async function renew() {
    if (!room.res || room.pbId || room.overPage) return
    const [mine, renewal, askedAt] = [turn, ++renewals, Date.now()]
    const record = await $ajax('/api/live/detail', getIds(), QUIET_PUBLIC)
      .promise()
      .then(
        ({ data }): LiveRoom | null => data,
        ({ code }: RoomFailure) => (Number(code) === OVER ? { status: 0 } : null),
      )
    const before = room.res
    if (mine !== turn || renewal !== renewals || !before || !record) return
    if (isOnAir(record)) {
      hold(record)
      onRenewed(record, before, askedAt)
    } else if (isOnAir(before)) {
      before.status = record.status
      onMissedEnd()
    }
  }

  function hold(record: LiveRoom) {
    room.liveId = record.liveId ?? room.liveId
    room.roomId = record.roomId ?? room.roomId
    room.companyId = record.companyId ?? room.companyId
    room.currentMute = !!record.currentMute
    room.globalMute = !!record.globalMute
    room.res = { ...record, roomPic: thumbnailOf(record.roomPic) }
  }

  function take(record: LiveRoom) {
    hold(record)
    onPlayable(record)
    onLoaded(record)
    store.getShop().then(recordVisit, () => {})
  }

  function recordVisit() {
    if (room.currentAnchor || !store.queryVal?._firstData || !store.queryVal.invite_code) return
    const type = room.currentAnchor === false ? 'live_share' : 'live_end_share'
    sendRecord({ live_id: room.liveId, type, times: 0 })
  }

  function fail({ code, msg, data }: Partial<RoomFailure> = {}) {
    const { roomId, companyId } = room
    if (Number(code) === OVER && data?.pdId)
      return exits.goRedirect(roomAddress({ roomId, companyId, pbId: data.pdId }))
    if (Number(code) === 3 && data?.preacquaintId)
      return exits.goRedirect(pageAddress('/pages_sub/live/notice', { id: data.preacquaintId }))
    // The live is over, and whoever has shared it is credited all the same.
    if (Number(code) === OVER) store.getShop().then(recordVisit, () => {})
    failure.value = msg || BUSY
    exits
      .dealDialog({ title: failure.value, confirm: '重新加载', cancle: '返回列表', canCloseMask: true })
      .done(reEnter)
      .fail(exits.goList)
  }

  return { getDetail, renew, failure, isSameLogin: () => isSameLogin() }
}
