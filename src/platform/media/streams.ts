import { keepAsking } from '../code'

/** Feeds a video element from a stream; answers with the way to end that. */
type Feed = (video: HTMLVideoElement, address: string, onError: () => void) => () => void

/** Each loads its library, and gives no feed where the browser lacks what the library needs. */
const readers = {
  async m3u8(): Promise<Feed | undefined> {
    const { default: Hls } = await import('hls.js')
    if (!Hls.isSupported()) return undefined
    return (video, address, onError) => {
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
    return (video, url, onError) => {
      const player = mpegts.createPlayer(
        { type: 'flv', isLive: true, url },
        { autoCleanupSourceBuffer: true },
      )
      player.on(mpegts.Events.ERROR, onError)
      // A live whose line was cut would begin again. A recording is still being watched, and may not tell its length.
      player.on(mpegts.Events.LOADING_COMPLETE, () => {
        if (!video.loop || player.mediaInfo.duration) return
        video.pause()
        onError()
      })
      player.attachMediaElement(video)
      player.load()
      return () => player.destroy()
    }
  },
}

/** The kind of stream at an address; none for a file. */
function streamKind(address: string) {
  const ending = address.match(/^[^?#]*\.(m3u8|flv)(?:[?#]|$)/i)?.[1]
  return ending?.toLowerCase() as keyof typeof readers | undefined
}

/** Seconds that an FLV live lags behind what has come of it. */
const LAG = 3

/** Leaves out what an FLV live has shown while it was paused, if that is more than `most` seconds. HLS would stall. */
export function catchUp(video: HTMLVideoElement, address: string, most = LAG) {
  const { loop, duration, seekable } = video
  const isLive = loop && streamKind(address) === 'flv' && duration === Number.POSITIVE_INFINITY
  if (!isLive || !seekable.length) return
  const newest = seekable.end(seekable.length - 1)
  if (newest - video.currentTime > most) video.currentTime = newest - LAG
}

/** Gives the element its source until `signal` ends it. A file is there at once; a stream when its reader has come. */
export async function attachSource(
  video: HTMLVideoElement,
  address: string,
  signal: AbortSignal,
  onError: () => void,
) {
  if (!address) return
  const kind = streamKind(address)
  const feed = kind && (await keepAsking(readers[kind]).catch(() => undefined))
  if (signal.aborted) return
  // Without a reader the browser tries by itself, as an iPhone does with HLS, or reports its error.
  signal.addEventListener('abort', feed ? feed(video, address, onError) : feedFile(video, address))
}

function feedFile(video: HTMLVideoElement, address: string) {
  video.src = address
  return () => {
    video.removeAttribute('src')
    video.load()
  }
}
