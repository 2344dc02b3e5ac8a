/** The code by which a shop recognises a member. */
export interface MemberCode {
  content: string
  /** Pictures, or the texts that the codes hold. */
  barCode?: string
  qrCode?: string
}
