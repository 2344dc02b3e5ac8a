import type { InvoiceOrder, InvoiceRules } from '@/common/api/invoice'
import type { ValidationRule } from '@/common/method'
import { isOff, isSameId } from '@/common/method/record'

/** Storage keys: the orders on their way to the request page, and the word that the request was made. */
export const CHOSEN_ORDERS = 'checkList'
export const ORDERS_CHANGED = 'ticketRefresh'

export const BUILT_IN_RULES: InvoiceRules = [
  {
    t: '1、订单开票的条件：',
    c: [
      { t: '1）订单完结后才可申请开发票；' },
      { t: '2）除跨境商品外的支持开发票；' },
      { t: '3）订单除邮费部分的金额可开发票。' },
    ],
  },
  { t: '2、仅支持1年内的订单开发票；' },
  { t: '3、我们开具经主管税务机关批准的增值税电子发票，如需纸质发票的，可自行打印电子发票PDF文件。' },
]

const needed = (msg: string): ValidationRule[] => [{ required: true, msg }]
const company = needed('请输入公司名称')
const identifier = needed('请输入纳税人识别号')
const anyEmail = needed('请输入邮箱地址')
const email = [...anyEmail, { regexp: 'testEmail', msg: '邮箱地址格式不正确' }]

export const TITLE_RULES = { company, identifier, email }

export const REQUEST_RULES = {
  company: { company, identifier, email: anyEmail },
  personal: { person: needed('请输入准确的抬头名称'), email },
}

export interface InvoiceIssuerGroup {
  name?: string
  /** The supplier; none for the platform. */
  sid?: InvoiceOrder['supplier_id']
  list: InvoiceOrder[]
}

/** The platform first, then the suppliers as their first orders stand. */
export function groupByIssuer(orders: InvoiceOrder[]): InvoiceIssuerGroup[] {
  const own: InvoiceIssuerGroup = { name: '平台开票', list: [] }
  const suppliers: InvoiceIssuerGroup[] = []
  for (const order of orders) {
    const { is_independ_invoice, supplier_id: sid, supplier_name: name } = order
    const group = isOff(is_independ_invoice) ? own : suppliers.find((one) => isSameId(one.sid, sid))
    if (group) group.list.push(order)
    else suppliers.push({ name, sid, list: [order] })
  }
  return [own, ...suppliers].filter(({ list }) => list.length)
}
