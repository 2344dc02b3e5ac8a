/*
 * Sends a beforeinput event to a field and reads what is then inserted through execCommand, whose
 * third argument is the text. Undefined means that nothing was inserted.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { browseWith, IPHONE } from '../../tests/support/phone'
import '.'

interface Case {
  cancelable?: boolean
  isFull?: boolean
  phone?: string
}

// The first row meets all the conditions; each row after it changes one of them, and the comma is
// then left alone.
test.each<[string, string, Case, string | undefined]>([
  ['decimal', ',', {}, '.'],
  ['decimal', '1,000', {}, undefined],
  ['decimal', ',', { cancelable: false }, undefined],
  ['decimal', ',', { isFull: true }, undefined],
  ['text', ',', {}, undefined],
  ['decimal', ',', { phone: 'Mozilla/5.0 (Windows NT 10.0) Chrome/126' }, undefined],
])(
  'in a field for "%s", %j (%j) becomes %j',
  (inputmode, data, { cancelable = true, isFull = false, phone = IPHONE }, point) => {
    browseWith(phone)
    const insert = vi.fn()
    document.execCommand = insert
    const field = document.body.appendChild(document.createElement('input'))
    onTestFinished(() => {
      // The mock sits on the document itself, so deleting it uncovers whatever the prototype
      // offers.
      Reflect.deleteProperty(document, 'execCommand')
      field.remove()
    })
    field.setAttribute('inputmode', inputmode)
    // A full field refuses the comma itself, and no point may slip in instead.
    field.addEventListener('beforeinput', (event) => isFull && event.preventDefault())
    field.dispatchEvent(new InputEvent('beforeinput', { data, cancelable, bubbles: true }))
    expect(insert.mock.lastCall?.[2]).toBe(point)
  },
)
