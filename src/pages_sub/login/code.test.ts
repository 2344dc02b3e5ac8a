/*
 * Mounts the page for choosing a dialling country, with one country each under D, F and Z. One
 * test searches, then touches the bar of letters and records which headings are scrolled to; the
 * other checks that the choice is stored.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import CodePage from './code.vue'

const data = [
  { countryName: '德国', isoCode: '49', countryCode: 'DE' },
  { countryName: '法国', isoCode: '33', countryCode: 'FR' },
  { countryName: '中国大陆', isoCode: '86', countryCode: '' },
]

it('brings the touched letter into view, after a search too and as often as it is touched', async () => {
  const { services } = freshServices({ answers: { '/api/wx_app/international/sms': { data } } })
  const { element } = mountComponent(CodePage, services)
  await vi.waitUntil(() => element.querySelector('.letters'))
  const field = element.querySelector('input') as HTMLInputElement
  // '86' leaves one section, and the empty text brings all three back. The touches below must
  // reach the headings shown after that.
  for (const [text, found] of [
    ['86', 1],
    ['', 3],
  ] as const) {
    field.value = text
    field.dispatchEvent(new Event('input'))
    await nextTick()
    field.form?.dispatchEvent(new Event('submit'))
    await vi.waitUntil(() => element.querySelectorAll('section').length === found)
  }

  const shown: (string | null)[] = []
  for (const title of element.querySelectorAll('h2'))
    title.scrollIntoView = () => shown.push(title.textContent)
  // D twice, then E, with which no name begins.
  for (const clientY of [70, 70, 88])
    element.querySelector('.letters')?.dispatchEvent(new MouseEvent('pointerdown', { clientY }))
  // At 70 the row is (70 - 15) / 18, rounded down to 3, which is D; at 88 it is 4, which is E. No
  // section has E, so the next one, F, is shown. The second D proves that a repeated touch scrolls
  // again.
  expect(shown).toEqual(['D', 'D', 'F'])
})

it('the chosen country outlasts a reload', async () => {
  const { services, kept } = freshServices({ answers: { '/api/wx_app/international/sms': { data } } })
  const { element } = mountComponent(CodePage, services)
  await vi.waitUntil(() => element.querySelector('.letters'))
  const buttons = [...element.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent.includes('法国'))?.click()
  // Builds new services from what the first ones have stored, as a reload would.
  const { store } = freshServices({ stored: Object.fromEntries(kept) }).services
  expect(store.loginCodeItem).toMatchObject({ countryCode: 'FR' })
})
