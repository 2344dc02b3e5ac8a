/*
 * Drives the mounted feed as a user would, by its page hooks and by tapping texts, and checks what
 * reaches the server, the album, WeChat and the dialogs. `openFeed` sets up one feed holding one
 * material and returns the recorded calls along with it. The first tests cover paging, the queries
 * that a feed can be opened with, the size of the picture strip and a refused collect. The rest
 * follow a material through downloading, the timeline and a friend, including the cases in which a
 * poster fails or WeChat can't take the pictures.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Material } from '@/common/api/content/materials'
import { parse_url } from '@/common/method/url'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import type { Answers } from '../../../../tests/support/server'
import { freshServices } from '../../../../tests/support/services'
import type { ContentPane } from '../pane'
import { stripFor } from './rows'
import TabDynamics from './tabDynamics.vue'

/**
 * Vitest lifts `vi.mock` above the imports, so the function that its factory returns has to be
 * hoisted as well. The painter answers with one fixed address, which the tests then look for in
 * the album.
 */
const paintPosters = vi.hoisted(() => vi.fn(async (_: object) => ['poster.png']))
vi.mock('@/areas/share/poster', () => ({ paintPosters }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The two kinds of tab ask differently: `a` has children and sends its type with a child's id,
 * first 11, while `b` has none and sends its type alone.
 */
const TABS = [
  {
    type: 'a',
    tab_id: 1,
    content: '产品',
    children: [11, 12].map((tab_id) => ({ tab_id, content: `子${tab_id}` })),
  },
  { type: 'b', tab_id: 2, content: '日常' },
]
/**
 * The two addresses differ, so a test can tell that the original is saved and not the thumbnail.
 */
const plain = (name: string) => ({ pic_thumb: `${name}_s`, pic_origin: name })
/**
 * It takes `good_id`, `shop_id` and `price` together to count as a picture of goods, which is then
 * shared as a poster.
 */
const GOODS = { ...plain('g'), good_id: 5, shop_id: 9, price: 1250 }

/**
 * The given answers are spread last and so replace the usual ones. A path without an answer fails,
 * which some tests rely on.
 */
async function openFeed(material: Partial<Material> = {}, query = {}, answers: Answers = {}) {
  const fresh = freshServices({
    token: 't',
    answers: {
      '/api/home/conf': { data: { shop: { shop_id: 9, cover: 'cover' } } },
      '/api/user/profile': {
        data: { info: { user_id: 7, phone: '1', invite_code: 'A&B', invitor_user_id: 1 } },
      },
      '/api/moment/tabtype': { data: TABS },
      '/api/moment/list': { data: [{ moment_id: 1, content: '文案', ...material }] },
      '/api/moment/share/create': {},
      '/api/goods/config/list': { data: [{ goodsId: 5, goodsName: '苹果' }] },
      ...answers,
    },
  })
  fresh.services.store.homeConfig = { app: { purpose: 'commission' }, mine: {} }
  const { element, exposed } = mountComponent<ContentPane>(TabDynamics, fresh.services, {
    props: { isPage: true },
  })
  const feed = exposed
  feed._onLoad(query)
  await pass()
  // Compares the end of the path, so `share/create` finds `/api/moment/share/create`.
  const sentTo = (path: string) =>
    fresh.sent.filter((one) => one.path.endsWith(path)).map(({ params }) => params)
  // Joins the arguments of all calls in their order: `[['a'], ['b']]` becomes `['a', 'b']`.
  const saved = () => fresh.album.savePicture.mock.calls.flat()
  return { ...fresh, element, feed, sentTo, saved }
}

it('pages by the last row, and asks another tab for all that was seen at once', async () => {
  const { feed, sentTo } = await openFeed(
    {},
    {},
    {
      '/api/moment/list': ({ params }) => ({
        data: Array.from({ length: 8 }, (_, at) => ({ moment_id: Number(params.page) * 100 + at })),
        page: { total: 99 },
      }),
    },
  )
  feed._onReachBottom?.()
  await pass()
  await tapText('日常')
  // The last row of page 1 has the id 1 * 100 + 7 = 107, which goes along with page 2. Two pages
  // of 8 were seen by then, so the other tab is asked for 16 rows as one page, without a
  // `last_id`.
  expect(sentTo('moment/list')).toEqual([
    { page: '1', num: '8', tab_type: 'a', tab_id: '11' },
    { page: '2', num: '8', tab_type: 'a', tab_id: '11', last_id: '107' },
    { page: '1', num: '16', tab_type: 'b' },
  ])
})

// The tag 2 is a tab of its own and gives its type alone. The tag 12 is a child, so the type of
// its parent goes with it.
it.each([
  [{ sid: '4' }, { series_id: '4' }],
  [{ tagId: '2' }, { tab_type: 'b' }],
  [{ tagId: '12' }, { tab_type: 'a', tab_id: '12' }],
])('opened with %j it has no tabs, and keeps to that when it is refreshed', async (query, sent) => {
  const { feed, sentTo, element } = await openFeed({}, query)
  feed._onPullDownRefresh?.()
  await pass()
  // Loading and refreshing have to send the same: the refresh starts at page 1 again and keeps the
  // query.
  expect(sentTo('moment/list')).toEqual(Array(2).fill({ page: '1', num: '8', ...sent }))
  expect(element.querySelector('[role=tab]')).toBeNull()
})

// Without a layout a picture is upright when it is over 690 + 200 = 890 high, so 1000 is and 890
// just isn't. The layouts 2 and 1 decide regardless of the size. The layout 0 counts as none, and
// there a height of 60 is raised to the least one, 100.
it.each([
  [undefined, 1000, ['750rpx', '414rpx', '255rpx']],
  [undefined, 890, ['890rpx', '690rpx', '0rpx']],
  [2, 1000, ['1000rpx', '690rpx', '0rpx']],
  [1, 300, ['750rpx', '414rpx', '255rpx']],
  [0, 60, ['100rpx', '690rpx', '0rpx']],
])('the layout %s of a picture 690 by %i', (show_css, pixels, expected) => {
  const { height, width, next } = stripFor({ moment_id: 1, show_css }, { width: 690, height: pixels })
  expect([height, width, next]).toEqual(expected)
})

it('takes back a collect that is refused', async () => {
  // `interaction/create` has no answer here, so the request fails after the mark has been shown.
  const { element, sentTo } = await openFeed()
  await tapText('收藏')
  expect(sentTo('interaction/create')).toEqual([{ content_id: 1, interaction_type: 'collect' }])
  expect(element.querySelector('[aria-label=收藏]')?.getAttribute('aria-pressed')).toBe('false')
})

describe('sharing', () => {
  it('downloads the pictures in their order, and gives the hint until it is known', async () => {
    const { saved, sentTo, device, feedback } = await openFeed({
      type: 'image',
      image: ['a', 'b', 'c'].map(plain),
    })
    await tapText('一键下载')
    expect(saved()).toEqual(['a', 'b', 'c'])
    expect(device.copy).toHaveBeenCalledWith('文案')
    await tapText('不再提示')
    await tapText('一键下载')
    expect(feedback.toast).toHaveBeenLastCalledWith('素材已复制', { icon: 'success' })
    // Both downloads are recorded, with the dialog and with the short toast.
    expect(sentTo('share/create')).toEqual([{ moment_id: 1 }, { moment_id: 1 }])
  })

  // The text 文案 comes from `openFeed` and is copied in the first two cases. The third empties it,
  // so its part drops out of the hint together with the comma.
  it.each<[Partial<Material>, string]>([
    [{ type: 'text' }, '分享文案已自动复制'],
    [{ type: 'image', image: [plain('a')] }, '分享文案已自动复制，图片已保存至手机相册'],
    [{ type: 'image', image: [plain('a')], content: '' }, '图片已保存至手机相册'],
  ])('claims no more than it has taken of %j', async (material, hint) => {
    await openFeed(material)
    await tapText('一键下载')
    expect([...document.querySelectorAll('p')].map(({ textContent }) => textContent)).toContain(hint)
  })

  // One picture is within what WeChat takes, so it is handed over directly. The other materials
  // have no pictures and are handed over by their type.
  it.each<[Partial<Material>, object]>([
    [
      { type: 'image', image: [plain('a')] },
      { type: 'image', imageUrl: 'a' },
    ],
    [
      { type: 'video', video: { url: 'v' } },
      { type: 'video', mediaUrl: 'v' },
    ],
    [
      { type: 'article', article: { url: 'u', image_url: 'i' } },
      { type: 'web', href: 'u', imageUrl: 'i' },
    ],
    [{ type: 'text' }, { type: 'text', summary: '文案' }],
  ])('hands %j to the timeline and saves nothing', async (material, content) => {
    const { sharing, saved } = await openFeed(material)
    await tapText('朋友圈')
    // `toEqual` passes over undefined fields, so the article's absent title needs no mention.
    expect(sharing.share.mock.calls).toEqual([[{ scene: 'timeline', ...content }]])
    expect(saved()).toEqual([])
  })

  it('saves a goods picture as its poster, beside the others, and offers WeChat', async () => {
    const { saved, device } = await openFeed(
      { type: 'image', image: [plain('a'), GOODS] },
      {},
      {
        '/api/goods/detail': { data: { goods_id: 5, goods_name: '苹果', spec: [{ price: 1250 }] } },
        '/api/poster/list': { data: { data: [] } },
      },
    )
    await tapText('朋友圈')
    // Two pictures are more than WeChat takes, so both go to the album, the poster in the place of
    // its goods picture.
    expect(saved()).toEqual(['a', 'poster.png'])
    // The `&` in the invite code has to be escaped in the link, or it would end the parameter
    // there.
    expect(paintPosters.mock.lastCall?.[0]).toMatchObject({
      title: '苹果',
      bgimg: [{ url: '/static/image/post_good.png' }],
      link: expect.stringMatching(/#\/pages\/index\?.*invite_code=A%26B&url=%2Fpages%2Fgoods%2Fdetail/),
    })
    await tapText('打开微信')
    expect(device.openUrl).toHaveBeenCalledWith('weixin://')
  })

  it("sells the goods of a picture in the friend's shop where the user is, whichever the picture names", async () => {
    const { services, sentTo, pages } = await openFeed(
      { type: 'image', image: [GOODS] },
      {},
      {
        '/api/goods/detail': { data: { goods_id: 5, shop_id: 9, spec: [{ price: 1250 }] } },
        '/api/poster/list': { data: { data: [] } },
      },
    )
    // The picture and the goods both name shop 9, so the 3 in the requests below can come from the
    // store alone.
    Object.assign(services.store, { homeConfig: { app: { purpose: 'agent' } }, shop: { shop_id: 3 } })
    await tapText('一键下载')
    expect(sentTo('/api/goods/detail')).toMatchObject([{ goods_id: '5', shop_id: '3' }])
    expect(sentTo('/api/poster/list')).toMatchObject([{ goods_id: '5', shop_id: '3' }])
    expect(paintPosters.mock.lastCall?.[0]).toMatchObject({ link: expect.stringContaining('shop_id%3D3') })
    await tapText('图片1')
    await tapText('查看详情')
    expect(pages.navigateTo).toHaveBeenCalledWith('/pages/goods/detail?goods_id=5')
  })

  it('saves a single picture where WeChat takes none, and tells of the copied text', async () => {
    const { album, device, pickers, sharing, sentTo } = await openFeed({ type: 'image', image: [plain('a')] })
    // Without WeChat even one picture is too many (1 > 0), so it goes by the album.
    device.hasApp.mockReturnValue(false)
    await tapText('朋友圈')
    expect([album.savePicture.mock.calls, sharing.share.mock.calls]).toEqual([[['a']], []])
    await tapText('取消')
    album.isByHand.mockReturnValue(true)
    await tapText('朋友圈')
    expect(pickers.previewImages).toHaveBeenCalledWith(['a'], 0, '文案已复制，长按图片保存')
    // One record for each tap. The second is made before the wait for saving by hand, as the
    // preview tells nothing of its end.
    expect(sentTo('share/create')).toHaveLength(2)
  })

  it('saves and records nothing when a poster fails', async () => {
    const { saved, sentTo, feedback } = await openFeed({ type: 'image', image: [plain('a'), GOODS] })
    await tapText('一键下载')
    // The plain picture was ready before the poster failed, but saving starts once all are
    // collected.
    expect([saved(), sentTo('share/create')]).toEqual([[], []])
    expect(feedback.toast).toHaveBeenCalledWith('接口不存在')
  })

  it('sends a friend the link of the material, or its picture, which is recorded twice', async () => {
    const { sharing, sentTo, feed } = await openFeed({ type: 'image', image: [plain('a')] }, { tagId: '2' })
    await tapText('微信好友')
    await tapText('链接')
    expect(parse_url(sharing.share.mock.lastCall?.[0].miniProgram?.path)).toMatchObject({
      name: 'dynamics',
      shop_id: '9',
      invite_code: 'A&B',
      url: '/pages_sub/dynamics/detail?id=1',
    })
    await tapText('微信好友')
    await tapText('素材图片')
    expect(sharing.share).toHaveBeenLastCalledWith({ scene: 'session', type: 'image', imageUrl: 'a' })
    // The link makes one record and the picture two: one when the friend is chosen, one when it is
    // posted.
    expect(sentTo('share/create')).toHaveLength(3)
    // From the menu the feed shares its own page, with the tag that it was opened with, and not
    // the material sent before.
    expect(parse_url(feed._onShareAppMessage?.({ from: 'menu' })?.path).url).toBe(
      '/pages/dynamics/index?tagId=2',
    )
  })
})
