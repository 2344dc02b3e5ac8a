import { beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import Customers from './index.vue'

beforeEach(() => void vi.useFakeTimers())

test('a return brings the customers up to date, and leaves the filter that is being set alone', async () => {
  const list = '/api/customer/list'
  let alias = '旧备注'
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: { [list]: () => ({ data: [{ customer_id: 1, alias }] }) },
  })
  const url = '/pages/me/relation/index?type=kehu'
  const { element, page } = mountComponent(Customers, services, { url })
  await pass()
  await tapText('筛选')
  const least = () => document.querySelector<HTMLInputElement>('[placeholder=输入数值]')
  Object.assign(least() ?? {}, { value: '3' })
  least()?.dispatchEvent(new Event('input'))
  alias = '新备注'
  emit(page, 'onShow')
  await pass()
  expect(element.textContent).toContain('新备注')
  expect(sentTo(list)).toEqual([
    { page: '1', num: '20' },
    { page: '1', num: '20' },
  ])

  await tapText('查询')
  expect(sentTo(list).at(-1)).toMatchObject({ consume_frequency: '3' })
})
