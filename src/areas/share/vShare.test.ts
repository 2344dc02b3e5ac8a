// The painter loads it on demand, which a test shouldn't have to wait for.
import 'qr'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { replacePlatform } from '@/platform'
import type { Surface } from '@/platform/surface'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import type { PosterData } from './poster'
import VShare from './vShare.vue'

/**
 * The address already has a query, so the card test can tell that the resizing parameters replace
 * it.
 */
const info = { title: '好物', imageUrl: 'https://img.example/a.png?v=2', path: '/pages/index?shop_id=1' }
const goods = { goods_id: 9, goods_name: '苹果' }
/**
 * Two backgrounds, so one run of painting exports two files.
 */
const data: PosterData = {
  title: '茶',
  bgimg: [
    { url: 'a', style: 'style1' },
    { url: 'b', style: 'style2' },
  ],
}

/**
 * Numbers the exported files within a test, so their names tell the runs apart: 1 and 2 come from
 * the first, 3 and 4 from the second.
 */
let painted = 0
/** Takes every call and every assignment. */
const context = new Proxy({} as CanvasRenderingContext2D, {
  // The painter reads the result of measureText alone; the other calls may return nothing.
  get: (_, name) => (name === 'measureText' ? () => ({ width: 1 }) : () => {}),
  // Has to return true, or an assignment such as fillStyle would throw in strict mode.
  set: () => true,
})
const surface: Surface = {
  context,
  // A failed picture is caught by the poster code, so the posters are still painted and exported,
  // without pictures.
  loadPicture: () => Promise.reject(new Error('No pictures here')),
  export: async () => `poster-${++painted}`,
}

beforeEach(() => {
  painted = 0
})

/**
 * Mounts the sheet with fresh services and the surface above. The second argument is the mini
 * program's id in the configuration, so a test can leave it empty.
 */
function openShare(props: Record<string, unknown> = {}, shareId = 'gh_1') {
  const phone = freshServices({
    token: 't',
    config: { platform: 'app' },
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'commission' }, mine: { share: { shareId } } } },
      '/api/user/profile': { data: { info: { user_id: 7, phone: '13800000000', vip_auth: 1 } } },
    },
  })
  replacePlatform({ createSurface: () => surface })
  const report = vi.spyOn(phone.services, '$report')
  const mounted = mountComponent<InstanceType<typeof VShare>>(VShare, phone.services, { props })
  const { element, exposed: sheet } = mounted
  return {
    ...phone,
    ...mounted,
    sheet,
    // The channels that were reported, in order, read from the second argument of the calls.
    channels: () => report.mock.calls.map(([, track]) => (track as { out_channel?: string }).out_channel),
    posters: () => [...element.querySelectorAll('.poster img')].map((image) => image.getAttribute('src')),
    // Goes by the inline display of the popup around the element. An element that isn't in the
    // page counts as not shown.
    isShown: (name: string) => {
      const popup = element.querySelector(name)?.closest<HTMLElement>('.v-popup')
      return !!popup && popup.style.display !== 'none'
    },
    // A parameter passed as undefined falls back to its default, so a test can change the path and
    // keep the rest.
    async open(poster = async () => data, path = info.path) {
      await sheet.show(poster, { ...info, path }).promise()
    },
  }
}

it('keeps the painted posters for the next time', async () => {
  const poster = vi.fn(async () => data)
  const { open, sheet, posters, isShown } = openShare()
  await open(poster, '/pages/index?share_time=1&shop_id=1')
  // Opening the sheet must not ask for the record yet; that waits until a poster is wanted.
  expect(poster).not.toHaveBeenCalled()
  sheet.sharePhoto()
  await vi.waitFor(() => expect(posters()).toEqual(['poster-1', 'poster-2']))
  sheet.hide()
  // Only share_time differs from the first path, and that must not count as another link.
  await open(poster, '/pages/index?share_time=2&shop_id=1')
  sheet.sharePhoto()
  // The file names are the same as before, so they alone couldn't tell that the dialog has opened
  // again.
  await vi.waitFor(() => expect(isShown('.poster')).toBe(true))
  expect(posters()).toEqual(['poster-1', 'poster-2'])
  expect(poster).toHaveBeenCalledOnce()
})

// Each run changes one thing between two openings. If that thing were left out of the comparison,
// the first two files would come back.
it.each(['goods', 'user', 'shop', 'link'])(
  'paints them anew for another record of the %s',
  async (changed) => {
    const props = reactive({ goods })
    const { open, sheet, posters, services } = openShare(props)
    await open()
    sheet.sharePhoto()
    await vi.waitFor(() => expect(posters()).toEqual(['poster-1', 'poster-2']))
    sheet.hide()
    // The copy has the same fields, so being another object is enough to count as a change.
    if (changed === 'goods') props.goods = { ...goods }
    // Changes the nickname inside the existing record, not the record itself, so comparing the
    // object's identity would miss it.
    if (changed === 'user') Object.assign(services.store.userInfo?.info ?? {}, { nickname: '新名字' })
    if (changed === 'shop') services.store.shop = { shop_id: 9 }
    await open(undefined, changed === 'link' ? '/pages/index?shop_id=2' : undefined)
    sheet.sharePhoto()
    await vi.waitFor(() => expect(posters()).toEqual(['poster-3', 'poster-4']))
  },
)

it('paints them anew where the page says so, and tells it when its video is in the way', async () => {
  const hidden = vi.fn()
  // The listener takes the place of a page's v-model:hideVideo.
  const { open, sheet, posters } = openShare({ noCache: true, hideVideo: true, 'onUpdate:hideVideo': hidden })
  await open()
  sheet.sharePhoto()
  await vi.waitFor(() => expect(posters()).toEqual(['poster-1', 'poster-2']))
  expect(hidden).toHaveBeenLastCalledWith(false)
  // The sheet wasn't closed or changed in between, so the new files are due to noCache alone.
  sheet.sharePhoto()
  await vi.waitFor(() => expect(posters()).toEqual(['poster-3', 'poster-4']))
})

it('tells why there is no poster', async () => {
  const { open, sheet, feedback, isShown, services } = openShare()
  // Rejects with a msg, the same form in which paintPosters passes on a failed export.
  await open(() => Promise.reject({ msg: '海报不存在' }))
  sheet.sharePhoto()
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('海报不存在'))
  // The sheet is expected to close too, so the user isn't left with a dialog that has nothing to
  // show.
  await vi.waitFor(() => expect(isShown('.share')).toBe(false))
  expect([isShown('.poster-dialog'), services.loading.visible]).toEqual([false, false])
})

it("tells the phone's reason when a poster can't be exported", async () => {
  const { open, sheet, feedback, isShown } = openShare()
  // Fails a single export and then goes back to the real one, which matters because the surface is
  // shared by the tests in this file.
  vi.spyOn(surface, 'export').mockRejectedValueOnce(new Error('存储空间不足'))
  await open()
  sheet.sharePhoto()
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('存储空间不足'))
  expect(isShown('.poster-dialog')).toBe(false)
})

it('opens nothing once the user has left', async () => {
  const { open, sheet, services, isShown } = openShare()
  await open()
  sheet.sharePhoto()
  // Comes without waiting, while the posters are still being made.
  sheet.hide()
  expect(services.loading.visible).toBe(false)
  // Leaving doesn't stop the painting. Waiting for both exports makes sure that the late result
  // had its chance to open the dialog.
  await vi.waitFor(() => expect(painted).toBe(2))
  expect(isShown('.poster-dialog')).toBe(false)
})

it('sends a mini-program card with a small picture, and records it', async () => {
  const { open, sheet, sharing, channels } = openShare({ goods })
  await open()
  sheet.share()
  // The old query v=2 is gone: a second question mark would spoil the parameters.
  const imageUrl = 'https://img.example/a.png?x-oss-process=image/resize,w_400,h_400/quality,q_50'
  const miniProgram = expect.objectContaining({ id: 'gh_1', path: info.path, imageUrl })
  expect(sharing.share).toHaveBeenCalledWith(expect.objectContaining({ scene: 'session', miniProgram }))
  expect(channels()).toEqual(['wx'])
})

// The last column shows the order of the checks: a missing id stops the share before it is
// recorded, a missing picture only afterwards.
it.each([
  ['a mini program', '', info.imageUrl, 'shareId需要配置', []],
  ['a picture', 'gh_1', '', '封面需要配置', ['wx']],
])('sends no card without %s', async (_, shareId, imageUrl, told, recorded) => {
  const { sheet, sharing, channels, feedback } = openShare({ goods }, shareId)
  await sheet.show(async () => data, { ...info, imageUrl }).promise()
  sheet.share()
  expect(feedback.toast).toHaveBeenCalledWith(told)
  expect(sharing.share).not.toHaveBeenCalled()
  expect(channels()).toEqual(recorded)
})

// Both the id and the picture are empty here, and the share must still go out with the page's
// path.
it('where WeChat takes no card, the link needs neither', async () => {
  const { sheet, sharing, device } = openShare({}, '')
  device.hasApp.mockReturnValue(false)
  await sheet.show(async () => data, { ...info, imageUrl: '' }).promise()
  sheet.share()
  expect(sharing.share.mock.lastCall?.[0].miniProgram?.path).toBe(info.path)
})

// The entry without pic_origin must be dropped. An undefined text means that nothing is copied, as
// a goods has only an empty one.
it.each([
  [
    'the pictures and the text of a note',
    { title: '茶', recommend: { type: 'image', content: '很香', imgs: ['1', '2'] } },
    ['1', '2'],
    '茶\n很香',
  ],
  ['the pictures of a goods', { proDetail: { head: [{ pic_origin: '3' }, {}] } }, ['3'], undefined],
])('saves %s', async (_, shared, pictures, text) => {
  const { open, sheet, album, device, feedback } = openShare()
  await open(async () => shared)
  sheet.savePhoto(2)
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('已保存至相册', expect.anything()))
  // Flattening the argument lists checks the order of the pictures and also that nothing but the
  // address is passed.
  expect(album.savePicture.mock.calls.flat()).toEqual(pictures)
  expect(device.copy.mock.calls[0]?.[0]).toBe(text)
})
