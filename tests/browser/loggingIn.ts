import type { Page } from 'playwright-core'
import { expect } from './app'

/** On the login page, by default as the main user. */
export async function logInByCode(page: Page, phone = '13800138001') {
  await page.getByText('使用手机号登录').click()
  await page.getByPlaceholder('输入手机号').fill(phone)
  const asked = page.waitForResponse(/send\/captcha/)
  await page.getByText('获取验证码').click()
  expect(await (await asked).json()).toMatchObject({ code: 0 })
  await page.getByText(/^\d+s$/).waitFor()
  await page.getByPlaceholder('输入验证码').fill('888888')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

/** On the login page of a company for employees. */
export async function logInByPassword(page: Page, account = '13800138001') {
  await page.getByPlaceholder('输入帐号').fill(account)
  await page.getByPlaceholder('输入密码').fill('velmora1')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

/** On the login page, as somebody whom WeChat has signed in. */
export async function bindPhone(page: Page, phone: string) {
  await page.getByPlaceholder('输入手机号').fill(phone)
  await page.getByText('获取验证码').click()
  await page.getByText(/^\d+s$/).waitFor()
  await page.getByPlaceholder('输入验证码').fill('888888')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '绑定手机号', exact: true }).click()
}
