/** How money is withdrawn from a fund account. */
export const WITHDRAW_TYPE = {
  INVALID: 0,
  BANK: 1,
  /** Through a payroll platform, after an e-sign. */
  GONGMAIL: 2,
  NO_BANKCARD_COMPANY_AUDIT: 3,
  BANKCARD_COMPANY_AUDIT: 4,
  NO_BANKCARD_PARENT_AUDIT: 5,
  BANKCARD_PARENT_AUDIT: 6,
  PAY_ZHONGJIN: 7,
  PAY_KUAIQIAN: 8,
  /** Awards are exchanged instead. */
  AWARD: 9,
  /** After an e-sign with a certificate. */
  PAY_YQH: 10,
  /** After the e-sign of a salary platform. */
  PAY_LHX: 11,
  PAY_WX_MERCHANT_TRANSFER: 12,
  PAY_WX_MERCHANT_TRANSFER_WITH_AUDIT: 13,
} as const

export type WithdrawType = (typeof WITHDRAW_TYPE)[keyof typeof WITHDRAW_TYPE]

/** The kinds of fund account. */
export const ACCOUNT_TYPE = {
  COMMON: 0,
  /** Postage. */
  FREIGHT: 1,
  PENDING: 2,
  GOODS: 3,
  AWARD: 4,
  WHALE: 5,
  DEPOSIT: 6,
  FEE: 7,
  STORED: 8,
  NOT_SHOW: 9,
  SELLING_POLICY: 10,
  ZHONG_JIN: 11,
  STORE_CARD: 12,
  POINTS: 100,
} as const

export type AccountType = (typeof ACCOUNT_TYPE)[keyof typeof ACCOUNT_TYPE]

/** What the recharge page does. */
export const DEALER_ACCOUNT_ACTION_TYPE = {
  RECHAGE: 0,
  /** To a team member. */
  TRANSFER: 1,
  RECHARGE_TO_SUB: 2,
  /** Debits a subordinate. */
  STRIKE_A_BALANCE: 3,
  IS_SAME_LEVEL_TRANSFER: 4,
  /** Asks the superior for a credit. */
  APPLY_RECHARGE: 12,
} as const
