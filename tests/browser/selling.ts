import { expect } from 'vitest'
import { fill, press, reads, showCode, uploadTo } from './hands'
import type { App } from './phone'

/** The page that slides away has the same button as the form below it. */
export async function returnToForm(app: App) {
  await press(app, '确认')
  await app.page.getByRole('switch', { name: '多规格' }).waitFor()
  await expect.poll(() => app.page.getByRole('button', { name: '确认' }).count()).toBe(1)
}

/** Every page of the form for a goods of the agent company: one spec of 1.5 kg, sent by express. */
export async function fillGoods(app: App, goods: { name: string; price: string; stock: string }) {
  const { page } = app
  await fill(app, '商品名称', goods.name)
  await press(app, '商品分类 请选择')
  await page.getByRole('radio', { name: '伴手礼' }).click()
  await returnToForm(app)
  await fill(app, '规格名', '六块装')
  await fill(app, '价格', goods.price)
  await fill(app, '库存', goods.stock)
  await uploadTo(app, '添加商品图片')
  await page.getByRole('button', { name: '查看图片' }).waitFor()
  await press(app, '商品详情 请添加')
  await uploadTo(app, '添加详情图片')
  await page.getByRole('button', { name: '添加详情图片' }).getByText('1/9').waitFor()
  await returnToForm(app)
  await press(app, '配送方式 请设置')
  await page.getByRole('checkbox', { name: '物流配送' }).click()
  await press(app, '请选择运费模板')
  await press(app, '确定')
  await reads(app, '普通快递')
  await returnToForm(app)
  await fill(app, '重量', '1.5')
}

/** Opens the scanner with a button and types the code in place of the camera. */
export async function scan(app: App, button: string, text: string) {
  await app.page.locator('button:not([aria-busy="true"])', { hasText: button }).last().click()
  await showCode(app, text)
}
