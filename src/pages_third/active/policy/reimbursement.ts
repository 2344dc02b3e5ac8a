/*
 * Holds the rules for filing travel costs with pictures. A filed claim is copied into a form, the
 * activity's rights decide whether filing is allowed and which kinds of picture are needed, and
 * `findFault` checks the form against those kinds. Every step walks the kinds listed in
 * `KIND_NAMES`.
 */
import type { PolicyActivity } from '@/common/api/policy/activity'
import type { ImageKind, Reimbursement, ReimbursementForm } from '@/common/api/policy/claims'
import { isSameId } from '@/common/method/record'
import type { StateLook } from './states'

export const REJECTED = 3

export const REIMBURSEMENT_STATES: Record<number, StateLook> = {
  0: { text: '待处理' },
  1: { text: '待审核', tone: 'warn' },
  2: { text: '通过', tone: 'good' },
  [REJECTED]: { text: '不通过', tone: 'bad' },
}

export const KIND_NAMES: Record<ImageKind, string> = {
  come: '来程',
  back: '去程',
  hotel: '住宿',
  other: '其它',
}
/**
 * The order of `KIND_NAMES` carries over to the joined addresses and to which fault is told first.
 */
const KINDS = Object.keys(KIND_NAMES) as ImageKind[]
const MOST_PICTURES = 3

/**
 * The arrays are copied, so adding or removing pictures in the form leaves the filed claim as it
 * was.
 */
export const toForm = (filed?: Reimbursement | null): ReimbursementForm => ({
  comeImages: [...(filed?.comeImages ?? [])],
  backImages: [...(filed?.backImages ?? [])],
  hotelImages: [...(filed?.hotelImages ?? [])],
  otherImages: [...(filed?.otherImages ?? [])],
  remarks: filed?.remarks ?? '',
})

/** The addresses of its pictures: each upload has one of its own. */
export const picturesOf = (form: Partial<ReimbursementForm>) =>
  KINDS.flatMap((kind) => form[`${kind}Images`] ?? []).join()

/**
 * An activity without grades, or none at all, allows filing. Otherwise some grade must hold this
 * right with `isAllow` set.
 */
export function isFilingAllowed(activity: PolicyActivity | null | undefined, rightId: string) {
  const grades = activity?.gradeList ?? []
  const rights = grades.flatMap(({ rightsList }) => rightsList ?? [])
  return !grades.length || rights.some(({ rightsId, isAllow }) => isSameId(rightsId, rightId) && isAllow)
}

/** Those that the filing has pictures of, then those that the right asks for. */
export function requiredKinds(
  activity: PolicyActivity | null,
  rightId: string,
  filed?: Reimbursement | null,
) {
  const asked = (activity?.gradeList ?? [])
    .flatMap(({ rightsList }) => rightsList ?? [])
    .flatMap(({ rightsId, types }) => (isSameId(rightsId, rightId) && types) || [])
  const held = KINDS.filter((kind) => filed?.[`${kind}Images`]?.length)
  // The set drops repeats and the filter drops types that have no name here. With hotel pictures
  // filed and a right that asks for `come` and `hotel`, the result is `hotel`, `come`.
  return [...new Set([...held, ...asked])].filter((kind) => KINDS.includes(kind))
}

/**
 * Gives the first fault as a text for the user, or undefined if there is none.
 */
export function findFault(form: ReimbursementForm, required: ImageKind[]) {
  // Goes by the order of `KINDS`, not by that of `required`, and looks at required kinds alone.
  for (const kind of KINDS.filter((one) => required.includes(one))) {
    const { length } = form[`${kind}Images`]
    if (!length) return `请上传${KIND_NAMES[kind]}图片`
    if (length > MOST_PICTURES) return `最多只能上传${MOST_PICTURES}张图片`
  }
}
