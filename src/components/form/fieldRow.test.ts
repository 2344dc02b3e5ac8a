/*
 * Checks what a row makes of text that is pasted, offered by the keyboard, filled in or typed, and
 * where Enter leads. openRow mounts one row and returns its input with a spy for the model. For
 * pasted and offered text two things count together: whether the browser's own insertion was
 * prevented, and what document.execCommand was given in its place.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import FieldRow from './fieldRow.vue'

function openRow(props: Record<string, unknown>) {
  const onChange = vi.fn()
  const { services } = freshServices()
  const { element } = mountComponent(FieldRow, services, {
    props: { ...props, 'onUpdate:modelValue': onChange },
  })
  return { field: element.querySelector('input') as HTMLInputElement, onChange }
}

// By the rules of asDigits, a run of digits that fills maxlength wins, as 13800138000 does before
// a house number at 11. Otherwise the longest number that fits is taken. If none fits, the longest
// is cut: 4008001234 becomes 400800 at 6.
it.each([
  ['digits', '\u202a+86 138 0013 8001\u202c', '13800138001'],
  ['digits', '86-13800138001', '13800138001'],
  ['digits', '１３８００１３８００１', '13800138001'],
  ['digits', '陈志远\n138 0013 8001', '13800138001'],
  ['digits', '12\r\n15\r\n18\r\n', '12'],
  ['digits', '138.5757.0001', '13857570001'],
  ['digits', '0086 138 5757 0001', '13857570001'],
  ['digits', '卡号：6222 0212 3456 7890，手机：138 5757 0001', '6222021234567890'],
  ['digits', '文三路9号 138–5757–0001', '13857570001'],
  ['digits', '验证码123456，5分钟内有效', '123456'],
  ['digits', '【云栖】验证码123456，客服热线4008001234', '123456', 6],
  ['digits', '尾号6688的卡，验证码123456（5分钟内有效）', '123456', 6],
  ['digits', '陈志远 13800138000 5号楼2单元501', '13800138000', 11],
  ['digits', '138 0013 8000 5号楼2单元501', '13800138000', 11],
  ['digits', '0086 138 0013 8000', '13800138000', 11],
  ['digits', '热线4008001234', '400800', 6],
  ['digits', '09/28', '0928', 4],
  ['digits', '0571-87654321/87654322', '057187654321'],
  ['decimal', '单价\t12.50\t15.00', '12.50'],
  ['decimal', '+86 138 0013 8000', '13800138000'],
  ['decimal', '-123 456 789.01', '-123456789.01'],
  ['idNumber', '330106 19930520 122X', '33010619930520122X'],
  ['quantity', '1,000.00', '1000'],
  ['quantity', '20 盒', '20'],
])(
  'a number that is pasted into %s loses what is no part of it: %j',
  (kind, copied, number, maxlength?: number) => {
    const insert = vi.fn()
    document.execCommand = insert
    // The stub sits on document itself, so it is deleted here and later tests don't meet it.
    onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'))
    const { field } = openRow({ [kind]: true, maxlength })
    const paste = Object.assign(new Event('paste', { cancelable: true }), {
      clipboardData: { getData: () => copied },
    })
    field.dispatchEvent(paste)
    expect([insert.mock.lastCall, paste.defaultPrevented]).toEqual([['insertText', false, number], true])
  },
)

it.each([
  ['quantity', '2箱(24只)'],
  ['decimal', '12元5'],
  ['decimal', '58 68'],
])('what is no number for %s stays as it was pasted, to be refused: "%s"', (kind, copied) => {
  const { field, onChange } = openRow({ [kind]: true })
  const paste = Object.assign(new Event('paste', { cancelable: true }), {
    clipboardData: { getData: () => copied },
  })
  field.dispatchEvent(paste)
  // The paste wasn't prevented, so the test does what the browser would do next: it puts in the
  // raw text and fires input.
  field.value = copied
  field.dispatchEvent(new Event('input'))
  expect([paste.defaultPrevented, onChange.mock.lastCall]).toEqual([false, [copied]])
})

// After "138" a maxlength of 11 leaves room for 8, so the ten digits of "0013 8001 22" are cut to
// "00138001". In a full field the "2" is held back and nothing is inserted, hence undefined. A
// single character isn't read as a number, so "-" goes in as typed.
it.each([
  ['', '138 0013 8001', '13800138001'],
  ['138', '0013 8001 22', '00138001'],
  ['13800138001', '2', undefined],
  ['138', '-', '-'],
])('after %j, the keyboard brings %j as %j', (typed, offered, number) => {
  const insert = vi.fn()
  document.execCommand = insert
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'))
  const { field } = openRow({ digits: true, maxlength: 11 })
  field.value = typed
  const event = new InputEvent('beforeinput', { data: offered, cancelable: true })
  field.dispatchEvent(event)
  expect(event.defaultPrevented ? insert.mock.lastCall?.[2] : offered).toBe(number)
})

it('a number that the phone fills in keeps its last digits', () => {
  const { field, onChange } = openRow({ digits: true, maxlength: 11 })
  // No beforeinput comes first here, so the text is mended on input. Cut at 11 it would be "+86
  // 138-001"; it has to be read before it is cut.
  field.value = '+86 138-0013-8001'
  field.dispatchEvent(new Event('input'))
  expect([field.value, onChange.mock.lastCall]).toEqual(['13800138001', ['13800138001']])
})

it('an address that is pasted in two lines keeps its house number', () => {
  const onChange = vi.fn()
  const { services } = freshServices()
  const { element } = mountComponent(FieldRow, services, {
    props: { wraps: true, 'onUpdate:modelValue': onChange },
  })
  const field = element.querySelector('textarea') as HTMLTextAreaElement
  // The line break and the blanks around it become one blank; with none, "12" and "3" would run
  // together as 123.
  field.value = '幸福路12 \n 3单元501'
  field.dispatchEvent(new Event('input'))
  expect(onChange).toHaveBeenCalledWith('幸福路12 3单元501')
})

it('full-width digits count as digits', () => {
  const { field, onChange } = openRow({ digits: true })
  field.value = '１３８'
  field.dispatchEvent(new Event('input'))
  expect(onChange).toHaveBeenCalledWith('138')
})

it('the keyboard\'s "next" key goes to the next field, and any other Enter is left to the form', () => {
  const { services } = freshServices()
  const rows = defineComponent(() => () => [
    h(FieldRow, { enterkeyhint: 'next' }),
    h('button'),
    h(FieldRow, { wraps: true, enterkeyhint: 'next' }),
    h(FieldRow),
    h(FieldRow, { enterkeyhint: 'next' }),
  ])
  const { element } = mountComponent(
    defineComponent(() => () => h('form', h(rows))),
    services,
  )
  const [name, detail, phone, last] = element.querySelectorAll<HTMLElement>('input, textarea')
  // isComposing is true in each call, so the key code alone tells the Enter that an input method
  // takes (229) from the one that moves on (13). The first value returned is false when the key's
  // default was prevented.
  const enter = (field?: HTMLElement, keyCode = 13) => {
    field?.focus()
    const key = new KeyboardEvent('keydown', { key: 'Enter', keyCode, isComposing: true, cancelable: true })
    return [field?.dispatchEvent(key), document.activeElement]
  }
  expect(enter(name, 229)).toEqual([true, name])
  // The button between the two rows is skipped.
  expect(enter(name)).toEqual([false, detail])
  expect(enter(detail)).toEqual([false, phone])
  expect(enter(phone)).toEqual([true, phone])
  // With no field after it, the last one gives up its focus.
  expect(enter(last)).toEqual([false, document.body])
})

it('opens the keyboard that a form asks for', () => {
  expect(openRow({ inputmode: 'email' }).field.inputMode).toBe('email')
  expect(openRow({ digits: true }).field.inputMode).toBe('numeric')
})
