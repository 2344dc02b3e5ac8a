/*
 * Types the invoice requests: the orders to invoice, the check and creation of an invoice, its
 * records and the saved titles. Nothing here runs; the entries merge into the shared `Calls` map,
 * and `MineConfig` gains an optional block of rule texts. Orders from the list share their fields
 * with the check and create calls, and saved titles share theirs with the request form.
 */
import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/invoice/list': { data: InvoiceOrder[] }
    'POST /api/invoice/create/check': {
      params: {
        isIndependInvoice: number
        amtInvoice: number
        /**
         * The check takes camelCase keys and the create call snake_case ones, so an order is
         * mapped separately for each: `orderId` here, `order_id` there.
         */
        list: { orderId: Id; supplierId?: Id | null; tCreated: string }[]
      }
      changes: false
    }
    'POST /api/invoice/new/create': {
      params: InvoiceRequest & {
        amt_invoice: number
        is_independ_invoice: number
        /**
         * `supplier_id` is required here but may be missing or null in `InvoiceOrder`, so such an
         * order needs a value filled in first.
         */
        list: { order_id: Id; order_no: string; supplier_id: Id; t_created: string }[]
      }
    }
    /** The older request, which leaves the amount to the server. */
    'POST /api/invoice/create': { params: InvoiceRequest & { order_ids: Id[] } }
    'GET /api/invoice/record': { params: Paging; data: InvoiceRecord[] }
    'GET /api/invoice/detail': { params: { invoice_id: Id }; data: InvoiceRecord }
    'GET /api/invoice/title/list': { data: InvoiceTitle[] }
    'GET /api/invoice/title/detail': { params: { title_id: Id }; data: InvoiceTitle }
    'POST /api/invoice/title/add': { params: TitleFields & { is_default: Flag } }
    'POST /api/invoice/title/update': { params: TitleFields & { is_default: Flag; title_id: Id } }
    'POST /api/invoice/title/delete': { params: { title_id: Id } }
  }
}

declare module './home' {
  interface MineConfig {
    invoice?: { tip?: InvoiceRules }
  }
}

/** Texts, each with those below it. */
export type InvoiceRules = { t: string; c?: { t: string }[] }[]

export interface InvoiceOrder {
  order_id: Id
  order_no: string
  t_created: string
  /** Fen. */
  amt_invoice: number
  /** 0: the platform issues the invoice; else the order's supplier. */
  is_independ_invoice: number
  supplier_id?: Id | null
  supplier_name?: string
  items?: { img?: { pic_thumb?: string } }[]
}

export interface TitleFields {
  /** The title, also of a person. */
  company: string
  /** The taxpayer's number. */
  identifier: string
  email: string
}

export interface InvoiceTitle extends TitleFields {
  title_id: Id
  is_default: 0 | 1
}

/**
 * `identifier` is left out and declared again because an extending interface can't make a required
 * field optional.
 */
export interface InvoiceRequestForm extends Omit<TitleFields, 'identifier'> {
  title_type: 'company' | 'personal'
  identifier?: string
}

interface InvoiceRequest extends InvoiceRequestForm {
  invoice_type: '电子发票'
}

export interface InvoiceRecord extends Partial<InvoiceRequest> {
  invoice_id: Id
  company: string
  created_at: string
  /** Fen. */
  amt_invoice: number
  /** 0 applying, 1 issued, 2 failed. */
  state: number
  fail_reason?: string
}
