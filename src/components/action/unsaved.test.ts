/*
 * Plays the back button against `useUnsaved`, with a mocked `hold` that keeps the handler the page
 * has registered. `count` stands for the work at risk and `step` for the steps to turn back, and
 * `press` does what a touch would do. `goBack` is replaced, so leaving is only counted and the
 * page stays mounted.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useAction } from './action'
import { useUnsaved } from './unsaved'

function open() {
  const { services, pages, feedback } = freshServices()
  /** What a touch of the back button does, if it doesn't close the page. */
  let held: (() => void) | undefined
  pages.hold.mockImplementation((_, handler) => {
    held = handler
    // Releases only its own handler, so that a late release can't drop a newer one.
    return () => {
      if (held === handler) held = undefined
    }
  })
  const goBack = vi.spyOn(services, 'goBack').mockImplementation(() => {})
  const [count, step] = [ref(0), ref(0)]
  const { made: submit } = mountSetup(services, () => {
    useUnsaved(
      () => count.value > 0,
      () => (step.value ? () => step.value-- : undefined),
    )
    return useAction(({ leave }) => leave({ after: 1500 }))
  })
  async function press() {
    // The watcher in `useUnsaved` registers or releases its handler only after the change has been
    // flushed.
    await nextTick()
    held?.()
    await new Promise((resolve) => setTimeout(resolve))
    return !!held
  }
  return { count, step, submit, press, goBack, feedback }
}

let page: ReturnType<typeof open>
beforeEach(() => {
  page = open()
})

it('asks before work is lost, and closes the page only for a yes', async () => {
  const { count, press, goBack, feedback } = page
  expect(await press()).toBe(false)
  count.value = 3
  feedback.modal.mockResolvedValueOnce(false)
  await press()
  expect([feedback.modal.mock.calls.length, goBack.mock.calls.length]).toEqual([1, 0])
  // No answer is set here, so the modal's default applies, which has to be a yes for `goBack` to
  // be called.
  await press()
  expect([feedback.modal.mock.calls.length, goBack.mock.calls.length]).toEqual([2, 1])
})

it('turns to the previous step first, and asks nothing once the page has done its work', async () => {
  const { count, step, submit, press, feedback } = page
  count.value = 3
  step.value = 1
  await press()
  expect(step.value).toBe(0)
  await submit()
  // `count` is still 3; it is the finished action that releases the handler, not a lack of work.
  expect(await press()).toBe(false)
  expect(feedback.modal).not.toHaveBeenCalled()
})
