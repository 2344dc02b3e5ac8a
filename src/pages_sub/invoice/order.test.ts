/*
 * Taps orders of the platform and of a supplier on the order page and checks the one body that
 * goes to the invoice check. Numbers and amounts derive from the order ids, so the expected sum
 * can be told from the orders kept.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { InvoiceOrder } from '@/common/api/invoice'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Orders from './order.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const order = (id: number, more?: Partial<InvoiceOrder>): InvoiceOrder => ({
  order_id: id,
  order_no: `N${id}`,
  t_created: '2025-03-08',
  amt_invoice: id * 100,
  is_independ_invoice: 0,
  ...more,
})

test('one invoice has one issuer: that of the order tapped last', async () => {
  const supplier = { is_independ_invoice: 1, supplier_id: 9, supplier_name: '供应商' }
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/invoice/list': { data: [order(1), order(2, supplier), order(3, supplier)] },
      '/api/invoice/create/check': {},
    },
  })
  mountComponent(Orders, services, { url: '/pages_sub/invoice/order' })
  await pass()
  for (const text of ['N1', 'N3', 'N2', '下一步']) await tapText(text)
  // Tapping N3 of the supplier drops N1 of the platform, and N2 joins N3: 200 + 300 = 500. The
  // list keeps the order of the page, not that of the taps.
  expect(sentTo('/api/invoice/create/check')).toMatchObject([
    { isIndependInvoice: 1, amtInvoice: 500, list: [{ orderId: 2 }, { orderId: 3 }] },
  ])
})
