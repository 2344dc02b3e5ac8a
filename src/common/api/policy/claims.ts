/*
 * Types the calls with which a dealer draws on the rights of an activity: reimbursements for a
 * meeting, and vouchers claimed for a share. Both sets are merged into the shared `Calls`
 * interface, keyed by method and path. Reimbursements are found by activity and right together,
 * vouchers by `exchangeItemId`.
 */
import type { Id, Paging } from '..'

type OfRight = { activeId: Id; rightId: Id }

declare module '..' {
  interface Calls {
    'GET /api/policy/agent/meeting/list': { params: Paging & { activeId: Id }; data: Meeting[] }
    'GET /api/policy/reimbursement/meeting/statistics': {
      params: OfRight
      data: { available?: number; total?: number; meetingName?: string }
    }
    'GET /api/policy/reimbursement/list': { params: Paging & OfRight; data: Reimbursement[] }
    'GET /api/policy/reimbursement/detail': { params: { reimbursementId: Id }; data: Reimbursement }
    /** A correction carries the number of the one that was rejected. */
    'POST /api/policy/reimbursement/add': {
      params: ReimbursementForm & OfRight & { meetingId: Id; reimbursementNo?: string }
    }

    'GET /api/policy/claim/voucher/count': {
      params: { exchangeItemId: Id }
      data: { availableVoucher?: number; totalVoucher?: number }
    }
    'GET /api/policy/claim/voucher/list': {
      params: Paging & { exchangeItemId: Id; activeId: Id }
      data: ClaimVoucher[]
    }
    'POST /api/policy/claim/voucher/revoke': { params: { voucherId: Id } }
    'POST /api/policy/claim/voucher/submit': { params: { exchangeItemId: Id; voucherImages: string[] } }
  }
}

export interface Meeting {
  meetingId: number
  rightId: number
  meetingName?: string
  meetingTime?: string
  address?: string
}

export type ImageKind = 'come' | 'back' | 'hotel' | 'other'

/**
 * The template key yields `comeImages`, `backImages`, `hotelImages` and `otherImages`. All four
 * are required, so a kind without pictures is sent as an empty list, and a new `ImageKind` adds a
 * required field to the submission.
 */
export type ReimbursementForm = Record<`${ImageKind}Images`, string[]> & { remarks?: string }

/**
 * Read back, any picture list may be absent, so a correction must fill the gaps before it
 * satisfies `ReimbursementForm` again.
 */
export interface Reimbursement extends Partial<ReimbursementForm> {
  reimbursementId: number
  reimbursementNo?: string
  /** 0: to be handled, 1: in review, 2: passed, 3: rejected. */
  state?: number
  createTime?: string
}

export interface ClaimVoucher {
  voucherId: number
  /** "TO_REVIEW", "APPROVED", "UNAPPROVED" or "REVOKED". */
  state?: string
  voucherImages?: string[] | null
  createTime?: string
}
