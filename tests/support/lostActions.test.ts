/*
 * Checks that a page shows the true state after an action that the server carried out but whose
 * answer never came. Each road runs twice, once with only that answer lost and once with the whole
 * line cut until the test restores it. The development server keeps the real state, so the page
 * can only be right by what it learns afterwards.
 */
import { describe, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { emit } from '@/platform/pages'
import { createLossyLine, tap } from './lossyLine'
import { mountComponent } from './mount'
import { freshServices } from './services'

interface Road {
  company?: string
  page: () => Promise<{ default: Component }>
  url: string
  taps: string[]
  /**
   * The path whose first answer gets lost.
   */
  sends: string
  /** What the page offers no more. */
  loses: string
  /** What it shows in its place. */
  reads: string
}

const ROADS: Record<string, Road> = {
  'an after-sale is withdrawn': {
    page: () => import('@/pages_sub/order/order_after.vue'),
    url: '/pages_sub/order/order_after?id=100090',
    taps: ['撤销申请', '确定'],
    sends: '/api/after-sale/cancel',
    loses: '撤销申请',
    reads: '取消',
  },
  'an application is accepted': {
    company: 'velmora-dealer',
    page: () => import('@/pages_sub/agent/audit_detail.vue'),
    url: '/pages_sub/agent/audit_detail?id=202100',
    taps: ['通过', '确认'],
    sends: '/api/agent/apply_pass',
    loses: '拒绝',
    reads: '通过',
  },
  'a task is done': {
    company: 'velmora-admin',
    page: () => import('@/pages_third/task/detail.vue'),
    url: '/pages_third/task/detail?id=500101',
    taps: ['标记为完成', '确定'],
    sends: '/api/mot/task/update',
    loses: '标记为完成',
    reads: '标记为未完成',
  },
}

describe.each([
  ['an answer is lost', false],
  ['the network is lost with an answer', true],
])('when %s', (_, breaks) => {
  test.each(Object.entries(ROADS))('the page shows that %s', async (_, road) => {
    const { line, http } = createLossyLine(road.sends, breaks)
    const { services } = freshServices({
      token: 'dev-login',
      config: { header_platform: road.company ?? 'velmora-mall' },
      modules: { http },
    })
    const { store } = services
    store.followLink({})
    // Loaded before the page is mounted, while the line is still whole.
    await Promise.all([store.getProfile(), store.getShop(), store.getHomeConfig()])
    const { page, element } = mountComponent((await road.page()).default, services, { url: road.url })
    emit(page, 'onLoad', page.query)
    emit(page, 'onShow')

    for (const text of road.taps) await tap(text)
    // By now the server has done its work and the answer is gone.
    await vi.waitUntil(() => line.hasLost)
    // Lets the page deal with the failure while the line is still cut.
    await new Promise((resolve) => setTimeout(resolve))
    // Matters only if the line broke; from here on the page can reach the server again.
    line.isCut = false
    const buttons = () => [...element.querySelectorAll('button')].map(({ textContent }) => textContent)
    await vi.waitFor(
      () => {
        // The lost action is looked for among the buttons only, since its words may still stand
        // elsewhere on the page. "标记为未完成" doesn't contain "标记为完成", so the two can't be confused.
        expect(buttons().join()).not.toContain(road.loses)
        expect(element.textContent).toContain(road.reads)
      },
      { timeout: 10_000 },
    )
  })
})
