/*
 * Two runs through certification and contracts. In the first, a person applies for a promotion
 * contract, which then moves from tab to tab as the provider and the outside page in the iframe
 * report their results to the server. In the second, a company is certified from its pictures and
 * is then offered as the applicant.
 */
import { expect, test } from './app'
import { reads, sentTo, tap } from './hands'
import type { App } from './phone'

/** Presses a button of the outside page, and waits until the server has heard of it. */
const outside = ({ page }: App, name: string) =>
  Promise.all([
    page.waitForResponse((answer) => answer.request().method() === 'POST' && answer.url().includes('/dev/')),
    page.frameLocator('iframe').getByRole('button', { name }).click(),
  ])

test('a promotion contract is applied for, reviewed and signed', async ({ app }) => {
  const { page } = app
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  // Opens the page anew each time, since the contract's state is changed from outside it.
  async function openTab(name: string) {
    await app.open('/pages_sub/account/employed_certification')
    await page.getByRole('tab', { name }).click()
  }
  await app.logIn()
  await openTab('推广合同')
  await tap(app, '推广合同签订')
  await page.getByText('个人认证').click()
  // The wait starts before the tap, so that a quick answer isn't missed. The body is read too,
  // because an `apply_contract` answer without an `applyId` is of no use below.
  const listed = page.waitForResponse(
    async (answer) => /apply_contract/.test(answer.url()) && /applyId/.test(await answer.text()),
  )
  await tap(app, '确定')
  const answer = await listed
  const [{ applyId }] = (await answer.json()).data
  // The verdict goes straight to the server that gave the answer: `new URL` takes the origin from
  // that answer's address.
  await page.request.post(new URL(`/dev/provider/${applyId}`, answer.url()).href, {
    form: { outcome: 'accepted' },
  })

  await openTab('推广合同')
  await press('实名')
  await outside(app, '完成实名')
  await openTab('待签')
  await press('签约')
  await outside(app, '同意并签署')
  await openTab('已签')
  await reads(app, '推广合同（')
  // No frame shows a PDF, and not every browser does.
  const [paper] = await Promise.all([
    page.waitForEvent('popup'),
    page.context().waitForEvent('request', (request) => request.url().endsWith('.pdf')),
    tap(app, '查看'),
  ])
  // The paper's window must have no handle on the app's window.
  expect(await paper.evaluate('opener')).toBeNull()
})

test('a company is certified from its pictures, and applies with that subject', async ({ app }) => {
  const { page } = app
  async function upload(slot: string, file: string) {
    const place = page.locator('.slot', { hasText: slot })
    const chooser = page.waitForEvent('filechooser')
    await place.getByRole('button').click()
    await (await chooser).setFiles(file)
    // The delete button marks the slot as filled, so the next upload starts after this one.
    await place.getByRole('button', { name: '删除' }).waitFor()
  }
  const picture = 'public/static/image/me/avatar.png'
  await app.open('/pages_sub/account/employed_certification', { user: 1004 })
  // Set before the uploads, so that the licence is read as empty and the form is refused although
  // the pictures are there.
  await app.setFaults({ path: '/api/e_contract/business_license/ocr', kind: 'empty' })
  for (const slot of ['营业执照', '正面', '反面', '手持']) await upload(slot, picture)
  await page.getByLabel('手机号').fill('13800138004')
  await page.getByRole('button', { name: '提交' }).click()
  await reads(app, '请上传有效营业执照')

  await app.setFaults()
  await page.getByRole('button', { name: '删除' }).first().click()
  // With the fault lifted, a fresh upload is what gets the licence read again.
  await upload('营业执照', picture)
  await expect.poll(() => page.getByLabel('法人代表姓名').inputValue()).toBe('陈志远')
  await page.getByRole('button', { name: '提交' }).dblclick()
  await outside(app, '完成认证')
  // One entry in spite of the double click, with the phone sent as a number.
  expect(await sentTo(app, '/api/e_contract/company/auth')).toMatchObject([
    { bylaws: '', companyName: '杭州青禾商贸有限公司', idcard: '330106198803120018', phone: 13800138004 },
  ])

  await app.open('/pages_sub/account/employed_certification')
  await page.getByRole('tab', { name: '推广合同' }).click()
  await tap(app, '推广合同签订')
  await tap(app, '杭州青禾')
  await tap(app, '确定')
  await reads(app, '申请人：杭州青禾')
  await page.getByRole('tab', { name: '合同列表' }).click()
  await tap(app, '实名认证')
  await reads(app, '当前已认证的公司主体')
  await tap(app, '认证其他公司')
  await reads(app, '上传公司章程')
})
