import { reads } from './hands'
import type { App, Visitor } from './phone'

/** From a goods' page to the checkout, by default as the main user. */
export async function buyNow(app: App, visitor: Visitor, goodsId: number, spec?: string) {
  await app.open(`/pages/goods/detail?goods_id=${goodsId}`, { user: 'main', ...visitor })
  await buyShown(app, spec)
}

/** From the goods' page that is open. */
export async function buyShown(app: App, spec?: string) {
  await app.page.locator('button', { hasText: /立即购买|自购/ }).click()
  const chooser = app.page.getByRole('dialog')
  if (spec) await chooser.getByText(spec).last().click()
  await chooser.getByRole('button', { name: '立即下单' }).click()
  await priced(app)
}

/** Until the checkout has its price, it takes no order. */
export async function priced(app: App) {
  await reads(app, '线上支付')
  await app.page.locator('.bar-total').last().and(app.page.locator(':not(.pending)')).waitFor()
}

/** Leaves just that way ticked in the payment sheet. */
export async function chooseWay({ page }: App, way: string) {
  const row = page.getByRole('checkbox', { name: way }).first()
  await row.waitFor()
  for (const ticked of await page.getByRole('checkbox', { checked: true }).all()) await ticked.click()
  await row.click()
}
