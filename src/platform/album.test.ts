import { expect, it, onTestFinished, vi } from 'vitest'
import { album } from './album'

it('saves pictures in the order given and apart, however they arrive and although one is missing', async () => {
  vi.useFakeTimers()
  const begin = Date.now()
  const saved: [string, number][] = []
  const arrivals = new Map<string, (answer: Response) => void>()
  const spies = [
    vi
      .spyOn(globalThis, 'fetch')
      .mockImplementation((url) => new Promise((come) => arrivals.set(String(url), come))),
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      saved.push([this.download, Date.now() - begin])
    }),
    vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:picture'),
  ]
  onTestFinished(() => {
    for (const spy of spies) spy.mockRestore()
    vi.useRealTimers()
  })

  const outcomes = Promise.allSettled(['a.jpg', 'b.jpg', 'c.jpg'].map(album.savePicture))
  for (const name of ['c.jpg', 'b.jpg', 'a.jpg']) {
    arrivals.get(name)?.(new Response('', { status: name === 'b.jpg' ? 404 : 200 }))
    await vi.advanceTimersByTimeAsync(0)
  }
  await vi.advanceTimersByTimeAsync(300)
  expect((await outcomes).map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  expect(saved).toEqual([
    ['a.jpg', 0],
    ['c.jpg', 300],
  ])
})
