import { keepAsking } from '../code'
import { takePieces } from '../fetchWithin'

export interface Source {
  address: string
  /** It is being sent just now, and no recording. */
  isLive: boolean
}

/** Feeds a video element from a stream until `signal` ends it; answers with what is to be done then. */
type Feed = (video: HTMLVideoElement, source: Source, signal: AbortSignal, onError: () => void) => () => void

/** Seconds that an FLV live lags behind what has come of it. */
const LAG = 3

/** Seconds after which a live that should play, and stands still, is given up. */
const MOST_STILL = 8

/** Where the server keeps the line after the anchor's has broken, no reader tells of an end. */
function watchStandstill(video: HTMLVideoElement, onError: () => void) {
  let [seen, seconds] = [0, 0]
  const timer = setInterval(() => {
    seconds = video.paused || video.currentTime !== seen ? 0 : seconds + 1
    seen = video.currentTime
    if (seconds === MOST_STILL) onError()
  }, 1000)
  return () => clearInterval(timer)
}

/** Each loads its library, and gives no feed where the browser lacks what the library needs. */
const readers = {
  async m3u8(): Promise<Feed | undefined> {
    const { default: Hls } = await import('hls.js')
    if (!Hls.isSupported()) return undefined
    return (video, { address }, _, onError) => {
      const hls = new Hls({ backBufferLength: 30 })
      hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && onError())
      hls.loadSource(address)
      hls.attachMedia(video)
      return () => hls.destroy()
    }
  },
  async flv(): Promise<Feed | undefined> {
    const { default: mpegts } = await import('mpegts.js')
    if (!mpegts.isSupported()) return undefined
    // It would log the address, which may be signed.
    mpegts.LoggingControl.enableAll = false
    return (video, { address: url, isLive }, signal, onError) => {
      /** The library's own keeps a line open on which nothing comes any more, and a browser has six to a server. */
      class LiveLoader extends mpegts.BaseLoader {
        constructor() {
          super('live')
          this._needStash = true
        }
        override async open() {
          let length = 0
          try {
            const answer = await fetch(url, { signal })
            if (!answer.ok) throw new Error(answer.statusText)
            await takePieces(answer, ({ buffer }) => {
              this.onDataArrival(buffer, length)
              length += buffer.byteLength
            })
            this.onComplete(0, length)
          } catch {
            if (!signal.aborted) onError()
          }
        }
        override abort() {}
      }
      const player = mpegts.createPlayer(
        { type: 'flv', isLive: true, url },
        {
          autoCleanupSourceBuffer: true,
          customLoader: isLive ? LiveLoader : undefined,
          // Each time the line hangs, a viewer falls further behind.
          liveSync: isLive,
          liveSyncMaxLatency: LAG + 2,
          liveSyncTargetLatency: LAG,
          liveSyncPlaybackRate: 1.1,
        },
      )
      player.on(mpegts.Events.ERROR, onError)
      player.attachMediaElement(video)
      player.load()
      const endWatch = isLive ? watchStandstill(video, onError) : undefined
      return () => {
        endWatch?.()
        player.destroy()
      }
    }
  },
}

/** The kind of stream at an address; none for a file. */
export function streamKind(address: string) {
  const ending = address.match(/^[^?#]*\.(m3u8|flv)(?:[?#]|$)/i)?.[1]
  return ending?.toLowerCase() as keyof typeof readers | undefined
}

/** Leaves out what an FLV live has shown while it was paused, if that is more than `most` seconds. HLS would stall. */
export function catchUp(video: HTMLVideoElement, { address, isLive }: Source, most = LAG) {
  const { seekable } = video
  if (!isLive || streamKind(address) !== 'flv' || !seekable.length) return
  const newest = seekable.end(seekable.length - 1)
  if (newest - video.currentTime > most) video.currentTime = newest - LAG
}

/** Gives the element its source until `signal` ends it. A file is there at once; a stream when its reader has come. */
export async function attachSource(
  video: HTMLVideoElement,
  source: Source,
  signal: AbortSignal,
  onError: () => void,
) {
  const { address } = source
  if (!address) return
  const kind = streamKind(address)
  const feed = kind && (await keepAsking(readers[kind]).catch(() => undefined))
  if (signal.aborted) return
  // Without a reader the browser tries by itself, as an iPhone does with HLS, or reports its error.
  signal.addEventListener('abort', feed ? feed(video, source, signal, onError) : feedFile(video, address))
}

function feedFile(video: HTMLVideoElement, address: string) {
  video.src = address
  return () => {
    video.removeAttribute('src')
    video.load()
  }
}
