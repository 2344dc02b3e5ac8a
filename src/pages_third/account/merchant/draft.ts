/*
 * Holds what the user enters in an opening form and converts it from and to the stored
 * application. `fillDraft` brings a profile in, `checkDraft` looks for the first fault, and
 * `toBody` makes the profile to send; they all follow the item descriptions in `FORMS`. A
 * long-term paper is a switch in the draft but an empty date in the profile, and both conversions
 * keep to that.
 */
import type { Id } from '@/common/api'
import type { OpeningProfile } from '@/common/api/merchant'
import { validate } from '@/common/method'
import { plainCode } from '@/common/method/text'
import { FORMS, type OpeningFormItem } from './forms'
import { MERCHANT_TYPES, type TypeId } from './types'

/** What an opening form holds, by the keys of its items. */
export interface Draft {
  /**
   * `undefined` means that nobody has touched the item; '' is a value that was emptied, and a late
   * profile leaves it alone.
   */
  values: Record<string, Id | undefined>
  switches: Record<string, boolean | undefined>
  /** Why the scope of the licence is refused. */
  scopeErrTip?: string
}

/**
 * The type is set from the start, so it counts as touched and a profile can't change it.
 */
export const emptyDraft = (typeId: TypeId): Draft => ({
  values: { openAccountType: MERCHANT_TYPES[typeId].openAccountType },
  switches: {},
})

export const textOf = ({ values }: Draft, key = '') => String(values[key] ?? '')

export const isLongTerm = ({ switches }: Draft, { dataShow }: OpeningFormItem) =>
  !!dataShow && !!switches[dataShow]

export const itemsOf = (list: OpeningFormItem[], step?: number) =>
  list.filter((item) => step === undefined || item.step === step)

/**
 * One entry for each key, so an address with three keys gives three fields. Notes drop out, having
 * no keys.
 */
const sentFields = (typeId: TypeId) =>
  FORMS[typeId].list
    .filter(({ need }) => need !== false)
    .flatMap((item) => item.key.map((key) => ({ item, key, sentAs: item.sentAs ?? key })))

/** Puts a stored application into the items that nobody has touched. */
export function fillDraft(typeId: TypeId, profile: OpeningProfile, held = emptyDraft(typeId)): Draft {
  const draft: Draft = { ...held, values: { ...held.values }, switches: { ...held.switches } }
  // Asks `held`, not the growing draft: otherwise filling `bankId` would make its item look
  // touched and `bankName` would be skipped.
  const isTouched = ({ key, dataShow }: OpeningFormItem) =>
    key.some((one) => held.values[one] !== undefined) || (!!dataShow && held.switches[dataShow] !== undefined)
  for (const { item, key, sentAs } of sentFields(typeId)) {
    if (isTouched(item)) continue
    const stored = profile[sentAs] ?? ''
    // An earlier release has sent the blanks of a code, too.
    draft.values[key] ??= item.type === 'code' ? plainCode(String(stored)) : stored
    // Only a stored '' means long term. A field that is absent leaves the switch off, so that the
    // date is still asked for.
    if (item.dataShow) draft.switches[item.dataShow] = profile[sentAs] === ''
  }
  return draft
}

/**
 * A date entered before the switch was turned on stays in the draft, but goes out as ''.
 */
export function toBody(typeId: TypeId, draft: Draft): OpeningProfile {
  const fields = sentFields(typeId).map(({ item, key, sentAs }) => [
    sentAs,
    isLongTerm(draft, item) ? '' : (draft.values[key] ?? ''),
  ])
  return Object.fromEntries(fields)
}

/** The message of the first check that fails. */
export function findFault(
  items: Pick<OpeningFormItem, 'key' | 'name' | 'rules'>[],
  values: object,
): Promise<string | undefined> {
  const checks = items.flatMap(({ key: keys, name, rules }) =>
    keys.map((key) => ({ key, val: rules ?? [{ required: true, msg: `${name}不能为空` }] })),
  )
  // A rejection is turned into its text, so callers get a message or `undefined` and needn't
  // catch.
  return validate(values, checks).then(() => undefined, String)
}

export const checkDraft = (items: OpeningFormItem[], draft: Draft) =>
  findFault(
    items.filter((item) => item.itemType !== 'switch' && !isLongTerm(draft, item)),
    draft.values,
  )

/** An item's value in words. */
export function shownValue(draft: Draft, item: OpeningFormItem): string {
  const texts = item.key.map((key) => textOf(draft, key))
  const [first = '', second = ''] = texts
  switch (item.itemType) {
    case 'select':
      // `textOf` has made the value a string, so a stored number 10 finds the option '10', too.
      return item.list?.find(({ val }) => val === first)?.name ?? ''
    case 'date':
      // 20400301 becomes 2040-03-01; a text of another shape is shown unchanged.
      return isLongTerm(draft, item) ? '长期' : first.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
    case 'open_new_page':
      // The keys are the id and the name of the bank, in this order, and the name is the one to
      // show.
      return second
    default:
      return item.rightText ?? texts.join(' ').trim()
  }
}
