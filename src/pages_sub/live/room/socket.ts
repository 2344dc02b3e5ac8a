import { onScopeDispose } from 'vue'
import { identify } from '@/common/ajax/request'
import type { LiveEvents, LiveFrame, LiveMessage } from '@/common/api/live/socket'
import { isGiven, isSameId, sentId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import type { Socket } from '@/platform/socket'
import type { RoomState } from './state'

export const EVENT: LiveEvents = {
  goodsPushed: 0,
  anchorJoined: 1,
  viewerJoined: 2,
  viewerLeft: 3,
  chat: 4,
  ended: 5,
  heartbeat: 6,
  reload: 7,
  banned: 8,
  like: 10,
  tip: 11,
  buyTap: 12,
  preGoodsPushed: 13,
  playbackJoined: 14,
  closedByServer: 16,
  muteChanged: 17,
  couponPushed: 18,
}

const HEARTBEAT_MS = 10_000
/** The sockets that may fail in a row before the heartbeat has to try. */
const BUDGET = 5
/** After this long without a word, a socket may be dead, and still call itself open. */
const SILENCE_MS = 5000
const PATIENCE_MS = 5000

function joining({ currentAnchor, roomId, pbId }: RoomState): LiveMessage {
  if (currentAnchor) return { roomId, msgType: 0, eventType: EVENT.anchorJoined, content: '主播开播' }
  if (currentAnchor === false)
    return { roomId, msgType: 0, eventType: EVENT.viewerJoined, content: '观众开始进直播间' }
  return {
    roomId,
    pbId: sentId(pbId),
    msgType: 0,
    eventType: EVENT.playbackJoined,
    content: '观众开始进回放',
  }
}

function readFrame(text: string) {
  try {
    return (JSON.parse(text) as LiveFrame).receive
  } catch {
    return undefined
  }
}

/** The room's one socket, kept alive. Its address holds the login: never log it. */
export function useSocket(room: RoomState, receive: (message: LiveMessage) => void, onOpen: () => void) {
  const services = useApp()
  const { store, CONFIG } = services
  const [heartbeat, patience] = [useTimer(), useTimer()]
  let socket: Socket | undefined
  /** When the socket last told something; 0 until it has opened. */
  let heardAt = 0
  let onceOpen = () => {}
  /** Counts up with each connect and each close: a connect that was overtaken opens nothing. */
  let turn = 0
  let isGone = false

  function addressFor(token: string) {
    const { 'x-platform': code, 'x-host': host } = identify(services)
    const url = `${CONFIG.getBaseUrl(true)}/ws?token=${token}`
    if (code) return { url: `${url}&appCode=${encodeURIComponent(code)}`, headers: { 'x-platform': code } }
    return { url: host ? `${url}&host=${encodeURIComponent(host)}` : url }
  }

  async function connectSocket(budget = BUDGET) {
    const mine = ++turn
    const ready = await Promise.all([store.getToken(), platform.loadSockets()]).catch(() => undefined)
    if (!ready || isGone || mine !== turn) return
    const [token, sockets] = ready
    closeSocket()
    socket = sockets.open({
      ...addressFor(token),
      onOpen() {
        heardAt = Date.now()
        sendMessage(joining(room))
        onOpen()
        onceOpen()
      },
      onMessage,
      onError: () => budget > 1 && connectSocket(budget - 1),
    })
    heartbeat.start(restartWs, HEARTBEAT_MS)
  }

  function onMessage(text: string) {
    heardAt = Date.now()
    const message = readFrame(text)
    if (message && (!isGiven(message.roomId) || isSameId(message.roomId, room.roomId))) receive(message)
  }

  async function restartWs() {
    const beating = socket
    heartbeat.start(restartWs, HEARTBEAT_MS)
    const isAlive = !beating?.isClosed && (await sendMessage({ content: '', eventType: EVENT.heartbeat }))
    if (!isAlive && beating === socket) connectSocket()
  }

  /** Tells whether it has gone out. */
  const sendMessage = async (message: LiveMessage) => !!(await socket?.send(JSON.stringify(message)))

  /** The same for what has to arrive: after a silence it goes over a new socket, whose opening proves it alive. */
  async function sendSurely(message: LiveMessage) {
    if (!socket || socket.isClosed || Date.now() - heardAt > SILENCE_MS) {
      const hasOpened = new Promise<boolean>((resolve) => {
        onceOpen = () => resolve(true)
        patience.start(() => resolve(false), PATIENCE_MS)
      })
      connectSocket()
      if (!(await hasOpened)) return false
    }
    return sendMessage(message)
  }

  function closeSocket() {
    turn++
    heardAt = 0
    heartbeat.stop()
    socket?.close()
    socket = undefined
  }

  onScopeDispose(() => {
    isGone = true
    if (room.currentAnchor === false)
      sendMessage({ roomId: room.roomId, eventType: EVENT.viewerLeft, msgType: 0 })
    closeSocket()
  })

  return { connectSocket, sendMessage, sendSurely, closeSocket }
}

export type SendMessage = ReturnType<typeof useSocket>['sendMessage']
