import { expect, onTestFinished, test, vi } from 'vitest'
import '.'

test.each<[string, string, { cancelable?: boolean; isFull?: boolean }, string | undefined]>([
  ['decimal', ',', {}, '.'],
  ['decimal', '1,000', {}, undefined],
  ['decimal', ',', { cancelable: false }, undefined],
  ['decimal', ',', { isFull: true }, undefined],
  ['text', ',', {}, undefined],
])(
  'in a field for "%s", %j (%j) becomes %j',
  (inputmode, data, { cancelable = true, isFull = false }, point) => {
    const insert = vi.fn()
    document.execCommand = insert
    const field = document.body.appendChild(document.createElement('input'))
    onTestFinished(() => {
      Reflect.deleteProperty(document, 'execCommand')
      field.remove()
    })
    field.setAttribute('inputmode', inputmode)
    field.addEventListener('beforeinput', (event) => isFull && event.preventDefault())
    field.dispatchEvent(new InputEvent('beforeinput', { data, cancelable, bubbles: true }))
    expect(insert.mock.lastCall?.[2]).toBe(point)
  },
)
