/*
 * Checks how the ways of delivery ticked on the page are joined with what a colleague saves in the
 * meantime. The tests change the object given to prepare, which plays the colleague, and then
 * confirm. What counts is the request that follows, or that none does.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import AddFreight from './add_freight.vue'

const UPDATE = '/api/shop/goods/updateLogistics'

/**
 * The ways are spread anew into each answer, so a later change to the object shows in the next
 * reading.
 */
function prepare(ways: object) {
  const { services, sentTo, feedback } = freshServices({
    token: 'test',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/goods/getDetailToUpdate': () => ({ data: { goodsId: 5, ...ways } }),
      '/api/express/template/list': { data: [] },
      '/api/store/template/list': { data: [] },
      [UPDATE]: {},
    },
  })
  // Each call mounts the page again on the same services, so what was kept from the page before is
  // at hand, as after a reload.
  async function open() {
    const { element } = mountComponent(AddFreight, services, { url: '/pages_sub/goods/add_freight?id=5' })
    const selfTake = await vi.waitUntil(() => element.querySelector<HTMLElement>('.whole'))
    return { element, selfTake }
  }
  return { open, sentTo, feedback }
}

test.each(['at once', 'after a reload'])(
  'whoever ticks another way of delivery keeps the template that a colleague has chosen: %s',
  async (when) => {
    const ways = { logisticsExpress: 1, expressTplId: 7, logisticsSelfTake: 0 }
    const { open, sentTo } = prepare(ways)
    let page = await open()
    page.selfTake.click()
    await nextTick()
    ways.expressTplId = 8
    if (when === 'after a reload') page = await open()
    expect(page.selfTake.getAttribute('aria-checked')).toBe('true')
    tapIn(page.element, '确认')
    await vi.waitUntil(() => sentTo(UPDATE).length)
    // The template is the colleague's 8 and not the 7 first read, while the tick for self-delivery
    // is this user's.
    expect(sentTo(UPDATE)).toMatchObject([{ logisticsExpress: 1, expressTplId: 8, logisticsSelfTake: 1 }])
  },
)

// Each change alone leaves one way. Joined they leave neither, which this user hasn't seen yet, so
// the first confirmation just shows the new state with a message. The second is given in knowledge
// of it and is sent.
test('two who each take another way of delivery away leave no goods without any unasked', async () => {
  const ways = { logisticsExpress: 1, expressTplId: 7, logisticsSelfTake: 1 }
  const { open, sentTo, feedback } = prepare(ways)
  const { element, selfTake } = await open()
  selfTake.click()
  await nextTick()
  ways.logisticsExpress = 0
  tapIn(element, '确认')
  await vi.waitUntil(() => feedback.toast.mock.calls.length)
  expect(feedback.toast).toHaveBeenLastCalledWith('内容已更新，请核对后再操作')
  expect(sentTo(UPDATE)).toEqual([])
  tapIn(element, '确认')
  await vi.waitUntil(() => sentTo(UPDATE).length)
})
