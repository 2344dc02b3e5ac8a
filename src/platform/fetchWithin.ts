/** Why no answer came. */
export class HttpFailure extends Error {
  constructor(
    readonly reason: 'timeout' | 'abort' | 'network',
    message: string = reason,
  ) {
    super(message)
  }
}

/** Between two pieces of a download, and until the server has taken in an upload: a large file takes its time. */
export const FILE_TIMEOUT = 60_000

/** A reload cuts what is under way. The page that goes must not act on that, as on an answer that was lost. */
let shownAgain: Promise<unknown> | undefined
window.addEventListener('pagehide', () => {
  shownAgain = new Promise((resolve) => window.addEventListener('pageshow', resolve, { once: true }))
})

/** Runs a fetch, its body included, within the time given. The reader can ask for the same time again. */
export async function fetchWithin<T>(
  { url, timeout, signal, ...init }: RequestInit & { url: string; timeout: number },
  read: (answer: Response, restart: () => void) => Promise<T>,
): Promise<T> {
  const controller = new AbortController()
  let reason: HttpFailure['reason'] = 'network'
  const stop = (why: HttpFailure['reason']) => {
    reason = why
    controller.abort()
  }
  const abort = () => stop('abort')
  if (signal?.aborted) abort()
  signal?.addEventListener('abort', abort)
  let timer = setTimeout(stop, timeout, 'timeout')
  const restart = () => {
    clearTimeout(timer)
    timer = setTimeout(stop, timeout, 'timeout')
  }
  try {
    return await read(await fetch(url, { ...init, signal: controller.signal }), restart)
  } catch (error) {
    await shownAgain
    throw new HttpFailure(reason, reason === 'network' ? String(error) : reason)
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', abort)
  }
}

/** Hands each piece of an answer over as it comes. */
export async function takePieces(answer: Response, take: (piece: Uint8Array<ArrayBuffer>) => void) {
  const reader = answer.body?.getReader()
  for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) take(piece.value)
}

export async function readPieces(answer: Response, onPiece: () => void): Promise<Blob> {
  const pieces: BlobPart[] = []
  await takePieces(answer, (piece) => {
    pieces.push(piece)
    onPiece()
  })
  return new Blob(pieces, { type: answer.headers.get('content-type') ?? '' })
}
