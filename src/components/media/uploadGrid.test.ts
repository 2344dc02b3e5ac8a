/*
 * Checks the upload grid with uploads that the test settles by hand, in an order of its choice.
 * pickFour starts them and returns once they are under way; result waits until nothing is being
 * sent and gives the list that the grid has reported.
 */
import { expect, it, vi } from 'vitest'
import { type Component, reactive } from 'vue'
import { Deferred } from '@/common/deferred'
import { platform } from '@/platform'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import UploadGrid from './uploadGrid.vue'

/** A grid for four that holds one, and a picker that gives more than it is asked for. */
async function pickFour() {
  const { services, pickers } = freshServices()
  pickers.images.mockResolvedValue(['a', 'b', 'c', 'd'].map((path) => ({ path, name: path, size: 1 })))
  const uploads: Record<string, Deferred<unknown, unknown>> = {}
  services.$upload = ((_: string, path: string, { fn }: { fn(event: { progress: number }): void }) => {
    // Full progress shows as 99% until the answer comes, which is what the wait below looks for.
    fn({ progress: 100 })
    uploads[path] = new Deferred()
    return uploads[path]
  }) as never
  // Takes each update back into the props, as a parent with v-model would.
  const props = reactive({
    max: 4,
    modelValue: ['held'],
    'onUpdate:modelValue': (list: string[]) => Object.assign(props, { modelValue: list }),
  })
  const { element, exposed } = mountComponent<{ isSending: boolean }>(UploadGrid as Component, services, {
    props,
  })
  element.querySelector<HTMLElement>('[aria-label^=添加图片]')?.click()
  // One of four places is taken, so three uploads start and 'd' is left out.
  await vi.waitFor(() => expect(element.textContent?.match(/99%/g)).toHaveLength(3))
  expect(exposed.isSending).toBe(true)
  async function result() {
    await vi.waitFor(() => expect(exposed.isSending).toBe(false))
    return props.modelValue
  }
  return { element, uploads, result }
}

it('takes as many as it has room for, in the order in which they were picked', async () => {
  const { uploads, result } = await pickFour()
  for (const path of ['c', 'b', 'a']) uploads[path]?.resolve({ data: { url: path } })
  expect(await result()).toEqual(['held', 'a', 'b', 'c'])
})

it('leaves out what was deleted on its way', async () => {
  const { element, uploads, result } = await pickFour()
  // The first delete button belongs to 'held', so the second one removes 'a' while it is still
  // being sent.
  element.querySelectorAll<HTMLElement>('[aria-label=删除图片]')[1]?.click()
  for (const path of ['a', 'b', 'c']) uploads[path]?.resolve({ data: { url: path } })
  expect(await result()).toEqual(['held', 'b', 'c'])
})

it.each([
  [{ code: 502, msg: '502' }, 1],
  [{ msg: 'timeout' }, 1],
  [{ code: 1, msg: '图片过大' }, 0],
])('goes on after the failure %j, and leaves the reason of the server standing', async (failure, toasts) => {
  const { uploads, result } = await pickFour()
  uploads.a?.reject(failure)
  for (const path of ['b', 'c']) uploads[path]?.resolve({ data: { url: path } })
  expect(await result()).toEqual(['held', 'b', 'c'])
  // A code that merely repeats as the message, or no code, needs a toast; a refusal with its own
  // words gets none.
  expect(platform.feedback.toast).toHaveBeenCalledTimes(toasts)
})
