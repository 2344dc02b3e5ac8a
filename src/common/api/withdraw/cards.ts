import type { Flag, Id, InCamel } from '..'

declare module '..' {
  interface Calls {
    /** `categoryType` 1: the cards for quick pay. Numbers are masked unless `encryption` is false. */
    'GET /api/bank/card/list/V2': {
      params: {
        accountType?: Id
        customerType: 'shop' | 'person'
        categoryType?: 0 | 1
        encryption?: boolean
      }
      data: InCamel<BankCard>[]
    }
    'GET /api/bank/card/list': { params: { type?: Id; account_type?: 'shop' }; data: BankCard[] }
    'GET /api/bank/card/detail': { params: { id: Id }; data: InCamel<Partial<CardFields>> }
    /** `type` "C": a credit card. */
    'GET /api/bank/get/card/bank': {
      params: { bankCard: string; withdrawType?: number }
      data: { bankName?: string; type?: string }
    }
    'GET /api/bank/zj_pay/bankInfos': { data: { bankName: string }[] }
    'POST /api/bank/send/validcode': { params: { phone: string } }
    'POST /api/bank/card/binder': { params: BindBody & { bank_account_type?: Id; id?: Id } }
    'POST /api/bank/card/bind': { params: InCamel<CardFields & BindBody> & { type: 6 } }
    'POST /api/bank/card/update': {
      params: InCamel<CardFields & Partial<BindBody>> & { id: Id; code: string; signType?: 1; type?: 6 }
    }
    'POST /api/bank/card/delete': { params: { id: Id; payPassword: string } }
    /** These two text a code, and answer with the `transId` to confirm. */
    'POST /api/pay/bind/quick/bankcard': { params: CodeBody & { valid_code?: string }; data: string }
    'GET /api/pay/open_account': { params: CodeBody & { accountType?: Id }; data: string; changes: true }
    'GET /api/pay/confirm_bind_bankCard': {
      params: { transId: string; smsCode: string; account_type?: 'shop' }
      changes: true
    }
  }
}

interface CardFields {
  username: string
  id_card: string
  bank_name: string
  bank_card_no: string
  phone: string
}

export interface BankCard extends Partial<CardFields> {
  id: number
  /** 2: of the payroll e-sign; 3: of the payment channel. */
  type?: number
  logo?: string
  /** "D": a debit card. */
  card_dc_type?: string
  /** The user may open, edit and delete it. */
  is_delete?: Flag
}

/** `validDate` and `cvn` are a credit card's. */
export type CodeBody = Omit<CardFields, 'bank_name'> & {
  bank_name?: string
  validDate?: string
  cvn?: string
}

export type BindBody = CodeBody & { valid_code: string; account_type?: 'shop' }
