import type { BalanceRecord } from '../funds'
import type { BindBody, CodeBody } from './cards'

declare module '..' {
  interface Calls {
    /** Answers with the address of the signing page. */
    'POST /api/gongmall/electric_sign': { params: BindBody; data: string }
    'POST /api/gongmall/electric_sign/update': { data: Pick<BalanceRecord, 'electric_sign'> }

    'POST /api/user/electric_sign/verify_code': { params: CodeBody; data: boolean }
    'POST /api/user/electric_sign': { params: BindBody & { sign_type: number }; data: ESignState }
    'GET /api/user/electric_sign/state': ESignCall & { refusal: ESignState }
    'POST /api/user/electric_sign/create_contract': ESignCall
    'POST /api/user/electric_sign/sign_contract': ESignCall
    'POST /api/user/business/verify': {
      params: { id_card_front: string; id_card_back: string }
      data: { url?: string }
    }
    'POST /api/user/business/auth/verify': { data: null }

    /** `status`: 0 to sign, 1 signed, 2 no card yet, 3 unfinished, 4 declined. */
    'GET /api/salary/electric_sign/status': { data: { status?: number; url?: string } }
    'GET /api/salary/electric_sign/url': { data: { url?: string } }
    /** `status`: 0 to sign, 1 passed, 2 under review, 3 failed. */
    'GET /api/salary/self_employed/status': {
      params: { needUrlIfUnsign: boolean }
      data: { status?: number; url?: string }
    }
    'GET /api/salary/certificate/check': { data: boolean }
    'POST /api/salary/certificate/save': { params: string[] }
  }
}

interface ESignCall {
  params: { sign_type: number }
  data: ESignState
}

export interface ESignState {
  /** 0 not begun; the certificate: -1 and 1 failed, 2 and 3 applied for, 4 ready; 5 to sign, 6 signed, 7 locked. */
  state?: number
  url?: string
  preview_img?: string[]
  /**
   * The self-employed certification: -1 failed, 0 needed, 1 and 2 under review; its liveness check: -2 failed,
   * 3 needed, 4 under review; 5 passed.
   */
  verify_state?: number
  verify_url?: string
}
