/*
 * Mounts a small Vue form and leaves a word in the middle of composing, then checks that a tap or
 * a meant Enter sends the text as the field shows it. The platform is imported for its side
 * effects alone.
 */
import { expect, test } from 'vitest'
import { createApp, defineComponent, h, ref, vModelText, withDirectives } from 'vue'
import '.'

test.each([
  ['a tap beside a field', (_: Element, button: HTMLElement) => button.click()],
  [
    'an Enter that is meant',
    (field: Element) => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })),
  ],
])('%s finds the word that is still being composed', (_, act) => {
  const sent: string[] = []
  const Form = defineComponent(() => {
    const text = ref('')
    const send = () => void sent.push(text.value)
    const field = () =>
      h('input', { 'onUpdate:modelValue': (typed: string) => (text.value = typed), onKeydown: send })
    const button = () => h('button', { onClick: send })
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

  // The composed text is handed over only while its field is the focused one.
  field.focus()
  type('这个')
  // From here on vModelText ignores input, so the model stays at 这个 while the field goes on to
  // 这个OK. No compositionend follows.
  field.dispatchEvent(new Event('compositionstart', { bubbles: true }))
  type('OK')
  act(field, button)
  expect(sent).toEqual(['这个OK'])
  place.remove()
})
