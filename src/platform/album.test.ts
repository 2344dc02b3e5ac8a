/*
 * Holds each download back until the test answers it, and counts a click on a link as a save,
 * noted with its file name and the time since the start. The second test only changes the browser
 * and asks what must be saved by hand.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { ANDROID, browseWith, IPHONE, WECHAT } from '../../tests/support/phone'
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
  // The answers come in reverse, so the order of saving can only come from the album's own queue.
  for (const name of ['c.jpg', 'b.jpg', 'a.jpg']) {
    arrivals.get(name)?.(new Response('', { status: name === 'b.jpg' ? 404 : 200 }))
    await vi.advanceTimersByTimeAsync(0)
  }
  await vi.advanceTimersByTimeAsync(300)
  expect((await outcomes).map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  // a.jpg is saved on arrival and starts the pause of 300 ms. The missing b.jpg adds no pause of
  // its own, so c.jpg follows at 300 and not at 600.
  expect(saved).toEqual([
    ['a.jpg', 0],
    ['c.jpg', 300],
  ])
})

// MQQBrowser alone must not match; it is the separate QQ/ that tells the app's inner browser.
it.each([
  ['Chrome', ANDROID, false, false],
  ["QQ's own browser", `${ANDROID} MQQBrowser/15.0`, false, false],
  ['WeChat', WECHAT, true, true],
  ['QQ', `${ANDROID} MQQBrowser/6.2 QQ/9.0.60`, true, true],
  ['Weibo', `${ANDROID} Weibo (Pixel 8)`, true, true],
  ['Quark', `${ANDROID} Quark/7.4.5`, true, true],
  ["another app's view", 'Mozilla/5.0 (Linux; Android 14; Pixel 8; wv) Chrome/126 Mobile', true, true],
  ['an iPhone', IPHONE, true, false],
])('in %s, pictures and videos are saved by hand: %#', (_, browser, pictures, videos) => {
  browseWith(browser)
  expect([album.isByHand('picture'), album.isByHand('video')]).toEqual([pictures, videos])
})
