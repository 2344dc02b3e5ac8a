/*
 * Plays the store freight page against a fake server that keeps its terms between requests, to
 * test saving when the terms on the server are no longer those that the page had loaded. `start`
 * makes the services and the server's state; `open` mounts the page on them, and a second `open`
 * stands for a reload, so what was typed has to outlive the first mount. Both tests run in two
 * ways, with the page left open and with it opened again.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { StoreTerms } from '@/common/api/freight'
import { HttpFailure } from '@/platform/http'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Add from './add.vue'

const UPDATE = '/api/store/template/update'

function start() {
  const terms: StoreTerms = { name: '同城', basePrice: 500, distance: [], weight: [] }
  const server = { terms, isCutOff: false }
  const fresh = freshServices({
    token: 'test',
    answers: {
      '/api/store/template/detail': () => ({ data: { tplId: 7, ...server.terms } }),
      [UPDATE]({ params }) {
        // The terms are stored before the answer is chosen, so a request that is cut off has still
        // taken effect, and the page can't tell that from its failure.
        server.terms = { ...server.terms, name: String(params.name), basePrice: Number(params.basePrice) }
        return server.isCutOff ? new HttpFailure('timeout') : {}
      },
    },
  })
  async function open() {
    const { element } = mountComponent(Add, fresh.services, {
      url: '/pages_third/freight/add?ltype=STORE&id=7',
    })
    const fieldOf = (label: string) => element.querySelector(`[aria-label=${label}]`) as HTMLInputElement
    await vi.waitUntil(() => fieldOf('基础费用'))
    async function type(label: string, value: string) {
      // The page hears of a value through the input event, and the tick lets it draw again before
      // the test goes on.
      Object.assign(fieldOf(label), { value }).dispatchEvent(new Event('input'))
      await nextTick()
    }
    return { element, fieldOf, type }
  }
  return { ...fresh, server, open }
}

test.each(['at once', 'after a reload'])(
  'whoever renames a template sees the fees that a colleague has changed, and then saves them: %s',
  async (when) => {
    const { server, feedback, sentTo, open } = start()
    let page = await open()
    await page.type('模板名称', '杭州同城')
    server.terms = { ...server.terms, basePrice: 800 }
    // With the page left open, the tap on save has to find the change; after a reload, opening the
    // page has to.
    if (when === 'at once') tapIn(page.element, '保存')
    else page = await open()
    await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('模板已被修改，请核对后再保存'))
    await nextTick()
    // The typed name stays while the colleague's fee comes in: 800 on the server is 8 on the
    // screen.
    expect([page.fieldOf('模板名称').value, page.fieldOf('基础费用').value]).toEqual(['杭州同城', '8'])
    expect(sentTo(UPDATE)).toEqual([])

    await vi.waitUntil(() => {
      tapIn(page.element, '保存')
      return sentTo(UPDATE).length
    })
    expect(server.terms).toMatchObject({ name: '杭州同城', basePrice: 800 })
  },
)

test.each(['at once', 'after a reload'])(
  'a fee that was sent without an answer is no change by others, and can be put back: %s',
  async (when) => {
    const { server, feedback, sentTo, open } = start()
    let page = await open()
    server.isCutOff = true
    await page.type('基础费用', '8')
    tapIn(page.element, '保存')
    await vi.waitUntil(() => sentTo(UPDATE).length)
    server.isCutOff = false
    // The server already holds 800 from the cut-off request, while the page began with 500.
    // Putting back 5 must therefore be sent, though it equals what was first loaded.
    await page.type('基础费用', '5')
    if (when === 'after a reload') page = await open()
    await vi.waitUntil(() => {
      tapIn(page.element, '保存')
      return sentTo(UPDATE).length === 2
    })
    expect(server.terms.basePrice).toBe(500)
    expect(feedback.toast).not.toHaveBeenCalledWith(expect.stringContaining('模板已被修改'))
  },
)
