import type { App } from './phone'

export const tap = ({ page }: App, name: string) =>
  page.getByText(name).filter({ visible: true }).last().click()
export const reads = ({ page }: App, text: string) => page.getByText(text).first().waitFor()
export const typePassword = ({ page }: App, digits = '123456') =>
  page.getByLabel('支付密码', { exact: true }).fill(digits)

/** The parameters of each call to a path so far. */
export const sentTo = async ({ calls }: App, path: string) =>
  (await calls()).filter((call) => call.path === path).map(({ params }) => params)
