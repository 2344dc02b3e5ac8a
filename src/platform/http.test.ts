/*
 * Runs requests, downloads and uploads against a faked network, to settle what counts as an answer
 * and which reason a failure carries. Each test replaces `fetch` or `XMLHttpRequest` for itself,
 * and the real ones and the real clock come back after it. Where a call is to fail while the fake
 * clock moves, its `catch` is attached beforehand, or the rejection would go unhandled.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { freshServices } from '../../tests/support/services'
import { keepFile, readFile } from './files'
import { HttpFailure, http, sendAhead } from './http'
import { maps } from './maps'

const asked = { url: 'http://server/x', method: 'GET', headers: {}, timeout: 1000 }

/** A server that never answers, but notices when it is hung up on. */
const silence = (_: unknown, init?: RequestInit) =>
  new Promise((_resolve, reject) => {
    const hangUp = () => reject(new DOMException('', 'AbortError'))
    // A signal that is already aborted sends no more events, so listening alone would wait for
    // ever.
    if (init?.signal?.aborted) hangUp()
    init?.signal?.addEventListener('abort', hangUp)
  })

// A download belongs to the page on top.
beforeEach(() => void freshServices())
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('an answer is an answer whatever its status', async () => {
  vi.stubGlobal('fetch', async () => new Response('gone', { status: 502 }))
  expect(await http.request(asked)).toMatchObject({ status: 502, body: 'gone' })
})

test('no call is answered out of a cache, and a file may be', async () => {
  const fetch = vi.fn(async (_url: string, _init: RequestInit) => new Response(''))
  vi.stubGlobal('fetch', fetch)
  await http.request(asked)
  await http.download(asked.url)
  expect(fetch.mock.calls.map(([, { cache }]) => cache)).toEqual(['no-store', undefined])
})

test('what has been sent ahead answers the same request, once and while it is fresh', async () => {
  vi.useFakeTimers()
  const fetch = vi.fn(async () => new Response(String(fetch.mock.calls.length)))
  vi.stubGlobal('fetch', fetch)
  const ask = async (token: string) => (await http.request({ ...asked, headers: { token } })).body
  const ahead = { ...asked, headers: { token: 'mine' } }
  sendAhead(ahead)
  // Answers are numbered by fetch. The one sent ahead is 1; another token makes it a different
  // request, which fetches 2. The first "mine" then takes 1 and uses it up, so the second has to
  // fetch 3.
  expect(await ask('another')).toBe('2')
  expect([await ask('mine'), await ask('mine')]).toEqual(['1', '3'])

  sendAhead(ahead)
  // Number 4 goes out ahead and is forgotten after these five seconds, so the next request fetches
  // 5.
  await vi.advanceTimersByTimeAsync(5000)
  expect(await ask('mine')).toBe('5')

  // The failure is fetch 6. It is forgotten as soon as it fails, so the next request gets 7 and
  // not the old error.
  fetch.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  sendAhead(ahead)
  await vi.advanceTimersByTimeAsync(0)
  expect(await ask('mine')).toBe('7')
})

test('a request that a reload cuts fails only if the page is shown again', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  const failed = vi.fn()
  window.dispatchEvent(new Event('pagehide'))
  const cut = http.request(asked).catch(failed)
  // Long enough for the rejected fetch to come through: what still holds the failure back is the
  // wait for `pageshow`.
  await new Promise((resolve) => setTimeout(resolve))
  expect(failed).not.toHaveBeenCalled()
  window.dispatchEvent(new Event('pageshow'))
  await cut
  expect(failed).toHaveBeenCalledOnce()
})

test('each way to get no answer has its reason', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', silence)
  const late = http.request(asked).catch((error) => error)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await late).toMatchObject({ reason: 'timeout' })

  const controller = new AbortController()
  const left = http.request({ ...asked, signal: controller.signal }).catch((error) => error)
  controller.abort()
  expect(await left).toMatchObject({ reason: 'abort' })
  // The same signal again, now aborted before the request begins.
  await expect(http.request({ ...asked, signal: controller.signal })).rejects.toMatchObject({
    reason: 'abort',
  })

  vi.stubGlobal('fetch', async () => {
    throw new TypeError('Failed to fetch')
  })
  const offline = await http.request(asked).catch((error) => error)
  expect(offline).toBeInstanceOf(HttpFailure)
  expect(offline).toMatchObject({ reason: 'network' })
})

test('the map service is waited for no longer than ten seconds', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', silence)
  const failed = vi.fn()
  maps.service('key').geocode({ city: '杭州市', address: '文三路' }).catch(failed)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(failed).toHaveBeenCalledOnce()
})

test.each([
  ['a download', http.download],
  ['a picture that is saved', readFile],
])('%s may take its time as long as it goes on', async (_, fetchFile) => {
  vi.useFakeTimers()
  // Three pieces, 50 seconds apart, take 150 seconds in all. That is more than the 60 allowed, but
  // each piece starts the time anew, so no single pause is too long.
  const send = async (stream: ReadableStreamDefaultController) => {
    for (let piece = 0; piece < 3; piece++) {
      await new Promise((resolve) => setTimeout(resolve, 50_000))
      stream.enqueue(new Uint8Array(1))
    }
    stream.close()
  }
  const body = () => new ReadableStream({ start: (stream) => void send(stream) })
  vi.stubGlobal('fetch', async () => new Response(body()))
  const file = fetchFile('http://server/a.mp4')
  await vi.advanceTimersByTimeAsync(150_000)
  expect(await file).toBeTruthy()

  // Without a first piece nothing restarts the time, and it ends after 60 seconds.
  vi.stubGlobal('fetch', silence)
  const late = fetchFile('http://server/a.mp4').catch((error) => error)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await late).toMatchObject({ reason: 'timeout' })
})

test('a body that stops half-way counts as no answer', async () => {
  vi.useFakeTimers()
  // The status is there at once, but the text hangs on the same signal, so the time limit has to
  // cover the body too. No headers are needed, as the reader never gets past the text.
  vi.stubGlobal('fetch', async (_: unknown, init: RequestInit) => ({
    status: 200,
    text: () => silence(_, init),
  }))
  const late = http.request(asked).catch((error) => error)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await late).toMatchObject({ reason: 'timeout' })
})

test('an upload may take its time as long as it goes on, and the server over what has arrived', async () => {
  vi.useFakeTimers()
  // Has just what `upload` calls here; its handlers are set on it as plain properties.
  // `setRequestHeader` can be left out only because the upload has no headers.
  const line = {
    upload: {} as Record<'onprogress' | 'onload', (event?: object) => void>,
    open: vi.fn(),
    send: vi.fn(),
    abort: vi.fn(),
  }
  // An arrow function could not be called with `new`. The object returned takes the place of the
  // new instance, so both uploads below share `line`.
  vi.stubGlobal('XMLHttpRequest', function XMLHttpRequest() {
    return line
  })
  const settled = vi.fn()
  const send = () =>
    http
      .upload({
        url: 'http://server/x',
        headers: {},
        filePath: keepFile(new Blob(['film']), 'a.mp4'),
        name: 'file',
        timeout: 30_000,
      })
      .catch(settled)

  send()
  // Each pause stays a second below the 30 allowed, though the three add up to 87 seconds.
  for (let part = 1; part <= 3; part++) {
    await vi.advanceTimersByTimeAsync(29_000)
    line.upload.onprogress({ loaded: part, total: 3 })
  }
  // All is sent, so the wait for the server begins: 60 seconds in place of 30. After 59 nothing
  // has failed, and the next second ends it.
  line.upload.onload()
  await vi.advanceTimersByTimeAsync(59_000)
  expect(settled).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(settled).toHaveBeenCalledWith(expect.objectContaining({ reason: 'timeout' }))

  // This one makes no progress at all, so the first 30 seconds already end it. Both uploads have
  // then been aborted, once each.
  send()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(settled).toHaveBeenCalledTimes(2)
  expect(line.abort).toHaveBeenCalledTimes(2)
})
