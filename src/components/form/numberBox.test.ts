/*
 * Checks how the number box takes a quantity from typing, pasting and its step buttons, and what
 * it tells the page. The box reports through onChange, and the page answers with the value prop.
 * Typing ends when the field is left, by blur or by a tap elsewhere. Some tests fake the clock,
 * because a tap that leaves an unreadable entry is held back for a time.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import NumberBox from './numberBox.vue'

it('shows the quantity that the page has taken', async () => {
  vi.useFakeTimers()
  // What still waits on the fake clock runs before real time returns: a listener that endTap puts
  // on the body goes by its timer.
  onTestFinished(() => {
    vi.runAllTimers()
    vi.useRealTimers()
  })
  const { services, feedback } = freshServices()
  // A page that sells no more than ten.
  const props = shallowReactive<Record<string, unknown>>({
    value: 10,
    // For "12" the page answers with the 10 it already had. The prop doesn't change then, and the
    // field still has to go back to 10.
    onChange: (value: number) => {
      props.value = Math.min(value, 10)
    },
  })
  const { element } = mountComponent(NumberBox, services, { props })
  const field = element.querySelector('input') as HTMLInputElement
  const shown: string[] = []
  for (const typed of ['12', '4.5', '2.5万', '']) {
    field.value = typed
    field.dispatchEvent(new Event('input'))
    field.dispatchEvent(new Event('blur'))
    await nextTick()
    shown.push(field.value)
  }
  // "4.5" becomes 4, "2.5万" can't be read and leaves the 4 standing, and an empty field becomes 1.
  // The four entries bring one message.
  expect(shown).toEqual(['10', '4', '4', '1'])
  expect(feedback.toast.mock.calls).toEqual([['数量不正确']])
})

it('takes one number of two cells that were copied together', () => {
  const insert = vi.fn()
  document.execCommand = insert
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'))
  const { element } = mountComponent(NumberBox, freshServices().services, { props: { value: 1 } })
  // The tab parts two cells. The first with a number is read alone, so 1,309 gives 1309 and the 25
  // is dropped.
  const clipboardData = { getData: () => '1,309\t25' }
  const paste = Object.assign(new Event('paste', { cancelable: true }), { clipboardData })
  element.querySelector('input')?.dispatchEvent(paste)
  expect([insert.mock.lastCall, paste.defaultPrevented]).toEqual([['insertText', false, '1309'], true])
})

it('steps from a number that is still being typed, and gives way to a new value', async () => {
  const onChange = vi.fn()
  const props = shallowReactive<Record<string, unknown>>({ value: 1, onChange })
  const { element } = mountComponent(NumberBox, freshServices().services, { props })
  const field = element.querySelector('input') as HTMLInputElement
  const type = (text: string) => Object.assign(field, { value: text }).dispatchEvent(new Event('input'))

  type('20')
  element.querySelector<HTMLElement>('[aria-label=增加]')?.click()
  // The step starts from the typed 20, not from the prop's 1, and the 20 itself isn't told.
  expect(onChange.mock.calls).toEqual([[21]])

  type('30')
  props.value = 5
  await nextTick()
  expect(field.value).toBe('5')
})

it.each([
  ['2.5万', 0],
  ['2', 1],
])('a tap that leaves the field with "%s" counts %d times, and the next one does', (text, times) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { element } = mountComponent(NumberBox, freshServices().services, { props: { value: 1 } })
  const field = element.querySelector('input') as HTMLInputElement
  const button = element.appendChild(document.createElement('button'))
  const book = vi.fn()
  button.onclick = book
  field.focus()
  Object.assign(field, { value: text }).dispatchEvent(new Event('input'))
  // click() moves no focus, so the entry has to be ended by the box, before the button's own
  // handler runs. With "2.5万" that handler isn't reached.
  button.click()
  expect(book).toHaveBeenCalledTimes(times)
  // Lets the time run out for which endTap holds clicks back.
  vi.runAllTimers()
  button.click()
  expect(book).toHaveBeenCalledTimes(times + 1)
})

it('has told what is typed before a tapped button acts, though no iPhone takes the focus from the field', () => {
  const told: number[] = []
  const { element } = mountComponent(NumberBox, freshServices().services, {
    props: { value: 1, onChange: (value: number) => told.push(value) },
  })
  const field = element.querySelector('input') as HTMLInputElement
  const button = element.appendChild(document.createElement('button'))
  let known: number | undefined
  button.onclick = () => {
    known = told.at(-1)
  }

  field.focus()
  Object.assign(field, { value: '12' }).dispatchEvent(new Event('input'))
  // A tap on the field itself is no leaving, so nothing is told yet.
  field.click()
  expect([told, document.activeElement]).toEqual([[], field])
  button.click()
  expect([told, known]).toEqual([[12], 12])
  button.click()
  expect(told).toEqual([12])
})

// A fraction, a negative number and one above max: focus and blur without typing must not correct
// them.
it.each([7.5, -3, 12])('is not changed from %d by a look', (value) => {
  const onChange = vi.fn()
  const props = { value, min: -30, max: 10, onChange }
  const { element } = mountComponent(NumberBox, freshServices().services, { props })
  const field = element.querySelector('input') as HTMLInputElement
  field.focus()
  field.blur()
  expect(onChange).not.toHaveBeenCalled()
})

// dispatchEvent returns false when the touch was prevented, which on a phone keeps its click from
// coming. From 2 one tap leads to 1, and minus can go on; from 1 it reaches the min of 0, and the
// second tap is stopped.
it.each([
  [2, true],
  [1, false],
])('of two quick taps on minus at %d, the second counts: %s', (value, counts) => {
  const { element } = mountComponent(NumberBox, freshServices().services, { props: { value, min: 0 } })
  const touch = () =>
    window.dispatchEvent(
      Object.assign(new Event('touchend', { cancelable: true }), {
        changedTouches: [{ clientX: 9, clientY: 9 }],
      }),
    )
  touch()
  element.querySelector<HTMLElement>('[aria-label=减少]')?.click()
  expect(touch()).toBe(counts)
})

it('has the new number told once the page has taken it', async () => {
  const props = shallowReactive<Record<string, unknown>>({ value: 1 })
  const { services, feedback } = freshServices()
  const { element } = mountComponent(NumberBox, services, { props })
  element.querySelector<HTMLElement>('[aria-label=增加]')?.click()
  await nextTick()
  expect(feedback.say).not.toHaveBeenCalled()
  // The 2 answers the tap and is told. The 5 comes from the page alone and isn't, so say is called
  // once.
  for (const value of [2, 5]) {
    props.value = value
    await nextTick()
  }
  expect(feedback.say.mock.calls).toEqual([['2']])
})
