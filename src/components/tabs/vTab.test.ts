/*
 * Mounts the tab bar with its index given as text, and checks which tab is marked and what a tap
 * emits.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VTab from './vTab.vue'

it('marks the tab of an index in text, and tells of every tap, the chosen tab included', () => {
  const tell = vi.fn()
  const { element } = mountComponent(VTab, freshServices().services, {
    props: {
      list: ['全部', '待付款', '待发货'],
      current: '2',
      'onUpdate:current': (index: number) => tell('current', index),
      onChangeTab: (index: number) => tell('tab', index),
    },
  })
  const chosen = element.querySelectorAll<HTMLElement>('[aria-selected=true]')
  expect([...chosen].map((tab) => tab.textContent?.trim())).toEqual(['待发货'])
  // This tab is chosen already, yet both events must come, `update:current` first, with the index
  // as a number.
  chosen[0]?.click()
  expect(tell.mock.calls).toEqual([
    ['current', 2],
    ['tab', 2],
  ])
})
