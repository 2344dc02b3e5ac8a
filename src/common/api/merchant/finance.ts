import type { Id, Paging } from '..'

export interface FinanceApplication {
  applyId: number
  /** 0: waiting. 1: accepted. -1: refused. */
  auditState?: number
  typeName?: string
  amount?: number
  accountName?: string
  applyUserName?: string
  createdTime?: string
}

/** "parent" is the reviewer. */
interface FinanceApplicationDetail extends FinanceApplication {
  /** The viewer may review it. */
  competence?: boolean
  applyUserImage?: string
  applyUserLevel?: string
  applyUserPhone?: string
  parentUserImage?: string
  parentUserName?: string
  parentAgentLevel?: string
  parentUserPhone?: string
  payVoucher?: string[]
  /** The company's own fields, in words. */
  extFields?: { name: string; value: string }[]
  auditTime?: string
  /** Why it was refused. */
  reason?: string
}

declare module '..' {
  interface Calls {
    /** `state` 0: waiting; 1: handled. `type` 0: for a recharge. */
    'GET /api/apply/audit/apply/list': {
      params: Paging & { state: number; type: number; policyId?: Id }
      data: FinanceApplication[]
    }
    'GET /api/apply/audit/reviewer/list': Calls['GET /api/apply/audit/apply/list']
    'GET /api/apply/audit/detail': { params: { applyId: Id }; data: FinanceApplicationDetail }
    /** What the reviewer should know before accepting. */
    'GET /api/apply/audit/reviewer/check': { params: { applyId: Id }; data: string | null }
    'POST /api/apply/audit/reviewer/submit': { params: { applyId: Id; type: 1 | -1; reason?: string } }
  }
}
