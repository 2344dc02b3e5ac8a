/*
 * Two runs as a shop's employee: one adds a customer and finds them through the list's filters,
 * the other edits a customer's labels, fields and records. Both read the result on the page after
 * saving.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap } from './hands'

test('a customer is added, found by name, and filtered out by a label', async ({ app }) => {
  const { page } = app
  await app.logIn('main', 'admin')
  await app.open('/pages/index?name=kefu')
  await press(app, '新增客户')
  await fill(app, '姓名', '沈星河')
  await fill(app, '手机号', '13900001234')
  await tap(app, '省市区')
  // Province, city and district are picked in this order, one level after another.
  for (const name of ['江苏省', '苏州市', '昆山市']) await page.getByRole('option', { name }).click()
  await press(app, '保存')
  await reads(app, '沈星河')

  await press(app, '卖家标签')
  await page.getByRole('dialog').getByText('宝妈').click()
  await press(app, '确定')
  // The new customer has no label and must drop out, while one who has it stays.
  await page.getByText('沈星河').waitFor({ state: 'detached' })
  await reads(app, '赵老师')

  await press(app, '筛选')
  await press(app, '重置')
  await page.getByPlaceholder('搜索联系人/手机号').fill('沈')
  await page.keyboard.press('Enter')
  await page.getByText('赵老师').waitFor({ state: 'detached' })
  // The whole request is compared, so a label left over from the reset filter would fail here.
  expect((await sentTo(app, '/api/customer/list')).at(-1)).toEqual({ page: '1', num: '20', name: '沈' })
  await tap(app, '沈星河')
  await reads(app, '江苏省苏州市昆山市')
})

test("a customer's labels, fields and records are edited", async ({ app }) => {
  const { page } = app
  await app.logIn('main', 'admin')
  await app.open('/pages_sub/me/relation/customer?id=500101')
  await tap(app, '卖家标签')
  await press(app, '移除宝妈')
  await press(app, '待回访')
  await fill(app, '添加标签', '爱喝茶')
  await press(app, '保存')
  const labels = page.getByRole('button', { name: /^卖家标签/ })
  await expect.poll(() => labels.textContent()).toMatch(/老客户.*价格敏感\s*待回访\s*爱喝茶/)

  await press(app, '编辑其它信息')
  await fill(app, '职业', '设计师')
  await press(app, '省市区 浙江省杭州市西湖区')
  // Only the district is picked; province and city stay as they were.
  await page.getByRole('option', { name: '滨江区' }).click()
  await press(app, '提交')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await reads(app, '设计师')
  await reads(app, '浙江省杭州市滨江区')

  await page.getByRole('tab', { name: '记录' }).click()
  await press(app, '添加记录')
  await press(app, '提交')
  // The empty record is refused and the form stays open for the next try.
  await reads(app, '请填写记录')
  await fill(app, '记录', '下周二送样品')
  await press(app, '提交')
  await page.getByRole('listitem').getByText('下周二送样品').waitFor()
})
