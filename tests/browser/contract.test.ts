import { test } from './app'
import { reads, tap } from './hands'

test('a promotion contract is applied for, reviewed and signed', async ({ app }) => {
  const { page } = app
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const outside = (name: string) => page.frameLocator('iframe').getByRole('button', { name }).click()
  async function openTab(name: string) {
    await app.open('/pages_sub/account/employed_certification')
    await page.getByRole('tab', { name }).click()
  }
  await app.logIn()
  await openTab('推广合同')
  await tap(app, '推广合同签订')
  await page.getByText('个人认证').click()
  const listed = page.waitForResponse(
    async (answer) => /apply_contract/.test(answer.url()) && /applyId/.test(await answer.text()),
  )
  await tap(app, '确定')
  const answer = await listed
  const [{ applyId }] = (await answer.json()).data
  await page.request.post(new URL(`/dev/provider/${applyId}`, answer.url()).href, {
    form: { outcome: 'accepted' },
  })

  await openTab('推广合同')
  await press('实名')
  await outside('完成实名')
  await openTab('待签')
  await press('签约')
  await outside('同意并签署')
  await openTab('已签')
  await reads(app, '推广合同（')
})
