import { expect, test } from './app'
import { reads, sentTo, tap } from './hands'

test('a rejected applicant fills the form again and waits for the review', async ({ app }) => {
  const { page } = app
  await app.logIn(2022, 'dealer')
  await app.open('/pages_sub/agent/index')
  await tap(app, '重新填写')
  await page.getByRole('button', { name: '选择级别' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByLabel('姓名').fill('钱多多')
  await page.getByLabel('身份证号').fill('33010619930520121X')
  await page.getByRole('button', { name: '省市区' }).click()
  for (const name of ['江苏省', '苏州市', '昆山市']) await page.getByRole('option', { name }).click()
  await tap(app, '提交')
  await reads(app, '申请已提交，请等待审核')
  const sent = JSON.stringify(await sentTo(app, '/api/agent/apply'))
  for (const value of ['男', '昆山市']) expect(sent).toContain(value)
})

test('a rejection needs its reason', async ({ app }) => {
  await app.logIn(2001, 'dealer')
  await app.open('/pages_sub/agent/audit_detail?id=202100')
  await tap(app, '拒绝')
  await tap(app, '确认')
  await reads(app, '请输入拒绝理由')
  await app.page.getByPlaceholder('请填写拒绝的理由').fill('资料不全')
  await tap(app, '确认')
  await reads(app, '审核不通过')
})
