/*
 * Mounts the article and material pages on canned answers and checks what a reader sees and which
 * requests leave. Most cases go through open, which prepares the services, stubs navigation,
 * mounts the page and lets the first answers arrive. Fake timers drive the waiting, so unlock
 * times and slow downloads pass without real delay.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { platform } from '@/platform'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import type { Answers } from '../../../tests/support/server'
import { freshServices } from '../../../tests/support/services'
import ArticleDetail from './article_detail.vue'
import MaterialDetail from './detail.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * A visitor has to be opened with '' as the token, since undefined would bring back the default
 * 't'. The answers of a test are spread last and so replace the common ones of the same path.
 */
async function open(page: Component, answers: Answers, token: string | undefined = 't') {
  const fresh = freshServices({
    token,
    answers: {
      '/api/home/conf': { data: { shop: { shop_id: 9 } } },
      '/api/user/profile': { data: { info: { user_id: 7, phone: '1', invitor_user_id: 1 } } },
      '/api/moment/share/create': {},
      ...answers,
    },
  })
  fresh.services.store.homeConfig = { app: { purpose: 'commission' }, mine: {} }
  // Stubbed before mounting, so that navigation is recorded but never carried out.
  const goPage = vi.spyOn(fresh.services, 'goPage').mockResolvedValue()
  const mounted = mountComponent(page, fresh.services, { url: '/pages_sub/dynamics/detail?id=1' })
  await pass()
  return { ...fresh, ...mounted, goPage }
}

// Without goods nothing opens, and a single one opens at once. Two need a second tap, on 去购买.
it.each([
  [0, []],
  [1, ['/pages/goods/detail?goods_id=1']],
  [2, ['/pages/goods/detail?goods_id=2']],
])('a course that %i goods unlock leads to %j', async (length, opened) => {
  const { goPage } = await open(ArticleDetail, {
    '/api/moment/college/detail': { data: { formatType: 'audio', unLockTime: -1 } },
    '/api/moment2/content/goods_list_by_content': {
      data: Array.from({ length }, (_, at) => ({ goodsId: at + 1 })),
    },
  })
  await tapText('立即购买')
  if (length > 1) await tapText('去购买')
  // Flattening the argument lists leaves the addresses in order, so an extra navigation would fail
  // the case as well.
  expect(goPage.mock.calls.flat()).toEqual(opened)
})

it('asks a visitor for the login, where a reader learns that their level is too low', async () => {
  const answers = { '/api/moment/college/detail': { data: { error: { code: 'Con010002' } } } }
  const { element, services, page } = await open(ArticleDetail, answers, '')
  expect(element.textContent).toContain('请先登录')
  // The same mounted page is hidden, given a token and shown again; it has to load anew without
  // being rebuilt.
  page.state.shown = false
  services.token.set('t')
  emit(page, 'onShow')
  await pass()
  expect(element.textContent).toContain('等级不足')
})

it('opens a lesson to whoever has waited for its time', async () => {
  const unLockTime = Date.now() + 60_000
  const { element } = await open(ArticleDetail, {
    '/api/moment/college/detail': () => ({
      data: { formatType: 'audio', unLockTime, body: Date.now() > unLockTime ? '正文' : '' },
    }),
  })
  expect(element.textContent).toContain('此课程未解锁')
  // Four seconds beyond the unlock time leave the page room to ask again.
  await pass(64_000)
  expect(element.textContent).toContain('正文')
})

it.each([
  [200, 1],
  [404, 0],
])(
  'a video whose download ends with %i is recorded %i times, and its player returns',
  async (status, times) => {
    const { element, sent } = await open(MaterialDetail, {
      '/api/moment/detail': { data: { moment_id: 1, type: 'video', video: { url: 'v.mp4' } } },
    })
    platform.storage.set('knowdownload', 1)
    // The promise resolves after 500 ms even for 404, so the page has to judge the status and
    // can't rely on a rejection.
    vi.spyOn(platform.http, 'download').mockImplementationOnce(
      () => new Promise((come) => setTimeout(come, 500, { status, path: 'v' })),
    )
    const showsCover = () => !!element.querySelector('[aria-label=播放]')
    await tapText('一键下载')
    // Still before the 500 ms are over: the cover stands where the player was.
    expect(showsCover()).toBe(true)
    await pass(600)
    expect(showsCover()).toBe(false)
    expect(sent.filter(({ path }) => path.endsWith('share/create'))).toHaveLength(times)
  },
)

it("a visitor sees the goods of a material at their shop's prices", async () => {
  const { services, sentTo } = freshServices({
    answers: {
      '/api/moment/detail': {
        data: { moment_id: 1, type: 'image', image: [{ good_id: 5, shop_id: 9, price: 1 }] },
      },
      '/api/goods/config/list': { data: [] },
    },
  })
  services.store.setVal({ key: 'shop', val: { shop_id: 9 } })
  mountComponent(MaterialDetail, services, { url: '/pages_sub/dynamics/detail?id=1' })
  await pass()
  // The goods id comes from the picture, not from the material, and the numbers are sent as
  // strings. Matching against an array also fixes the number of requests at one.
  expect(sentTo('/api/goods/config/list')).toMatchObject([{ goodsIds: '5', shop_id: '9' }])
})
