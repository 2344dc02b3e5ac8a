import { expect, test } from 'vitest'
import { createApp, defineComponent, h, ref, vModelText, withDirectives } from 'vue'
import '.'

test('a tap beside a field finds the word that is still being composed', () => {
  const sent: string[] = []
  const Form = defineComponent(() => {
    const text = ref('')
    const field = () => h('input', { 'onUpdate:modelValue': (typed: string) => (text.value = typed) })
    const button = () => h('button', { onClick: () => sent.push(text.value) })
    return () => [withDirectives(field(), [[vModelText, text.value]]), button()]
  })
  const place = document.body.appendChild(document.createElement('div'))
  createApp(Form).mount(place)
  const [field, button] = [place.querySelector('input'), place.querySelector('button')]
  if (!field || !button) throw new Error('No form')
  const type = (text: string) => {
    field.value += text
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }

  field.focus()
  type('这个')
  field.dispatchEvent(new Event('compositionstart', { bubbles: true }))
  type('OK')
  button.click()
  expect(sent).toEqual(['这个OK'])
  place.remove()
})
