import { expect, test } from './app'
import { fill, press, reads, sentTo, tap } from './hands'

const STAFF = { company: 'admin', user: 5001 } as const

test('a visit is refused, put right, saved, found in its list and edited', async ({ app }) => {
  const { page } = app
  const field = (key: string) => page.locator(`[data-field=${key}]`)
  await app.open('/pages_third/form/layout?formId=1002&auto_key=customer&auto_val=100101', STAFF)
  await field('phone')
    .getByText(/^1\d{10}$/)
    .waitFor()
  await press(app, '提交')
  await reads(app, '拜访主题不能为空')

  await fill(app, '拜访主题', '冬季订货会')
  await press(app, '拜访日期 请选择')
  await press(app, '确定')
  await page.getByRole('radio', { name: '电话' }).click()
  await field('samples').getByLabel('增加').click()
  await press(app, '提交')
  await reads(app, '电话拜访不能赠送样品')
  await press(app, '知道了')
  await page.getByRole('radio', { name: '到店' }).click()

  await press(app, '拜访结果 请选择')
  await tap(app, '无意向')
  await press(app, '确定')
  await fill(app, '无意向原因', '库存还多')
  await field('nextAt').waitFor({ state: 'detached' })
  await page.getByRole('button', { name: '提交', exact: true }).dblclick()

  await page.locator('[data-route="pages_third/form/list"]').getByText('冬季订货会').click()
  await reads(app, '库存还多')
  const [saved, ...again] = await sentTo(app, '/api/form/record/save')
  expect(again).toEqual([])

  await page.getByRole('button', { name: '更多' }).last().click()
  await tap(app, '修改')
  await fill(app, '拜访主题', '春季订货会')
  await press(app, '保存')
  await page.locator('[data-route="pages_third/form/detail"]').getByText('春季订货会').waitFor()
  const [edited] = await sentTo(app, '/api/form/record/edit')
  const { phone, customer, ...kept } = (saved?.fieldData ?? {}) as Record<string, unknown>
  expect(edited?.fieldData).toMatchObject({ ...kept, subject: '春季订货会' })
})
