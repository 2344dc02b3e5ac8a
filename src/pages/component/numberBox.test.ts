/*
 * Checks that the number box shows the value its parent has accepted rather than the text that was
 * typed.
 */
import { expect, it } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import NumberBox from './numberBox.vue'

it('shows the quantity that the page has taken', async () => {
  const { services } = freshServices()
  // A page that sells no more than ten.
  const props = shallowReactive<Record<string, unknown>>({
    value: 10,
    onChange: (value: number) => {
      // For 12 this writes the 10 that is already there, so no prop changes, and yet the field has
      // to go back from '12' to '10'.
      props.value = Math.min(value, 10)
    },
  })
  const { element } = mountComponent(NumberBox, services, { props })
  const field = element.querySelector('input') as HTMLInputElement
  const shown: string[] = []
  for (const typed of ['12', '4.5', '']) {
    field.value = typed
    field.dispatchEvent(new Event('input'))
    field.dispatchEvent(new Event('blur'))
    // The corrected value reaches the field only with Vue's next update.
    await nextTick()
    shown.push(field.value)
  }
  expect(shown).toEqual(['10', '4', '1'])
})
