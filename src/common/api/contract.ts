import type { Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/e_contract/auth/status': { data: CertificationStatus }
    'GET /api/e_contract/contract/mine/list': { params: ListFilter; data: ContractRecord[] }
    'GET /api/e_contract/apply_contract/mine/list': { params: ListFilter; data: ContractApplication[] }
    /** `type` 1: the signing page; 2: the signed document. */
    'GET /api/e_contract/contract/url': { params: { id: Id; type: 1 | 2 }; data: OutsidePage }
    'GET /api/e_contract/apply_contract/url': { params: { id: Id; type: 0 }; data: OutsidePage }
    'GET /api/e_contract/auth/record/person': { data: CertifiedPerson | null }
    'GET /api/e_contract/auth/record/company': { data: CertifiedCompany[] }
    'POST /api/e_contract/new/contract/apply': { params: { authType: SubjectType } }
    'POST /api/e_contract/auth/body/apply': { params: { authRecordId: Id } }
    'POST /api/e_contract/idcard_face/ocr': {
      params: { url: string }
      data: { name?: string; num?: string } | null
    }
    'POST /api/e_contract/business_license/ocr': {
      params: { url: string }
      data: Partial<LicenceFields> | null
    }
    'POST /api/e_contract/person/auth': { params: PersonFields; data: OutsidePage }
    'POST /api/e_contract/company/auth': {
      params: { businessLicense: string; bylaws?: string } & LicenceFields & PersonFields
      data: OutsidePage
    }
  }
}

type ListFilter = Paging & { status?: number | '' }

interface OutsidePage {
  url?: string
}

/** 1 a person, 2 a company. */
export type SubjectType = 1 | 2

export interface CertificationStatus extends OutsidePage {
  /** 1 certified; 2 under way at `url`; else not certified. */
  status: number
  /** What the account signs as. */
  type: SubjectType
  hasAuthRecord?: boolean
}

export interface ContractRecord {
  id: Id
  name: string
  /** 1 sales, 2 promotion. */
  type: number
  /** 1 to be signed, 3 overdue; 2, 5 and 6 can be viewed. */
  status: number
  statusName: string
  signTime?: string
  signContractUrl?: string
  contractUrl?: string
}

export interface ContractApplication {
  applyId: Id
  /** 1 waiting for review, 2 reviewed, 3 rejected. */
  status: number
  statusName: string
  /** 1: the real-name step is done; 0, 2 and 3: it is still to be passed. */
  authStatus: number
  authType: number
  username: string
  createdTime: string
}

interface CertifiedPerson {
  username: string
  phone: string
}

export interface CertifiedCompany extends Partial<LicenceFields> {
  authRecordId: number
}

export interface LicenceFields {
  companyName: string
  /** The unified social credit code, or the registration number. */
  companyIdCode: string
  legalPerson: string
}

interface PersonFields {
  idcardFace: string
  idcardBack: string
  /** The picture of the person holding the card. */
  idcardPerson: string
  name: string
  idcard: string
  phone: string | number
}
