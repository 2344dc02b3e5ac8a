/*
 * Checks which images a start shows, how long they stay and where the page goes afterwards.
 * openGuide mounts the page on fresh services whose configuration carries the given images, and
 * the tests then move a fake clock and look at the pictures and at the calls of reLaunch. The turn
 * of the splash images is kept in storage under guide_load, so it outlasts a single mount.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import { nextShow } from './images'
import Guide from './index.vue'

beforeEach(() => {
  vi.useFakeTimers()
})

const CONFIG = '/api/app/config/template'
/**
 * The entry without a url and the null are passed over, which leaves s1 and s2 to take turns.
 */
const splash = { load: [{ url: 's1' }, {}, null as never, { url: 's2', link: '/pages/goods/index?a=1&b=2' }] }

function openGuide(appSwipe: object | undefined, options: FreshOptions = {}) {
  const answers = { [CONFIG]: { data: { mine: { appSwipe } } } }
  const phone = freshServices({ token: 't', answers, ...options })
  const guide = mountComponent(Guide, phone.services, { url: '/pages/guide/index' })
  const pictures = () => [...guide.element.querySelectorAll('img')]
  return { ...phone, ...guide, pictures }
}

test('guide images come once, then the splash images in turn', () => {
  const { storage } = freshServices()
  const swipe = [{ url: 'g1' }, { url: 'g2' }]
  const shown = () => nextShow({ ...splash, swipe }, storage)?.images.map(({ url }) => url)
  // The first call sets guide_swipe. Then guide_load goes from nothing to 1 and 2, and as 2 is
  // past the last of two images, the fourth call begins again with s1.
  expect([shown(), shown(), shown(), shown()]).toEqual([['g1', 'g2'], ['s1'], ['s2'], ['s1']])
  expect(nextShow({ swipe }, storage)).toBeUndefined()
})

test('a splash image stays for three seconds', async () => {
  const { pages, pictures } = openGuide(splash)
  await vi.advanceTimersByTimeAsync(100)
  expect(pictures()).toHaveLength(1)
  // By now 2900 ms have passed since the mount, and the next step goes beyond 3000.
  await vi.advanceTimersByTimeAsync(2800)
  expect(pages.reLaunch).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(200)
  expect(pages.reLaunch.mock.calls).toEqual([['/pages/index']])
})

test('a late configuration shows and counts nothing', async () => {
  const late = async () => {
    await new Promise((resolve) => setTimeout(resolve, 1500))
    return { data: { mine: { appSwipe: splash } } }
  }
  const { pages, pictures, kept } = openGuide(undefined, { answers: { [CONFIG]: late } })
  await vi.advanceTimersByTimeAsync(1000)
  // The page gives up waiting within a second, half a second before the answer comes. The turn
  // must not be used up by an image that nobody saw.
  expect(pages.reLaunch.mock.calls).toEqual([['/pages/index']])
  await vi.advanceTimersByTimeAsync(5000)
  expect(pictures()).toHaveLength(0)
  expect(kept.has('guide_load')).toBe(false)
})

test('a linked image leads there, and lets waiting notifications through', async () => {
  const { pages, pictures, services, unmount } = openGuide(splash, { stored: { guide_load: 1 } })
  await vi.advanceTimersByTimeAsync(100)
  pictures()[0]?.click()
  unmount()
  await vi.advanceTimersByTimeAsync(5000)
  // The link is encoded as a whole, or its &b=2 would be read as a parameter of the home page. The
  // single call also shows that no timer leads away a second time after the tap.
  expect(pages.reLaunch.mock.calls).toEqual([
    [`/pages/index?url=${encodeURIComponent('/pages/goods/index?a=1&b=2')}`],
  ])
  expect(services.isGuideReady.state()).toBe('resolved')
})

test("an image's web link stays trusted on its way through the home page", async () => {
  const { pages, pictures, services } = openGuide({
    load: [{ url: 's', link: 'https://a.cn/?i={_invite_code_}' }],
  })
  await vi.advanceTimersByTimeAsync(100)
  pictures()[0]?.click()
  expect(pages.reLaunch.mock.calls).toEqual([
    [`/pages/index?url=${encodeURIComponent('https://a.cn/?i={_invite_code_}')}`],
  ])
  expect(services.isTrusted('https://a.cn/?i={_invite_code_}')).toBe(true)
})

test('lists that the server leaves empty hold nobody up', async () => {
  const { pages } = openGuide({ swipe: null, load: null })
  await vi.advanceTimersByTimeAsync(100)
  expect(pages.reLaunch.mock.calls).toEqual([['/pages/index']])
})

test('a new user on Android is asked for consent first, however slow the network is', async () => {
  let answer = (_: object) => {}
  const config = () => new Promise<object>((resolve) => (answer = resolve))
  const { element, pages, pictures, runtime, kept, services } = openGuide(splash, {
    token: undefined,
    answers: { [CONFIG]: config },
  })
  // This is longer than the second after which a late configuration is given up, yet without
  // consent the page must not move on.
  await vi.advanceTimersByTimeAsync(2000)
  expect([pages.reLaunch.mock.calls, services.hasConsent.state()]).toEqual([[], 'notyet'])
  answer({ data: { mine: { appSwipe: splash } } })
  await vi.advanceTimersByTimeAsync(100)
  expect(pictures()).toHaveLength(0)
  // The fake clock doesn't drive dynamic imports, so they are awaited separately before the button
  // is looked for.
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(100)
  element.querySelector<HTMLElement>('.confirm')?.click()
  await vi.advanceTimersByTimeAsync(100)
  expect(pictures()).toHaveLength(1)
  expect(kept.get('show_apptip')).toBe(1)
  expect(runtime.quit).not.toHaveBeenCalled()
})
