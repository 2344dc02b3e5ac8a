/*
 * Keeps the chat lines of a room, the passing tip above them and the state of the input. A load
 * fills the list, a renewal merges in what was missed, and the socket adds lines through `hear`.
 * The user's own words take one of two ways: in a live they are shown at once and sent over the
 * socket, whose echo is then left out; in a recording they are posted and shown once the server
 * answers.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { POST_JSON_UNMASKED } from '@/common/ajax/options'
import type { LiveChatLine, LiveRoom } from '@/common/api/live/records'
import type { LiveMessage } from '@/common/api/live/socket'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useLoginOffer } from '@/components/action/loginOffer'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import { EVENT, type SendMessage } from './socket'
import type { RoomState } from './state'

export type ChatLine = LiveChatLine & Pick<LiveMessage, 'roomId' | 'muteState'>
export type ChatRow = ChatLine & { key: number; shownAt: number }

export interface ChatTip {
  /** Also an equal tip is a new one. */
  key: number
  /** 1: a viewer has come; 2: a word from the server; 3: somebody buys. */
  type: 1 | 2 | 3
  content?: string
}

const MOST_LINES = 80
const DROPPED_LINES = 40

/** The chat list and its input. `onClosing` runs when an open input closes. */
export function useChat(room: RoomState, sendMessage: SendMessage, onClosing: () => void) {
  const { $ajax, store } = useApp()
  const offerLogin = useLoginOffer()
  const timer = useTimer()
  const videoBarrage = shallowRef<ChatRow[]>([])
  const videoTip = shallowRef<ChatTip>()
  const focusInput = ref(false)
  const audienceSendMsg = ref('')
  /** What the anchor has said and the server may still send back. */
  const awaited: (string | undefined)[] = []
  // Shared by rows and tips and only ever counted up, so no key comes twice, even after `fill` has
  // replaced the list.
  let lastKey = 0

  /** Muting everybody leaves the anchor their word. */
  const isAllMuted = computed(() => room.globalMute && !room.currentAnchor)
  const isMuted = computed(() => isAllMuted.value || room.currentMute)
  const placeholder = computed(() => {
    if (isAllMuted.value) return '全体禁言中'
    return room.currentMute ? '您已被禁言' : '和主播聊点什么？'
  })

  // `shownAt` is the phone's time, which `catchUp` compares with the time of its request.
  const toRow = (line: ChatLine): ChatRow => ({ ...line, key: ++lastKey, shownAt: Date.now() })

  // Replaces the whole list. A notice becomes the first line, marked by the name -1.
  function fill({ notice, chatRecords }: LiveRoom) {
    const first: ChatLine[] = notice ? [{ content: notice.content, fromName: -1 }] : []
    videoBarrage.value = [...first, ...(chatRecords ?? [])].map(toRow)
  }

  /** Adds what the socket hasn't brought, in front of what was said since the record was asked for. */
  function catchUp({ chatRecords }: LiveRoom, askedAt: number) {
    const shown = videoBarrage.value
    // Lines have no id. Those further back may have been dropped from the list.
    const unmatched = [...shown]
    // Each shown row can account for one recorded line only. If the record has the same words
    // twice from one person and the list has them once, the second is still added.
    const missed = (chatRecords ?? []).slice(-DROPPED_LINES).filter(({ fromName, content }) => {
      const at = unmatched.findIndex((row) => row.fromName === fromName && row.content === content)
      // `splice` returns an array, which is truthy, so a match takes the row out of `unmatched`
      // and leaves the line out of `missed`.
      return at < 0 || !unmatched.splice(at, 1)
    })
    if (!missed.length) return
    const later = shown.findIndex(({ shownAt }) => shownAt >= askedAt)
    // With nothing said since the request, the missed lines go to the end.
    const place = later < 0 ? shown.length : later
    videoBarrage.value = shown.toSpliced(place, 0, ...missed.map(toRow)).slice(-MOST_LINES)
  }

  function addVideoBarrage(line: ChatLine) {
    // Trims in bulk, not line by line: the list grows to 81, and the next line drops the oldest 40
    // and leaves 42.
    const held = videoBarrage.value
    videoBarrage.value = [...held.slice(held.length > MOST_LINES ? DROPPED_LINES : 0), toRow(line)]
  }

  function showTip(type: ChatTip['type'], content?: string) {
    videoTip.value = { key: ++lastKey, type, content }
  }

  // Tells whether a line is the echo of what `sayInRoom` has already added. Without a nickname
  // nothing was added, so the echo is shown.
  function isShownAlready({ fromId, content }: ChatLine) {
    const { nickname, user_id } = store.userInfo?.info ?? {}
    if (!nickname || !user_id || !isSameId(fromId, user_id)) return false
    // For a viewer, any line under their own id is an echo. For the anchor it must match an
    // awaited text, and earlier ones are given up with it: with "a" and "b" awaited, an echo of
    // "b" clears both. An unknown text removes nothing and is shown.
    return !room.currentAnchor || awaited.splice(0, awaited.indexOf(content) + 1).length > 0
  }

  function hear(line: ChatLine) {
    if (!isShownAlready(line)) addVideoBarrage(line)
  }

  function toggleFoucs(isOpen: boolean) {
    // Muting is checked when the delay is over, so a mute in the meantime keeps the input shut.
    if (isOpen) return timer.start(() => (focusInput.value = !isMuted.value), 200)
    timer.stop()
    // Closing an input that isn't open doesn't run `onClosing`.
    if (focusInput.value) onClosing()
    focusInput.value = false
  }

  function closeInput(isDelayed = false) {
    if (isDelayed) return timer.start(closeInput, 100)
    toggleFoucs(false)
    platform.device.hideKeyboard()
  }

  // The line appears only with the server's answer, under the name given there.
  function postToPlayback(content: string) {
    const params = { content, liveId: room.liveId, playbackId: room.pbId }
    $ajax('/api/live/playback/sendMsg', params, POST_JSON_UNMASKED)
      .fail((failure) => {
        // The user may be typing the next one.
        audienceSendMsg.value = content + audienceSendMsg.value
        offerLogin(failure)
      })
      .done(({ data }) => {
        if (data)
          videoBarrage.value = [
            ...videoBarrage.value,
            toRow({ fromName: data.fromName, content: data.content }),
          ]
      })
  }

  function sayInRoom(content: string) {
    const { roomId } = room
    const fromName = store.userInfo?.info.nickname
    if (fromName) addVideoBarrage({ fromName, content, roomId, muteState: 'unmuted' })
    // Only a line that was added above may be awaited; otherwise its echo would be dropped and the
    // anchor would never see it.
    if (fromName && room.currentAnchor) awaited.push(content)
    sendMessage({ roomId, msgType: 1, eventType: EVENT.chat, content, muteState: 'unmuted' })
  }

  function onKeyEnter() {
    const content = audienceSendMsg.value
    // Blank text isn't sent, yet the input is still emptied and closed. Other text goes out
    // untrimmed.
    if (content.trim()) (room.pbId ? postToPlayback : sayInRoom)(content)
    audienceSendMsg.value = ''
    closeInput()
  }

  return reactive({
    videoBarrage,
    videoTip,
    focusInput,
    audienceSendMsg,
    isMuted,
    placeholder,
    fill,
    catchUp,
    hear,
    showTip,
    toggleFoucs,
    closeInput,
    onKeyEnter,
  })
}

export type RoomChat = ReturnType<typeof useChat>
