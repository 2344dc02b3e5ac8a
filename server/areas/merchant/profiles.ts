/*
 * Holds one filled-in opening form for each account type and checks the forms that users send
 * against them. The samples serve as the schema: checkProfile walks the keys of the sample for the
 * type, so a key added there becomes a field that must be sent, and a key removed is no longer
 * kept. The values matter as well, since other code shows them as seeded accounts and as readings
 * of pictures.
 */
import type { OpenAccountType, OpeningProfile } from '@/common/api/merchant'
import { Refusal } from '../../endpoint'
import { square } from '../../media'

const pictures = {
  unifiedSocialCreditImgUrl: square('receipt'),
  idCardBackImgUrl: square('woman'),
  idCardFrontImgUrl: square('receipt', 1),
}
/**
 * Spread into the person and the retailer, so a key added here is asked of both, but not of a
 * company.
 */
const card = { realName: '林晓晴', bankAccountNumber: '6225880137216688', bankPhoneNumber: '13800138001' }
const ID_NUMBER = '330106199003074528'

/** One of each type. Their keys are the fields that the channel asks for. */
export const SAMPLES = {
  person: { openAccountType: 'person', idNo: ID_NUMBER, ...card },
  retailer: {
    openAccountType: 'retailer',
    ...pictures,
    retailerName: '杭州市西湖区晓晴食品店',
    retailerLicenseIssDate: '20190612',
    retailerLicenseExpiryDate: '',
    retailerRegNumber: '92330106MA2GN7XK4P',
    retailerFormation: '10',
    retailerProvince: '浙江省',
    retailerCity: '杭州市',
    retailerCounty: '西湖区',
    retailerAddress: '文三路138号1层',
    retailerBusinessScope: '食品销售；日用百货零售',
    managerContactNumber: '13800138001',
    managerEmail: 'xiaoqing@velmora.example',
    managerName: '林晓晴',
    managerCredentialNumber: ID_NUMBER,
    managerIssDate: '20160418',
    managerExpiryDate: '20360418',
    ...card,
    bankName: '招商银行',
  },
  company: {
    openAccountType: 'company',
    ...pictures,
    corporationName: '杭州晴川商贸有限公司',
    province: '浙江省',
    city: '杭州市',
    county: '滨江区',
    corAddress: '江南大道588号12层',
    businessScope:
      '食品互联网销售；化妆品批发；日用百货销售；互联网销售（除销售需要许可的商品）；供应链管理服务',
    authCapital: '100',
    unifiedSocialCreditCode: '91330108MA2H3B9T6W',
    allLicenceExpiryDate: '20400301',
    corporationShort: '晴川商贸',
    scale: '03',
    corEmail: 'office@velmora.example',
    legalPersonName: '林晓晴',
    legalCredentialNumber: ID_NUMBER,
    legalPersonIssDate: '20160418',
    legalPersonExpiryDate: '20360418',
    legalPersonContactNumber: '13800138001',
    legalPersonEmail: 'xiaoqing@velmora.example',
    bankId: 103,
    bankName: '中国工商银行',
    branchName: '杭州滨江支行',
    bankProvince: '浙江省',
    bankCity: '杭州市',
    basicAcctNo: '1202021409900120192',
    approvalNo: 'J3310028815601',
  },
} satisfies Record<OpenAccountType, OpeningProfile>

/**
 * Takes the first name that is there, since a checked profile carries just the fields of its own
 * type. An empty string would count as there, because ?? passes over null and undefined alone.
 */
export const merchantNameOf = ({ corporationName, retailerName, realName }: OpeningProfile) =>
  String(corporationName ?? retailerName ?? realName)

/**
 * Builds a new object from the known keys, so whatever else was sent is dropped without a refusal.
 * The first bad field in the order of the sample decides the message.
 */
export function checkProfile(type: OpenAccountType, sent: Record<string, unknown>): OpeningProfile {
  const fields = Object.keys(SAMPLES[type]).map((key) => {
    const value = sent[key]
    // Numbers pass beside strings, as bankId is 103 in the company sample. A missing key, null, a
    // boolean or an object is refused here.
    if (typeof value !== 'string' && typeof value !== 'number') throw new Refusal(400, `${key}不能为空`)
    // An expiry date may be empty, as it is in the retailer sample, but the key must still be
    // sent.
    if (value === '' && !key.endsWith('ExpiryDate')) throw new Refusal(400, `${key}不能为空`)
    // "20190612" passes and "2019-06-12" does not. The empty form in the pattern is for expiry
    // dates, as the line above has refused other empty dates.
    if (key.endsWith('Date') && !/^(\d{8})?$/.test(String(value))) throw new Refusal(400, `${key}格式错误`)
    return [key, value]
  })
  return Object.fromEntries(fields)
}
