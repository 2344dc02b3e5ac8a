import type { Id } from '..'

export type OpenAccountType = 'person' | 'retailer' | 'company'
type SignState = '已签约' | '未签约'

/** Where the payment channel keeps the money of a shop's sales. */
export interface MerchantAccount {
  id: number
  merchantName?: string
  openAccountType?: OpenAccountType
  /** 0: in review. 2: rejected. Any other: open. */
  openState?: number
  /** Why it was rejected. */
  remark?: string
  /** It is the one that receives. */
  isSelected?: boolean
  bankName?: string
  /** Masked. */
  bankAccountNumber?: string
}

export interface MerchantAccountDetail extends MerchantAccount {
  signState?: SignState
  /** The merchant's number at the channel. */
  merchantId?: string
  createdTime?: string
}

/** The fields of an opening form, by their keys. Dates are "yyyyMMdd"; an empty expiry is long term. */
export type OpeningProfile = { openAccountType: OpenAccountType } & Record<string, Id | null | undefined>

export interface Bank {
  bankId: Id
  bankName: string
}

/** What was read of a picture. A text that couldn't be read holds "FailIn". */
interface Reading {
  /** 1: it was read. */
  success?: number
  name?: string
  startDate?: string
  endDate?: string
  forever?: boolean
}

export interface LicenceReading extends Reading {
  /** The kind of business, in words. */
  type?: string
  regNum?: string
  address?: string
  /** The business scope. */
  business?: string
  /** False: the channel refuses that scope. */
  scopeState?: boolean
  scopeErrMsg?: string
}

/** "face" is the portrait side. */
type CardSide = 'face' | 'back'

export interface CardReading extends Reading {
  side?: CardSide
  num?: string
}

export interface SigningParams {
  merchantId: string
  merchantName: string
  signedType?: 'legal' | 'agent'
  agentName?: string
  agentIdNumber?: string
  agentPhoneNumber?: string
}

declare module '..' {
  interface Calls {
    'GET /api/account/list': { data: MerchantAccount[] }
    'GET /api/account/detail': { params: { id: Id }; data: MerchantAccountDetail }
    'POST /api/bind/account': { params: { id: Id } }
    /** What was submitted last: of that type, or of any. */
    'GET /api/open/account/profile': {
      params: { openAccountType?: OpenAccountType }
      data: OpeningProfile | null
    }
    'POST /api/open/account': { params: OpeningProfile }
    'GET /api/bank/name/list': { params: { bankName?: string }; data: Bank[] }
    'GET /api/ocr/discern/business': { params: { url: string }; data: LicenceReading }
    'GET /api/ocr/discern/card': { params: { url: string; side: CardSide }; data: CardReading }
    /** Texts a code and gives the signing link, which ends where the code belongs. */
    'POST /api/signing': { params: SigningParams; data: string }
    'GET /api/signing/state': { data: SignState }
  }
}
