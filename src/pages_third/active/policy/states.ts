/**
 * Gives the text and colour tone for each voucher state, keyed by name, and each opening state,
 * keyed by number; revoked and cancelled ones have no tone.
 */
export interface StateLook {
  text: string
  /** The name of a colour token. */
  tone?: 'warn' | 'good' | 'bad'
}

export const VOUCHER_STATES: Record<string, StateLook> = {
  TO_REVIEW: { text: '待审核', tone: 'warn' },
  APPROVED: { text: '审核通过', tone: 'good' },
  UNAPPROVED: { text: '审核未通过', tone: 'bad' },
  REVOKED: { text: '已撤销' },
}

export const OPENING = { unpaid: 0, paid: 1, cancelled: 2 }

export const OPENING_STATES: Record<number, StateLook> = {
  [OPENING.unpaid]: { text: '待支付', tone: 'warn' },
  [OPENING.paid]: { text: '已开通', tone: 'good' },
  [OPENING.cancelled]: { text: '已取消' },
}
