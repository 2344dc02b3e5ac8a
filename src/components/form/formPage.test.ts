/*
 * Submits a form with two wrong rows twice and checks which row is scrolled into view.
 */
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import FieldRow from './fieldRow.vue'
import FormPage from './formPage.vue'

test('each try shows the first mistake, also one that was marked before', async () => {
  const shown: (string | null)[] = []
  // Keeps the text of the element it is called on, which tells the rows apart.
  vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(function (this: Element) {
    shown.push(this.textContent)
  })
  const rows = () => ['租金', '品牌'].map((label) => h(FieldRow, { label, wrong: true }))
  mountComponent(FormPage, freshServices().services, { slots: { default: rows } })
  // Nothing changes between the tries, yet the second has to scroll again.
  for (const tries of [1, 2]) {
    document.querySelector<HTMLElement>('button[type=submit]')?.click()
    await vi.waitFor(() => expect(shown).toEqual(Array(tries).fill('租金')))
  }
})
