/*
 * Mounts the customer page with a faked list and checks what filter each request carries. Three
 * things are kept apart: what is typed in the drawer, what was last queried, and the word in the
 * search field. `open` gives access to the requests so far, and `type` fills a field found by its
 * placeholder.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import Customers from './index.vue'

beforeEach(() => void vi.useFakeTimers())

const list = '/api/customer/list'

/**
 * `alias` is called at each request, so a test can change the name between two loads.
 */
async function open(alias = () => '备注') {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: { [list]: () => ({ data: [{ customer_id: 1, alias: alias() }] }) },
  })
  const url = '/pages/me/relation/index?type=kehu'
  const mounted = mountComponent(Customers, services, { url })
  await pass()
  return { ...mounted, asked: () => sentTo(list) }
}

function type(placeholder: string, value: string) {
  const input = document.querySelector<HTMLInputElement>(`[placeholder="${placeholder}"]`)
  Object.assign(input ?? {}, { value })
  input?.dispatchEvent(new Event('input'))
}

test('a return brings the customers up to date, and leaves the filter that is being set alone', async () => {
  let alias = '旧备注'
  const { element, page, asked } = await open(() => alias)
  await tapText('筛选')
  type('输入数值', '3')
  alias = '新备注'
  emit(page, 'onShow')
  await pass()
  expect(element.textContent).toContain('新备注')
  // Both loads start at the first page, and the 3 that is typed but not yet queried is in neither.
  expect(asked()).toEqual([
    { page: '1', num: '20' },
    { page: '1', num: '20' },
  ])

  // The value survived the reload, so querying now sends it.
  await tapText('查询')
  expect(asked().at(-1)).toMatchObject({ consume_frequency: '3' })
})

test('a drawer that is closed leaves the filter as it was queried, and a cleared word finds nothing more', async () => {
  const { element, asked } = await open()
  const isFiltered = () => !!element.querySelector('nav [aria-pressed=true]')
  await tapText('筛选')
  type('输入数值', '3')
  await tapText('查询')
  expect(isFiltered()).toBe(true)
  await tapText('筛选')
  // Typed and then closed without a query, so the 5 must not reach any request.
  type('输入数值', '5')
  await tapText('关闭')
  type('搜索联系人/手机号', '沈')
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await pass()
  expect(asked().at(-1)).toMatchObject({ consume_frequency: '3', name: '沈' })

  type('搜索联系人/手机号', '')
  await tapText('筛选')
  await tapText('查询')
  // An exact comparison: the cleared word leaves no `name` behind, not even an empty one, and the
  // reopened drawer holds the queried 3 again.
  expect(asked().at(-1)).toEqual({ page: '1', num: '20', consume_frequency: '3' })
})
