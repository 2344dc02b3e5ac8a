/*
 * Describes the application for a shop while it is typed, checks it and turns it into what is
 * sent. Area and rent stay texts until then, so that the rules can judge them as typed. A draft
 * starts empty, has to pass its rules, and is converted last.
 */
import type { ShopApplyForm } from '@/common/api/store/applications'
import type { ValidationRule } from '@/common/method'

/** The form as it is typed. */
export type Draft = Omit<ShopApplyForm, 'area' | 'rent'> & { area?: string; rent: string }
type Rules = Partial<Record<keyof Draft, ValidationRule[]>>

/**
 * A function, so that each form gets arrays of its own. The area is left out and starts undefined.
 */
export const emptyDraft = (): Draft => ({
  shopName: '',
  shopType: '',
  addressProvince: '',
  addressCity: '',
  addressCounty: '',
  addressName: '',
  addressLatitude: '',
  addressLongitude: '',
  addressDetail: '',
  rent: '',
  aroundBusiness: [],
  aroundBusinessScope: '',
  aroundBrand: '',
  innerPicture: [],
  outerPicture: [],
  aroundPicture: [],
  video: [],
  tradeNo: '',
  payPicture: '',
  sbPicture: [],
})

const needed = (msg: string) => ({ required: true, msg })
const A_NUMBER = { regexp: 'testMoney', msg: '请输入正确的数字' }

/**
 * The rules depend on the draft: a typed scope makes the choice of businesses optional. They have
 * to be built again when the scope changes.
 */
export const applicationRules = ({ aroundBusinessScope }: Draft): Rules => ({
  shopName: [needed('请输入门店名称')],
  shopType: [needed('请选择门店类型')],
  addressProvince: [needed('请选择地址')],
  addressDetail: [needed('请输入详细地址')],
  area: [
    needed('请输入门店面积'),
    A_NUMBER,
    { validator: (area) => Number(area) > 0, msg: '请输入大于0的数字' },
  ],
  rent: [needed('请选择租金'), A_NUMBER],
  aroundBusiness: aroundBusinessScope ? [] : [needed('请选择或输入周边经营')],
  aroundBrand: [needed('请输入周边品牌')],
  innerPicture: [needed('请上传门店内部图片')],
  outerPicture: [needed('请上传门店外部图片')],
  aroundPicture: [needed('请上传门店周景图片')],
  video: [needed('请上传门店周边视频')],
})

export const PAYMENT_RULES: Rules = {
  tradeNo: [needed('请输入交易流水号')],
  payPicture: [needed('上传付款图片')],
}

/**
 * Expects a draft that has passed the rules, as a missing area would become NaN and an empty rent
 * 0. The place name goes in front of the detail, "和平广场" and "一层" giving "和平广场一层", so converting a
 * result again would double the name.
 */
export const toApplication = (draft: Draft): ShopApplyForm => ({
  ...draft,
  addressDetail: draft.addressName + draft.addressDetail,
  area: Number(draft.area),
  rent: Number(draft.rent),
})
