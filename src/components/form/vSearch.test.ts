/*
 * Drives the search bar as a user and as its page would, and checks what it reports. A helper
 * mounts it with listeners that write each event into one array, so the assertions cover order and
 * number as well as kind. Tests type through the real input field, tap by selector, or change the
 * props and the exposed state directly.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VSearch from './vSearch.vue'

function openBar(given: Record<string, unknown> = {}) {
  const { services, pages } = freshServices()
  const events: unknown[] = []
  // Reactive, so that a test can change a prop after mounting and the bar sees it.
  const props = shallowReactive<Record<string, unknown>>({
    ...given,
    onSubmit: ({ name }: { name: string }) => events.push(`submit ${name}`),
    // The doubled "On" is right: Vue listens to an event that is itself named `onCancel` under
    // `onOnCancel`.
    onOnCancel: () => events.push('cancel'),
    onOnDel: () => events.push('del'),
    onOnBlur: () => events.push('blur'),
  })
  const { element, exposed } = mountComponent<InstanceType<typeof VSearch>>(VSearch, services, { props })
  const field = element.querySelector('input') as HTMLInputElement
  return {
    bar: exposed,
    element,
    events,
    field,
    pages,
    props,
    async type(text: string) {
      field.focus()
      field.value = text
      // Setting `value` from code fires no event, so the bar would not notice the text without
      // this one.
      field.dispatchEvent(new Event('input'))
      await nextTick()
    },
    tap: (selector: string) => element.querySelector<HTMLElement>(selector)?.click(),
  }
}

it('submits the trimmed text and rests', async () => {
  const { bar, events, type, tap, field } = openBar()
  await type(' 张三 ')
  tap('.word')
  await nextTick()
  expect(events).toEqual(['submit 张三'])
  expect([bar.isInput, document.activeElement === field]).toEqual([false, false])
})

// A phone number standing alone loses its spaces, dashes, +86 and invisible direction marks. With
// other text beside it, or with too few digits, it is left as typed.
it.each([
  ['138 0013 8000', '13800138000'],
  ['\u202d+86 138-0013-8000\u202c', '13800138000'],
  ['张三 138 0013 8000', '张三 138 0013 8000'],
  ['SF 1380013', 'SF 1380013'],
])('looks for %j as %j, and shows that', async (typed, sought) => {
  const { bar, events, type } = openBar()
  await type(typed)
  bar.handleConfirm()
  expect([events, bar.filter]).toEqual([[`submit ${sought}`], sought])
})

// Each row gives the origin, the events expected from an empty field, and how many times the bar
// navigates back.
it.each([
  ['other', ['submit '], 0],
  ['policy', ['cancel'], 0],
  ['liveMuted', ['cancel'], 0],
  ['search', [], 1],
])('"取消" from "%s"', async (from, expected, pagesLeft) => {
  const { events, type, tap, pages } = openBar({ from })
  await type('')
  tap('.word')
  expect(events).toEqual(expected)
  expect(pages.navigateBack).toHaveBeenCalledTimes(pagesLeft)
})

it('goes on typing after the text was cleared', async () => {
  const { bar, events, type, tap, field } = openBar()
  await type('张三')
  tap('.clear')
  expect([bar.filter, events, document.activeElement === field]).toEqual(['', ['del'], true])
})

it("takes the page's text only when that begins or ends", async () => {
  const { bar, props } = openBar({ searchVal: '护手霜' })
  const texts = [bar.filter]
  // Starting from a filled text, the change to another one is ignored; emptying it clears the bar,
  // and only then is a new text taken.
  for (const searchVal of ['洗发水', '', '面膜']) {
    props.searchVal = searchVal
    await nextTick()
    texts.push(bar.filter)
  }
  expect(texts).toEqual(['护手霜', '护手霜', '', '面膜'])
})

it('lets the page write the text and end the typing', async () => {
  const { bar, element, field } = openBar({ focus: true })
  await nextTick()
  expect(document.activeElement).toBe(field)
  bar.filter = '面膜'
  bar.isInput = false
  await nextTick()
  expect(element.querySelector('.hint')?.textContent).toBe('面膜')
})

it('tells once that a tap on the mask ended the typing', async () => {
  vi.useFakeTimers()
  const { events, type, tap, element } = openBar({ hasMask: true })
  await type('')
  tap('.search-mask')
  // Leaves time for a second, delayed event to show up; there must be just one.
  await vi.advanceTimersByTimeAsync(500)
  expect(events).toEqual(['blur'])
  expect(element.querySelector('.search-mask')).toBeNull()
  vi.useRealTimers()
})

it('a tap on the mask beside an emptied field ends the search, if there was one', async () => {
  const { events, type, tap } = openBar({ hasMask: true })
  await type('张三')
  tap('.word')
  await type('')
  tap('.search-mask')
  // The search has already been ended by the tap before, so this second round must add no event.
  await type('')
  tap('.search-mask')
  expect(events).toEqual(['submit 张三', 'submit '])
})
