import type { Flag, Id } from '..'

declare module '..' {
  interface Calls {
    'GET /api/impower/get': { data: AgentCertificate }
    'GET /api/impower/qrcode/get': { params: { certiNum: string }; data: AgentCertificate }
    'GET /api/company/brand': { data: CertificateBrand[] }
    /** Sends a code to the phone of the one who asks. */
    'GET /api/agent/certificate/query': { params: { companyId: Id; tel: string }; data: { phone?: string } }
    'GET /api/agent/certificate/query/Captcha/verify': {
      params: { companyId: Id; queryString: string; phone?: string; captcha?: string }
      data: AgentCertificate
    }
  }
}

export interface CertificateBrand {
  companyId: number
  companyName: string
  /** A query needs a texted code. */
  sendCaptcha?: Flag
}

export interface AgentCertificate {
  /** 1: valid. */
  state?: number
  agentName?: string
  idNum?: string
  levelName?: string
  companyName?: string
  certiNum?: string
  /** The words of the authorisation. */
  imPower?: string
  imPowerTime?: string
  /** The statement. */
  desc?: string
  /** The period of the authorisation. */
  deadLine?: string
  logo?: string
  qrcode?: string
  /** The company's seal. */
  cachet?: string
  background?: string
  showFormat?: { width: number; height: number; list?: CertificateLayoutItem[] | null } | null
}

export interface CertificateLayoutItem {
  /** "text" or "img". */
  type: string
  x?: number
  y?: number
  w?: number
  h?: number
  /** The field of the certificate that it shows. */
  lei?: string
  img?: string
  text?: string
  template?: string
  size?: number
  color?: string
  center?: Flag
  bold?: Flag
  radius?: Flag | number
}
