import type { App } from './phone'

export const tap = ({ page }: App, name: string) =>
  page.getByText(name).filter({ visible: true }).last().click()
export const press = ({ page }: App, name: string) =>
  page.getByRole('button', { name, exact: true }).last().click()
export const fill = ({ page }: App, name: string, text: string) =>
  page.getByRole('textbox', { name }).fill(text)
export const reads = ({ page }: App, text: string) => page.getByText(text).first().waitFor()
export const typePassword = ({ page }: App, digits = '123456') =>
  page.getByLabel('支付密码', { exact: true }).fill(digits)

/** The parameters of each call to a path so far. */
export const sentTo = async ({ calls }: App, path: string) =>
  (await calls()).filter((call) => call.path === path).map(({ params }) => params)

/** Answers the picker that a tap on the button opens with a picture. */
export async function uploadTo({ page }: App, name: string, file = 'public/static/image/me/avatar.png') {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name }).click()
  await (await chooser).setFiles(file)
}
