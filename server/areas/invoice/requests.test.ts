// @vitest-environment node
import { expect, test } from 'vitest'
import type { InvoiceOrder } from '@/common/api/invoice'
import { sum } from '../../model/amounts'
import { findOrder, refundOrder } from '../../model/orders'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import { SAMPLE_TITLE } from './titles'

const TAKEN = '部分订单已开票或不可开票，请刷新后重试'

test("an order is invoiced once, to its buyer, by one issuer, and for what it's still worth", () => {
  const buyer = { ...openPlace(), userId: 1001 }
  const offered = (issuer: number) =>
    callAs(buyer, 'GET /api/invoice/list', {})
      .filter((one) => one.is_independ_invoice === issuer)
      .slice(0, 1)
  const ask = (orders: InvoiceOrder[], user = buyer) =>
    refusalOf(() =>
      callAs(user, 'POST /api/invoice/new/create', {
        ...SAMPLE_TITLE,
        title_type: 'company',
        invoice_type: '电子发票',
        amt_invoice: sum(orders, ({ amt_invoice }) => amt_invoice),
        is_independ_invoice: 1,
        list: orders.map((one) => ({ ...one, supplier_id: one.supplier_id ?? '' })),
      }),
    )
  const before = offered(1)
  expect(ask([...before, ...offered(0)])).toBe('不同开票方的订单不能合并开票')
  expect(ask([...before, ...before])).toBe(TAKEN)
  expect(ask(before, { ...buyer, userId: 1008 })).toBe(TAKEN)

  refundOrder(buyer, findOrder(buyer, Number(before[0]?.order_id)), { amount: 101 })
  expect(ask(before)).toBe('开票金额有变化，请刷新后重试')
  const after = offered(1)
  expect(ask(after)).toBeUndefined()
  expect(ask(after)).toBe(TAKEN)
})

test("nobody reads or changes another's invoices and titles", () => {
  const stranger = { ...openPlace(), userId: 1008 }
  const attempts = [
    () => callAs(stranger, 'GET /api/invoice/detail', { invoice_id: 1 }),
    () => callAs(stranger, 'GET /api/invoice/title/detail', { title_id: 1 }),
    () => callAs(stranger, 'POST /api/invoice/title/update', { ...SAMPLE_TITLE, is_default: 1, title_id: 1 }),
    () => callAs(stranger, 'POST /api/invoice/title/delete', { title_id: 1 }),
  ]
  for (const attempt of attempts) expect(refusalOf(attempt)).toContain('不存在')
})
