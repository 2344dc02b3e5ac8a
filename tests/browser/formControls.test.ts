/*
 * Fills in record forms whose fields open pages of their own: a relation chooser, a cascader and
 * an attachment page. The tests open a form by its address, work its fields by their keys, then
 * save and compare the request body with what was chosen. Texts on the screen show that a step was
 * taken, and the body shows what it came to. Two of the tests reload while such a page lies over
 * the form, so both must come back with what was entered.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap, uploadTo } from './hands'
import type { App } from './phone'

const CLAIM = '/pages_third/form/layout?formId=1003&recordId=100302'
const field = ({ page }: App, key: string) => page.locator(`[data-field="${key}"]`)
const pageOf = ({ page }: App, name: string) => page.locator(`[data-route="pages_third/form/${name}"]`)

async function open(app: App, address: string) {
  await app.open(address, { company: 'admin', user: 'main' })
}

async function choose(app: App, ...titles: string[]) {
  const chooser = pageOf(app, 'relation')
  for (const title of titles) await chooser.getByText(title).first().click()
  await press(app, '确认')
  await chooser.waitFor({ state: 'detached' })
}

/**
 * Waits for the notice before it reads the calls, as the request may not be out sooner. It takes
 * the first edit call, so a second save in one test would return the first body.
 */
async function save(app: App) {
  await press(app, '保存')
  await reads(app, '已提交')
  const [body] = await sentTo(app, '/api/form/record/edit')
  return body?.fieldData as Record<string, unknown>
}

test('a customer is found by a filter, its visits follow, and a new line gets its own choices', async ({
  app,
}) => {
  const { page } = app
  await open(app, CLAIM)
  await field(app, 'visits').getByText('选择拜访').click()
  await reads(app, '请先选择：相关客户')

  await field(app, 'customer').getByText('请选择').click()
  await press(app, '确认')
  await reads(app, '请选择一条数据')
  await press(app, '筛选')
  // The button's name holds its present value, and `press` matches the whole name, so this finds
  // the row while nothing is chosen.
  await press(app, '所属行业 请选择')
  await press(app, '零售的下一层')
  await press(app, '家居生活馆')
  await pageOf(app, 'cascader').waitFor({ state: 'detached' })
  await press(app, '查询')
  // This record is outside the chosen trade, so its going shows that the filtered list has
  // arrived.
  await page.getByText('西溪云栖酒店').waitFor({ state: 'detached' })
  await press(app, '关闭')
  // A customer field holds one record: the second title replaces the first, and tapping it again
  // doesn't clear it. That leaves 100101 in the saved body.
  await choose(app, '木言家居', '杭州拾光家居生活馆', '杭州拾光家居生活馆')

  await field(app, 'visits').getByText('选择拜访').click()
  await choose(app, '秋季新品推介', '节日团购洽谈')
  await field(app, 'visits').getByRole('button', { name: '删除' }).first().click()
  await press(app, '确定')

  await tap(app, '新增一行')
  await press(app, '保存')
  await reads(app, '费用类型不能为空')
  await field(app, 'kind').getByText('请选择').click()
  await press(app, '确定')
  await fill(app, '金额', '1200')
  await field(app, 'payer').getByRole('button').last().click()
  await press(app, '财务部')
  await field(app, 'guest').getByText('请选择').click()
  await choose(app, '兰亭小筑')
  await press(app, '保存')
  await page.getByRole('row', { name: /交通.*1,200.00.*财务部.*兰亭小筑/ }).waitFor()
  // The form has a button 保存 too. While the dialog is still there, `press`, which takes the last
  // match, could hit the wrong one.
  await page.getByRole('dialog').waitFor({ state: 'hidden' })

  expect(await save(app)).toMatchObject({
    customer: [{ recordId: '100101' }],
    visits: [{ recordId: '100206' }],
    lines: [{ kind: 'gift' }, { kind: 'fare', guest: [{ recordId: '100108', titleKeyValue: 'name' }] }],
  })
})

test('a line is chosen in the sheet, past its first page', async ({ app }) => {
  const { page } = app
  await open(app, '/pages_third/form/layout?formId=1002&recordId=100201')
  await field(app, 'referrer').getByText('鲁建平 · 绍兴水乡人家民宿').click()
  expect(await page.getByRole('button', { name: '越城好邻居便利店' }).isDisabled()).toBe(true)
  // Scrolling the loader into view fetches the next page, which holds the entry tapped below.
  await page.getByText('加载下一页').scrollIntoViewIfNeeded()
  await tap(app, '高翔 · 古荡生鲜超市')
  await press(app, '确认')
  expect((await save(app)).referrer).toMatchObject([{ recordId: '100116' }])
})

test('two attachment fields keep their own files, and one that is taken out goes with the save', async ({
  app,
}) => {
  await open(app, CLAIM)
  // The count is what the page must list after the upload. Invoices come first: if the two fields
  // shared their files, the first upload to papers would already show 2.
  for (const [key, count] of [
    ['invoices', 1],
    ['papers', 1],
    ['papers', 2],
  ] as const) {
    await field(app, key).getByText('上传附件').click()
    await press(app, '添加')
    await uploadTo(app, '上传图片')
    await expect.poll(() => pageOf(app, 'attach').getByRole('listitem').count()).toBe(count)
    await app.page.goBack()
    await field(app, key).getByText(`${count}个附件`).waitFor()
  }
  await field(app, 'papers').getByText('上传附件').click()
  await press(app, '选择')
  await pageOf(app, 'attach').getByRole('listitem').first().click()
  await press(app, '删除')
  await press(app, '确定')
  await expect.poll(() => pageOf(app, 'attach').getByRole('listitem').count()).toBe(1)
  await app.page.goBack()
  await field(app, 'papers').getByText('1个附件').waitFor()
  // Taking a file out asks the server for nothing yet. The delete call comes with the save.
  expect(await sentTo(app, '/api/object/delete')).toEqual([])
  const upload = (nth: number) => ({ url: expect.stringContaining(`/media/file/${nth}`) })
  const { invoices, papers } = await save(app)
  // Uploads are numbered from 0: invoices got 0, papers 1 and 2. The first of the papers was
  // removed, so 2 is left. `toMatchObject` also compares the lengths of arrays.
  expect([invoices, papers]).toMatchObject([[upload(0)], [upload(2)]])
  await expect.poll(() => sentTo(app, '/api/object/delete')).toHaveLength(1)
})

test('a claim finds what was entered, chosen and uploaded while the phone had dropped it', async ({
  app,
}) => {
  const { page } = app
  await open(app, CLAIM)
  await fill(app, '出差天数', '7')
  await field(app, 'invoices').getByText('上传附件').click()
  await press(app, '添加')
  await uploadTo(app, '上传图片')
  await expect.poll(() => pageOf(app, 'attach').getByRole('listitem').count()).toBe(1)
  // The reload drops the form underneath as well, so going back has to restore it together with
  // the file just uploaded.
  await page.reload()
  await pageOf(app, 'attach').getByRole('listitem').waitFor()
  await page.goBack()
  await field(app, 'invoices').getByText('1个附件').waitFor()

  await field(app, 'customer').getByText('请选择').click()
  await pageOf(app, 'relation').getByText('木言家居').waitFor()
  await page.reload()
  await choose(app, '木言家居')
  await field(app, 'customer').getByText('木言家居').waitFor()

  await tap(app, '新增一行')
  await fill(app, '金额', '1200')
  await field(app, 'payer').getByRole('button').last().click()
  await page.reload()
  await press(app, '财务部')
  await field(app, 'payer').getByText('财务部').waitFor()
  await field(app, 'kind').getByText('请选择').click()
  await press(app, '确定')
  await press(app, '保存')
  await page.getByRole('row', { name: /交通.*1,200.00.*财务部/ }).waitFor()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })

  // The allowance is never typed: it follows from the 7 days, at 80 a day. The amount is sent as
  // typed, '1200', though the row shows 1,200.00.
  expect(await save(app)).toMatchObject({
    days: '7',
    allowance: 560,
    customer: [{ recordId: '100107' }],
    lines: [{ kind: 'gift' }, { kind: 'fare', amount: '1200' }],
    invoices: [{}],
  })
})

test('a new customer is added from the chooser, with a choice of its own, while the phone drops all pages', async ({
  app,
}) => {
  await open(app, '/pages_third/form/layout?formId=1002&recordId=100201')
  await fill(app, '拜访主题', '开业走访')
  await field(app, 'customer').getByRole('button').last().click()
  await press(app, '新建客户')
  await fill(app, '客户名称', '城北新店')
  await fill(app, '联系人', '周敏')
  await field(app, 'trade').getByRole('button').last().click()
  await pageOf(app, 'cascader').getByText('企业团购').waitFor()
  // Four pages are stacked here: the visit, the chooser, the new customer's form and the cascader.
  // The choice must still find its way to the third, and the subject typed in the first must
  // survive.
  await app.page.reload()
  await press(app, '企业团购')
  await field(app, 'trade').getByText('企业团购').waitFor()
  await press(app, '提交')

  await choose(app, '城北新店')
  await field(app, 'customer').getByText('城北新店').waitFor()
  const [added] = await sentTo(app, '/api/form/record/save')
  expect(added?.fieldData).toMatchObject({
    name: '城北新店',
    contact: '周敏',
    trade: [{ label: '企业团购' }],
  })
  expect(await save(app)).toMatchObject({
    subject: '开业走访',
    customer: [{ fieldData: { name: '城北新店' } }],
  })
})
