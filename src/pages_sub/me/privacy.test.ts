/*
 * Drives the privacy switches against a small server state that updates change in place.
 * `openPage` mounts the page, waits for the switches and hands back functions that read the page
 * and the requests afresh at each call. The tests cover a double tap and a refused update.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Privacy from './privacy.vue'

const UPDATE = '/api/user/privacy/update'

async function openPage(refuses = false) {
  const items = [
    { id: 1, type: 'user', state: 0 as 0 | 1 },
    { id: 2, type: 'wx', state: 1 as 0 | 1 },
  ]
  const { services, sent, feedback } = freshServices({
    token: 'test',
    answers: {
      '/api/user/privacy/state': () => ({ data: items }),
      [UPDATE]({ params }) {
        if (refuses) return { code: 1, msg: '修改失败' }
        // The item itself is changed, so a later load of the states would bring the new one.
        Object.assign(items.find(({ id }) => id === params.id) ?? {}, params)
        return {}
      },
    },
  })
  const { element } = mountComponent(Privacy, services)
  const switches = () => [...element.querySelectorAll<HTMLElement>('[role=switch]')]
  await vi.waitUntil(() => switches().length)
  return {
    feedback,
    tap: (position: number) => switches()[position]?.click(),
    areOn: () => switches().map((each) => each.getAttribute('aria-checked') === 'true'),
    posted: () => sent.filter(({ path }) => path === UPDATE).map(({ params }) => params),
  }
}

// State 0 reads as on, so the page starts as [true, false]. A tap on switch 0 posts state 1 and
// gives [false, false].
it.each([
  [0, { id: 1, type: 'user', state: 1 }, [false, false]],
  [1, { id: 2, type: 'wx', state: 0 }, [true, true]],
])('shows state 0 as on, and posts the other state of switch %i once', async (position, params, after) => {
  const { tap, areOn, posted } = await openPage()
  expect(areOn()).toEqual([true, false])
  tap(position)
  // The second tap follows at once, before the first has been answered, and must not post again.
  tap(position)
  await vi.waitFor(() => expect(areOn()).toEqual(after))
  expect(posted()).toEqual([params])
})

it("doesn't show as hidden what the server still shows", async () => {
  const { tap, areOn, feedback } = await openPage(true)
  tap(0)
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('修改失败'))
  expect(areOn()).toEqual([true, false])
})
