/*
 * Answers requests to read a licence or an identity card with results made from the sample forms.
 * Both endpoints pass the picture's address through inTurn, which remembers the pictures of each
 * user and picks a case by the order in which they first came. The same picture therefore gets the
 * same case again, while a new one moves on to the next.
 */
import type { LicenceReading } from '@/common/api/merchant'
import { type Area, endpoint, oneOf, text } from '../../endpoint'
import type { Shopper } from '../../model/purchases'
import { memory } from '../../world'
import { openedForms } from './accounts'
import { SAMPLES } from './profiles'

// Nothing is really read. A user's pictures of one paper meet the cases below in turn.

const { retailer, company } = SAMPLES

const RETAILER: LicenceReading = {
  type: '个体工商户',
  name: retailer.retailerName,
  startDate: retailer.retailerLicenseIssDate,
  forever: true,
  regNum: retailer.retailerRegNumber,
  address: retailer.retailerAddress,
  business: retailer.retailerBusinessScope,
}
const COMPANY: LicenceReading = {
  type: '有限责任公司',
  name: company.corporationName,
  startDate: '20200301',
  endDate: company.allLicenceExpiryDate,
  regNum: company.unifiedSocialCreditCode,
  address: company.corAddress,
  business: company.businessScope,
}
/**
 * Laid over a good reading, it replaces the business and turns scopeState to false, while the name
 * and number stay.
 */
const REFUSED_SCOPE = {
  business: '烟草制品零售',
  scopeState: false,
  scopeErrMsg: '经营范围含烟草制品，暂不支持开户',
}

/**
 * One list for all users and papers of a place. The order of its entries decides the cases, so
 * entries must not be removed or sorted.
 */
const seen = memory((): { userId: number; paper: string; url: string }[] => [])

function inTurn<T>(user: Shopper, paper: string, url: string, cases: T[]) {
  const { userId } = user
  // A filtered copy, so the push below does not change its length.
  const earlier = seen(user).filter((one) => one.userId === userId && one.paper === paper)
  const known = earlier.findIndex((one) => one.url === url)
  // A picture is recorded once; sending it again finds its old position and adds nothing.
  if (known < 0) seen(user).push({ userId, paper, url })
  // A new picture takes the position after the earlier ones. With the five licence cases, the
  // first gets case 0, the fifth case 4, and the sixth 5 % 5 = 0 again.
  return cases[(known < 0 ? earlier.length : known) % cases.length]
}

export const endpoints: Area = {
  'GET /api/ocr/discern/business': endpoint({
    params: { url: text() },
    answer(call): LicenceReading {
      // Without an opened company form the user counts as a retailer, so the retailer's licence is
      // the fitting one.
      const isCompany = openedForms(call).get(call.userId) === 'company'
      const [own, other] = isCompany ? [COMPANY, RETAILER] : [RETAILER, COMPANY]
      // The order is what a user meets: a good reading, an unread address, a refused business, a
      // licence of the other type, and a failure.
      const cases: LicenceReading[] = [
        {},
        { address: 'FailInRecognition' },
        REFUSED_SCOPE,
        other,
        { success: 0 },
      ]
      // Later spreads win, so the case must come last. The empty case leaves the good reading as
      // it is.
      return { success: 1, scopeState: true, ...own, ...inTurn(call, 'licence', call.params.url, cases) }
    },
  }),
  'GET /api/ocr/discern/card': endpoint({
    params: { url: text(), side: oneOf('face', 'back') },
    answer(call) {
      const { url, side } = call.params
      // Each side is counted as a paper of its own. Of its new pictures the third, sixth and ninth
      // are not sharp, and every value read from them becomes the failure mark.
      const isSharp = inTurn(call, side, url, [true, true, false])
      const read = (value: string) => (isSharp ? value : 'FailInRecognition')
      return side === 'face'
        ? { success: 1, side, name: read(retailer.managerName), num: read(retailer.managerCredentialNumber) }
        : {
            success: 1,
            side,
            startDate: read(retailer.managerIssDate),
            endDate: read(retailer.managerExpiryDate),
          }
    },
  }),
}
