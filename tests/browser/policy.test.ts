import { test } from './app'
import { reads } from './hands'

const dealer = { company: 'dealer', user: 'main' } as const

test('shares are chosen, and a gift is exchanged through checkout', async ({ app }) => {
  const { page } = app
  const tap = (name: string | RegExp) => page.getByRole('button', { name }).last().click()
  await app.open('/pages_third/active/index?id=601', dealer)
  await tap('选档')
  await page.getByRole('button', { name: '增加' }).first().click()
  await tap('确定')
  await reads(app, '是否选定1个A档')
  await tap('确认')
  await reads(app, '档位 A')

  await tap(/礼品/)
  await tap('选择礼品')
  await tap('确定')
  await tap('立即兑换')
  await reads(app, '线上支付')
})
