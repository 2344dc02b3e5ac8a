/*
 * Follows kept files from `keepFile` to the moment they are dropped or sent. Object URLs and
 * `fetch` are faked for each test, so a path is good only as long as its file is held. Time moves
 * by a fake clock alone.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { freshServices } from '../../tests/support/services'
import { keepFile, readFile, readSentFile } from './files'
import { emit, type PageEntry } from './pages/stack'

const MINUTE = 60_000

beforeEach(() => {
  vi.useFakeTimers()
  let made = 0
  const spies = [
    vi.spyOn(URL, 'createObjectURL').mockImplementation(() => `blob:${made++}`),
    vi.spyOn(URL, 'revokeObjectURL').mockReturnValue(),
    vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('gone')),
  ]
  onTestFinished(() => {
    for (const spy of spies) spy.mockRestore()
    vi.useRealTimers()
  })
})

it('lets go of a file once its page has closed, and what was under way with it is over', async () => {
  // Must be the very object in `entries`: for any other page the minute would start at once.
  const page = { listeners: new Set() } as unknown as PageEntry
  freshServices().pages.entries.push(page)
  const path = keepFile(new Blob(['tea']), 'tea.txt', { page })
  await vi.advanceTimersByTimeAsync(10 * MINUTE)
  emit(page, 'onUnload')
  expect((await readFile(path)).name).toBe('tea.txt')
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(URL.revokeObjectURL).toHaveBeenCalledExactlyOnceWith(path)
  await expect(readFile(path)).rejects.toThrow()
})

it('compresses a picked photo when it is sent, and only once', async () => {
  freshServices()
  const lighten = vi.fn(async () => new File(['t'], 'tea.jpg'))
  const path = keepFile(new File(['tea'], 'tea.heic'), 'tea.heic', { lighten })
  // Reading gives the original, the three bytes of "tea", and compresses nothing.
  expect([(await readFile(path)).size, lighten.mock.calls.length]).toEqual([3, 0])
  const sent = [await readSentFile(path), await readSentFile(path)]
  expect(sent.map(({ name }) => name)).toEqual(['tea.jpg', 'tea.jpg'])
  expect(lighten).toHaveBeenCalledOnce()
})
