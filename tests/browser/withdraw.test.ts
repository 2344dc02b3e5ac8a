import { expect, test } from './app'
import { reads, tap } from './hands'

test('a withdrawal is refused outside its limits, then made with its fee', async ({ app }) => {
  await app.logIn()
  await app.open('/pages_sub/account/withdraw?type=0')
  for (const [amount, answer] of [
    ['9.99', '最低可提现10元'],
    ['99999', '最多可提现'],
    ['19.99', '0.12元'],
  ] as const) {
    await app.page.getByLabel('本次提现金额').fill(amount)
    await tap(app, '立即提现')
    await reads(app, answer)
  }
  await tap(app, '确定')
  await reads(app, '申请成功')
  const sent = (await app.calls()).filter(({ path }) => path === '/api/bank/new/cash_out')
  expect(sent.map(({ params }) => params.amtAccount)).toEqual(['1999'])
})

test('a card is bound for quick pay, with its bank looked up', async ({ app }) => {
  await app.logIn()
  await app.open('/pages_four/member/bind_card?t=4')
  const typed = {
    真实姓名: '林晓晴',
    身份证号: '330106199305200021',
    银行卡号: '6228480402560001',
    手机号码: '13800138001',
    验证码: '888888',
  }
  for (const [name, value] of Object.entries(typed)) await app.page.getByRole('textbox', { name }).fill(value)
  await expect
    .poll(() => app.page.getByRole('textbox', { name: '开户行' }).inputValue(), { timeout: 10_000 })
    .toBe('中国农业银行')
  await tap(app, '获取验证码')
  await reads(app, '获取验证码成功')
  await tap(app, '确认绑定')
  await tap(app, '确定')
  await reads(app, '成功绑定银行卡')
})
