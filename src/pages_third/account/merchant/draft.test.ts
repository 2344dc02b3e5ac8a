/*
 * Checks how a draft takes in stored applications and recognised papers, and what it then sends.
 * The cases turn on three rules: an empty expiry date stands for a long-term paper, an empty text
 * counts as touched while `undefined` doesn't, and a reading changes only the items that it speaks
 * of.
 */
import { expect, test } from 'vitest'
import { checkDraft, emptyDraft, fillDraft, itemsOf, toBody } from './draft'
import { FORMS } from './forms'
import { fillFromCard, fillFromLicence } from './recognition'

test.each([
  ['20400301', false],
  ['', true],
])("a company's stored licence expiry %j goes back as it came", (allLicenceExpiryDate, isLongTerm) => {
  const draft = fillDraft(2, { openAccountType: 'company', allLicenceExpiryDate })
  expect(draft.switches.allLicenceExpiryDate).toBe(isLongTerm)
  expect(toBody(2, draft)).toMatchObject({ allLicenceExpiryDate })
  expect(toBody(2, draft)).not.toHaveProperty('retailerLicenseExpiryDate')
})

test('an expiry date is asked for unless its paper is good for ever', async () => {
  // The first step has a single date with a switch, the licence's expiry, so its message is the
  // only one that can come up.
  const dates = itemsOf(FORMS[1].list, 0).filter(({ dataShow }) => dataShow)
  const draft = emptyDraft(1)
  expect(await checkDraft(dates, draft)).toBe('营业执照到期日不能为空')
  draft.switches.retailerLicenseLongTimeValid = true
  expect(await checkDraft(dates, draft)).toBeUndefined()
})

test('an application that comes late fills only what nobody has touched', () => {
  const draft = emptyDraft(2)
  // The emptied name must survive as it is. The typed date lies under the item's own key, but is
  // sent as `allLicenceExpiryDate`, so the stored '' must not turn it into a long-term one.
  Object.assign(draft.values, { legalPersonName: '', retailerLicenseExpiryDate: '20400301' })
  const stored = {
    openAccountType: 'company',
    legalPersonName: '林晓晴',
    legalCredentialNumber: '1',
  } as const
  expect(toBody(2, fillDraft(2, { ...stored, allLicenceExpiryDate: '' }, draft))).toMatchObject({
    legalPersonName: '',
    legalCredentialNumber: '1',
    allLicenceExpiryDate: '20400301',
  })
})

test('what is unreadable on a licence empties its item and is not counted', () => {
  const draft = fillDraft(1, { openAccountType: 'retailer', retailerAddress: '旧地址' })
  const read = { type: '个体工商户', name: '小店', forever: true, endDate: '20300101', address: 'FailIn' }
  // Three are filled: the name, the formation and the long-term expiry, whose `endDate` is
  // ignored. The name's repetition in the second step isn't counted again.
  expect(fillFromLicence(FORMS[1].list, draft, 1, read)).toEqual({ filled: 3, full: 7 })
  expect(toBody(1, draft)).toMatchObject({
    retailerName: '小店',
    retailerFormation: '10',
    retailerAddress: '',
    retailerLicenseExpiryDate: '',
  })
})

test('an identity card whose end is read as a word is good for ever', () => {
  const draft = emptyDraft(1)
  fillFromCard(FORMS[1].list, draft, { side: 'back', startDate: '20160418', endDate: '长期' })
  expect(toBody(1, draft)).toMatchObject({ managerIssDate: '20160418', managerExpiryDate: '' })
})

test("a side of the identity card leaves the other side's items alone", () => {
  const draft = fillDraft(2, { openAccountType: 'company', legalPersonName: '林晓晴' })
  fillFromCard(FORMS[2].list, draft, { side: 'back', startDate: '20160418', endDate: '20360418' })
  expect(draft.values).toMatchObject({ legalPersonName: '林晓晴', legalPersonExpiryDate: '20360418' })
})
