import { expect, test } from './app'

test('a login by code leads back to the page that asked for it, with its query', async ({ app }) => {
  const { page } = app
  const asked = `/pages_sub/login/change?note=${encodeURIComponent('a&b=c')}`
  await app.open(`/pages/login/index?reback=${encodeURIComponent(asked)}`)
  await page.getByText('使用手机号登录').click()
  await page.getByPlaceholder('输入手机号').fill('13800138001')
  await page.getByText('获取验证码').click()
  await page.getByText('59s').waitFor()
  await page.getByPlaceholder('输入验证码').fill('888888')
  await page.getByRole('checkbox').click({ position: { x: 8, y: 20 } })
  await page.getByRole('button', { name: '登录', exact: true }).click()

  await page.getByText('138****8001').waitFor()
  expect(page.url()).toContain(`#${asked}`)
  const calls = await app.calls()
  expect(calls.filter(({ path }) => path === '/api/wx_app/login')).toHaveLength(1)
})
