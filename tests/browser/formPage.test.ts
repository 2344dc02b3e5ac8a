/*
 * Walks through the form page as a member of staff, once for a visit and once for a customer. The
 * first test meets the form's refusals, corrects them, and follows the record through its list and
 * detail into an edit. The second fills fields by other means than typing. Both check the body of
 * the save request.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap } from './hands'

const STAFF = { company: 'admin', user: 5001 } as const

test('a visit is refused, put right, saved, found in its list and edited', async ({ app }) => {
  const { page } = app
  const field = (key: string) => page.locator(`[data-field=${key}]`)
  // The two `auto_` parameters preset the customer, and the phone number is filled in from it
  // without typing.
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
  // A click lands in the middle of the slider, hence the intent of 50 in the saved body.
  await field('intent').getByRole('slider').click()
  await press(app, '提交')
  await reads(app, '电话拜访不能赠送样品')
  await press(app, '知道了')
  // The refusal came from two fields together, a visit by phone and one sample. Changing the way
  // of visiting is enough, and the sample stays.
  await page.getByRole('radio', { name: '到店' }).click()

  await press(app, '拜访结果 请选择')
  await tap(app, '无意向')
  await press(app, '确定')
  await fill(app, '无意向原因', '库存还多')
  // A result without interest asks for a reason and takes the date of the next visit off the form.
  await field('nextAt').waitFor({ state: 'detached' })
  // The second click must not save the visit twice: `again` below has to be empty.
  await page.getByRole('button', { name: '提交', exact: true }).dblclick()

  await page.locator('[data-route="pages_third/form/list"]').getByText('冬季订货会').click()
  await reads(app, '库存还多')
  const [saved, ...again] = await sentTo(app, '/api/form/record/save')
  expect(again).toEqual([])
  expect(saved?.fieldData).toMatchObject({ intent: 50, samples: 1 })

  await page.getByRole('button', { name: '更多' }).last().click()
  await tap(app, '修改')
  await fill(app, '拜访主题', '春季订货会')
  await press(app, '保存')
  await page.locator('[data-route="pages_third/form/detail"]').getByText('春季订货会').waitFor()
  const [edited] = await sentTo(app, '/api/form/record/edit')
  const { phone, trade, customer, ...kept } = (saved?.fieldData ?? {}) as Record<string, unknown>
  expect(edited?.fieldData).toMatchObject({ ...kept, subject: '春季订货会' })
})

test('a customer is read from a licence, scanned, placed and pictured', async ({ app }) => {
  const { page } = app
  const field = (key: string) => page.locator(`[data-field=${key}]`)
  async function upload(key: string) {
    // The wait starts before the click, or the event could pass unheard.
    const chooser = page.waitForEvent('filechooser')
    await field(key).getByLabel('添加图片').click()
    await (await chooser).setFiles('public/static/image/me/avatar.png')
  }
  await app.open('/pages_third/form/layout?formId=1001', STAFF)
  await upload('license')
  await expect.poll(() => field('name').getByRole('textbox').inputValue()).not.toBe('')
  await upload('idBack')
  await field('idExpires')
    .getByText(/^\d{4}-\d\d-\d\d$/)
    .waitFor()

  await field('creditCode').getByLabel('扫码', { exact: true }).click()
  await fill(app, '手动输入编码', '91330106MA2XYZ')
  await press(app, '确定')

  await fill(app, '联系人', '错字')
  await press(app, '清除')
  // Types without a click into the box, so clearing must leave the focus there.
  await page.keyboard.type('周敏')

  await press(app, '所在地区 请选择')
  for (const name of ['浙江省', '杭州市']) await tap(app, name)
  await tap(app, '西湖区')

  for (const count of [1, 2, 3]) {
    await upload('photos')
    await reads(app, `(${count}/3)`)
  }
  expect(await field('photos').getByLabel('添加图片').count()).toBe(0)
  // Holding for 900 ms asks about deletion instead of opening the picture. Of three photos, two
  // are saved.
  await field('photos').getByLabel('查看图片').first().click({ delay: 900 })
  await reads(app, '确定删除吗？')
  await press(app, '确定')

  await press(app, '提交')
  await reads(app, '已提交')
  const [saved] = await sentTo(app, '/api/form/record/save')
  expect(saved?.fieldData).toMatchObject({
    contact: '周敏',
    creditCode: '91330106MA2XYZ',
    area: ['浙江省', '杭州市', '西湖区'],
    photos: [expect.any(String), expect.any(String)],
  })
})
