/*
 * Describes the three opening forms as data: which items they have, in which step, how each is
 * checked and under which key it is sent. Small builders make the items, and `FORMS` hands out a
 * form by its `typeId`. Filling, checking, sending and recognition all go through these lists, so
 * a changed key or flag takes effect in each of them. Items used in more than one form are shared
 * constants, which `inSteps` copies before it numbers them.
 */
import type { ValidationRule } from '@/common/method'
import type { TypeId } from './types'

/**
 * `key` and `itemType` belong together: a select or a date uses its first key only, and the row
 * that opens a page shows its second.
 */
export interface OpeningFormItem {
  itemType:
    | 'input'
    | 'rightText'
    | 'switch'
    | 'select'
    | 'date'
    | 'address'
    | 'open_new_page'
    | 'businessLicense'
    | 'idCard'
    | 'onlyText'
  /** The fields that it fills; a note has none. */
  key: string[]
  /** The label, or the text of a note. */
  name: string
  /**
   * Counts from 0 and matches the place of a title in `steps`. A form without steps leaves it out.
   */
  step?: number
  tip?: string
  placeholder?: string
  /** A code has digits and letters; a long text grows with its row. */
  type?: 'number' | 'decimal' | 'code' | 'long'
  /** Shown in place of the value. */
  rightText?: string
  /**
   * `val` is a string because the draft's value is compared as one.
   */
  list?: { val: string; name: string }[]
  /** The key of the switch that makes this date long term. */
  dataShow?: string
  /** The key under which this date is sent, where that is not its own. */
  sentAs?: string
  /** The bank is looked up from this card number. */
  additionalOperate?: boolean
  /** Begins a new card. */
  gap?: boolean
  /** False: it is not sent. */
  need?: false
  /** In place of the check for presence. */
  rules?: ValidationRule[]
}

/**
 * `confirmKeys` must name keys that occur in `list`.
 */
export interface OpeningForm {
  /**
   * As many titles as `inSteps` gets lists, in the same order; empty for a form on a single page.
   */
  steps: string[]
  list: OpeningFormItem[]
  /** What shows that licence and operator belong together. */
  confirmKeys: string[]
}

type Settings = Partial<OpeningFormItem>

/**
 * The settings are spread last and so win over the other arguments. A single key is wrapped, so
 * `key` is an array in each item.
 */
const item = (
  itemType: OpeningFormItem['itemType'],
  key: string | string[],
  name: string,
  settings?: Settings,
): OpeningFormItem => ({ itemType, key: [key].flat(), name, ...settings })

const input = (key: string, name: string, settings?: Settings) => item('input', key, name, settings)

/**
 * These rules replace the default check for presence, so the first has to ask for a value itself.
 * It stands before the format, so that an empty field is called missing and not wrong.
 */
export const tested = (missing: string, regexp: string, wrong: string) => ({
  rules: [
    { required: true, msg: missing },
    { regexp, msg: wrong },
  ],
})

/**
 * Makes a pair that must stay together: the date points to the switch by `dataShow`, and the
 * switch has that name as its key. The switch isn't sent, because a long-term paper is told by an
 * empty date. The settings go to the date alone.
 */
const expiry = (key: string, paper: string, dataShow: string, settings?: Settings) => [
  item('date', key, `${paper}到期日`, { dataShow, ...settings }),
  item('switch', dataShow, `${paper}长期有效`, { need: false }),
]

/**
 * Shows the Chinese name, while the value that is sent remains the draft's `openAccountType`.
 */
const subject = (rightText: string) => item('rightText', 'openAccountType', '主体类型', { rightText })
/**
 * Shows a value again in a later step. With `need: false` it is neither sent twice nor counted
 * twice when a picture fills the form.
 */
const repeated = (key: string, name: string) => item('rightText', key, name, { need: false })
/**
 * The first list gets step 0, the second 1, and so on. Each item is copied, so the shared
 * constants never carry a step.
 */
const inSteps = (...steps: OpeningFormItem[][]) =>
  steps.flatMap((items, step) => items.map((one) => ({ ...one, step })))

const DIGITS = { type: 'number' } as const
/**
 * `fillDraft` takes the blanks out of stored values of this type.
 */
const CODE = { type: 'code' } as const
const LONG = { type: 'long' } as const
const EXACT = { tip: '请准确填写，避免影响签约' }
const REGION = { tip: '请选择营业执照地址所属省市区' }
/**
 * Carries type and rules together, so whatever is spread after it could replace its checks.
 */
const ID_NUMBER = { ...CODE, ...tested('请输入身份证号码', 'testIdCard', '身份证号码不正确') }
const COMPANY_EMAIL = tested('请输入企业邮箱', 'testEmail', '邮箱格式不正确')

/**
 * Also set by the recognition of a licence, so it has to stay one of the values of `FORMATIONS`.
 */
export const SOLE_TRADER = '10'
const FORMATIONS = [
  { val: SOLE_TRADER, name: '个体经营' },
  { val: '20', name: '家庭经营' },
]
const SCALES = [
  { val: '01', name: '大型' },
  { val: '02', name: '中型' },
  { val: '03', name: '小型' },
  { val: '04', name: '微型' },
  { val: '98', name: '其它' },
]

/**
 * Retailer and company keep the picture under the same key.
 */
const licence = item('businessLicense', 'unifiedSocialCreditImgUrl', '上传营业执照', { gap: true })
// On the wire, "Back" is the portrait side.
const idCard = item('idCard', ['idCardBackImgUrl', 'idCardFrontImgUrl'], '上传身份证', { gap: true })
const bankPhone = input('bankPhoneNumber', '手机号码', {
  ...DIGITS,
  placeholder: '请输入银行预留手机号',
  ...tested('请输入手机号码', 'testPhone', '手机号码不正确'),
})
/**
 * Without keys there is nothing to check, fill or send; only the text remains.
 */
const cardNote = item(
  'onlyText',
  [],
  '说明：请保证姓名、手机号与银行卡开户一致，否则将影响提现进度。如因注册信息不真实、不准确而引起的任何问题及造成任何损失，均由您本人承担。',
)

/**
 * One page: its items have no `step`, so asking `itemsOf` for step 0 would find none. With no
 * `confirmKeys`, there is nothing to compare before it is sent.
 */
const person: OpeningForm = {
  steps: [],
  confirmKeys: [],
  list: [
    subject('个人'),
    input('realName', '真实姓名'),
    input('idNo', '身份证号', ID_NUMBER),
    input('bankAccountNumber', '银行卡号', DIGITS),
    bankPhone,
    cardNote,
  ],
}

/**
 * A licence can fill seven items of the first step, and each side of the card two of the second;
 * the totals in the recognition depend on it. `bankName` has the default check for presence though
 * it can't be typed, so the last step is complete only once the name is known.
 */
const retailer: OpeningForm = {
  steps: ['工商信息', '经营者信息', '银行卡信息'],
  confirmKeys: [
    'retailerName',
    'retailerRegNumber',
    'managerName',
    'managerCredentialNumber',
    'managerContactNumber',
  ],
  list: inSteps(
    [
      subject('个体工商户'),
      licence,
      input('retailerName', '营业执照名称', { tip: '名称为空时请填经营者姓名' }),
      item('date', 'retailerLicenseIssDate', '营业执照发证日'),
      ...expiry('retailerLicenseExpiryDate', '营业执照', 'retailerLicenseLongTimeValid'),
      input('retailerRegNumber', '工商注册号码', {
        ...CODE,
        ...EXACT,
        ...tested('请输入工商注册号码', 'testNo', '工商注册号格式不正确'),
      }),
      item('select', 'retailerFormation', '组成形式', { list: FORMATIONS }),
      item('address', ['retailerProvince', 'retailerCity', 'retailerCounty'], '经营地址', REGION),
      input('retailerAddress', '详细地址', LONG),
      input('retailerBusinessScope', '经营范围', LONG),
      input('managerContactNumber', '手机号码', {
        ...DIGITS,
        tip: '请填写经营者本人手机号码',
        placeholder: '经营者手机号码',
        gap: true,
        ...tested('请输入经营者手机号码', 'testPhone', '手机号码不正确'),
      }),
      input('managerEmail', '联系邮箱', tested('请输入联系邮箱', 'testEmail', '邮箱格式不正确')),
    ],
    [
      repeated('retailerName', '营业执照名称'),
      idCard,
      input('managerName', '经营者姓名', { tip: '请填写营业执照上的经营者姓名' }),
      input('managerCredentialNumber', '身份证号码', ID_NUMBER),
      item('date', 'managerIssDate', '身份证发证日'),
      ...expiry('managerExpiryDate', '身份证', 'retailerIdCardLongTimeValid'),
    ],
    [
      input('realName', '真实姓名'),
      input('bankAccountNumber', '银行卡号', {
        ...DIGITS,
        additionalOperate: true,
        ...tested('请输入银行卡号', 'testBankCard', '银行卡号不正确'),
      }),
      item('rightText', 'bankName', '开户银行'),
      bankPhone,
      cardNote,
    ],
  ),
}

/**
 * The licence's expiry goes by three roles: its value lies under `retailerLicenseExpiryDate`, the
 * key that the recognition fills, while `allLicenceExpiryDate` names both its switch and the field
 * that is sent. The two don't collide, since values and switches are kept apart. A licence can
 * fill five items here. The bank is chosen on another page, which supplies the id and the name
 * together.
 */
const company: OpeningForm = {
  steps: ['企业信息', '法人信息', '账户信息'],
  confirmKeys: [
    'corporationName',
    'unifiedSocialCreditCode',
    'legalPersonName',
    'legalCredentialNumber',
    'legalPersonContactNumber',
  ],
  list: inSteps(
    [
      subject('企业'),
      licence,
      input('corporationName', '企业名称', { tip: '请填写营业执照上的名称' }),
      item('address', ['province', 'city', 'county'], '企业地址', REGION),
      input('corAddress', '详细地址', LONG),
      input('businessScope', '经营范围', LONG),
      input('authCapital', '注册资本', {
        type: 'decimal',
        ...tested('请输入注册资本', 'testMoney', '注册资本格式不正确'),
      }),
      input('unifiedSocialCreditCode', '营业执照号', {
        ...CODE,
        ...EXACT,
        ...tested('请输入营业执照号', 'testNo', '营业执照号格式不正确'),
      }),
      ...expiry('retailerLicenseExpiryDate', '营业执照', 'allLicenceExpiryDate', {
        sentAs: 'allLicenceExpiryDate',
      }),
      input('corporationShort', '企业简称', { gap: true }),
      item('select', 'scale', '企业规模', { list: SCALES }),
      input('corEmail', '企业邮箱', COMPANY_EMAIL),
    ],
    [
      repeated('corporationName', '企业名称'),
      idCard,
      input('legalPersonName', '法人姓名', { tip: '请填写营业执照上的法人姓名' }),
      input('legalCredentialNumber', '法人身份证号', { ...EXACT, ...ID_NUMBER }),
      item('date', 'legalPersonIssDate', '身份证发证日'),
      ...expiry('legalPersonExpiryDate', '身份证', 'companyIdCardLongTimeValid'),
      input('legalPersonContactNumber', '联系电话', {
        ...DIGITS,
        tip: '请填写法人的手机号码',
        gap: true,
        ...tested('请输入联系电话', 'testPhone', '联系电话不正确'),
      }),
      input('legalPersonEmail', '联系邮箱', COMPANY_EMAIL),
    ],
    [
      item('open_new_page', ['bankId', 'bankName'], '开户银行'),
      input('branchName', '开户支行'),
      item('address', ['bankProvince', 'bankCity'], '开户地址'),
      input('basicAcctNo', '账户号码', CODE),
      input('approvalNo', '开户许可证核准号', CODE),
      item(
        'onlyText',
        [],
        '说明：请保证银行对公账户与企业主体信息一致，否则将影响提现进度。如因注册信息不真实、不准确而引起的任何问题及造成的任何损失，均由您本人承担。',
      ),
    ],
  ),
}

/**
 * The numbers are the places of the types in `MERCHANT_TYPES`, so both must keep the same order.
 */
export const FORMS: Record<TypeId, OpeningForm> = { 0: person, 1: retailer, 2: company }
