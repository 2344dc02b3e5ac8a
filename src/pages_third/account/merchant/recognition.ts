/*
 * Turns what was read from a picture into values of a draft. `fillFromLicence` and `fillFromCard`
 * lay the reading out under the keys of both forms, and `fill` takes those that the given list
 * has. The result is a tally that tells the caller whether everything was read.
 */
import type { CardReading, LicenceReading } from '@/common/api/merchant'
import type { Draft } from './draft'
import { type OpeningFormItem, SOLE_TRADER } from './forms'
import { COMPANY, type TypeId } from './types'

/** How many items a picture has filled, of those that it could. */
export interface Tally {
  filled: number
  full: number
}

/**
 * A text with the mark FailIn counts as unread, and so does a missing one.
 */
const readable = (text?: string) => (text && !String(text).includes('FailIn') ? text : '')

/** What can't be read empties its item. `texts` names the keys of all forms; each takes its own. */
function fill(
  list: OpeningFormItem[],
  draft: Draft,
  texts: Record<string, string | undefined>,
  forever?: boolean,
): number {
  let filled = 0
  for (const {
    key: [key = ''],
    dataShow,
    need,
  } of list) {
    // The test is for the key, not for its value: a key with `undefined` empties its item, while
    // an absent key leaves it alone.
    if (need === false || !(key in texts)) continue
    // Either the flag or the word 长期 in the date will do, and only for a date that has a switch.
    const isLongTerm = !!dataShow && (!!forever || String(texts[key]).includes('长期'))
    if (dataShow) draft.switches[dataShow] = isLongTerm
    draft.values[key] = isLongTerm ? '' : readable(texts[key])
    // A long-term date is empty but was read, so it counts.
    if (isLongTerm || draft.values[key]) filled++
  }
  return filled
}

/** Why a licence doesn't belong on this form, if it doesn't. */
export function wrongKind(typeId: TypeId, { type }: LicenceReading) {
  // A type that wasn't read, or has neither word, is let through on both forms.
  if (typeId === COMPANY) return type?.includes('个体') ? '企业，请勿上传个体营业执照，请重新上传' : undefined
  return type?.includes('公司') ? '个体工商户请勿上传企业营业执照，请重新上传' : undefined
}

export function fillFromLicence(
  list: OpeningFormItem[],
  draft: Draft,
  typeId: TypeId,
  read: LicenceReading,
): Tally {
  // The formation is added only for a type with 个体; otherwise its key is absent and the user's
  // choice stays.
  const texts = {
    retailerName: read.name,
    corporationName: read.name,
    retailerLicenseIssDate: read.startDate,
    retailerLicenseExpiryDate: read.endDate,
    retailerRegNumber: read.regNum,
    unifiedSocialCreditCode: read.regNum,
    retailerAddress: read.address,
    corAddress: read.address,
    retailerBusinessScope: read.business,
    businessScope: read.business,
    ...(read.type?.includes('个体') && { retailerFormation: SOLE_TRADER }),
  }
  // The totals are the items that the lists share with `texts`. For a company: name, number,
  // address, scope and expiry. A retailer has the issue date and the formation besides.
  return { filled: fill(list, draft, texts, read.forever), full: typeId === COMPANY ? 5 : 7 }
}

export function fillFromCard(list: OpeningFormItem[], draft: Draft, read: CardReading): Tally {
  const { side, name, num, startDate, endDate, forever } = read
  const sides = {
    face: {
      managerName: name,
      legalPersonName: name,
      managerCredentialNumber: num,
      legalCredentialNumber: num,
    },
    back: {
      managerIssDate: startDate,
      legalPersonIssDate: startDate,
      managerExpiryDate: endDate,
      legalPersonExpiryDate: endDate,
    },
  }
  // Each side has four keys, but a form uses two of them. Without a known side nothing is filled,
  // which gives 0 of 2.
  return { filled: fill(list, draft, (side && sides[side]) ?? {}, forever), full: 2 }
}
