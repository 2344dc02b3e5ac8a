/*
 * Runs the applications of users who want to open a store, from the form to the opened shop. An
 * application is one mutable record per place whose `status` says which step may come next, and
 * handlers refuse a step that doesn't fit. Review happens outside these endpoints: waiting
 * applications are offered as errands, whose outcome moves them on. An application is reviewed
 * twice, first for the form and again for the payment, and only the second approval creates the
 * shop. Reading a record also moves it past real-name and contract steps finished elsewhere.
 */
import { isDeepStrictEqual } from 'node:util'
import type { ShopApplyForm, ShopApplyRecord, ShopApplyStatus } from '@/common/api/store/applications'
import {
  type Area,
  endpoint,
  id,
  listOf,
  number,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { CLIP, photo, splash } from '../../media'
import { DAY, now, timeText } from '../../model/clock'
import { hasSigned, offerContract } from '../../model/contracts'
import { nextId } from '../../model/ids'
import { enterShop, findShop, isOpenShop, shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { me } from '../../people'
import { errandsWanted } from '../../providers'
import { qrCode } from '../../qrCode'
import { memory, type Place } from '../../world'
import { certified } from '../contract/subjects'
import type { Viewer } from '../order/roles'
import { distanceTo, openShop } from './finder'

/**
 * The usual way is review, real name, contract, payment, review again, opened. A rejected
 * application goes back to draft by a reset and from there to review.
 */
const STATUS = { draft: 0, review: 1, realName: 2, contract: 3, payment: 4, rejected: 5, opened: 6 } as const
/** How many applications a user may have handed in at a time. */
const QUOTA = 5
/** No store opens nearer than this to another. */
const SPACING_METRES = 500
/**
 * The contract is offered and later looked up by this same name, so the two must stay equal for
 * the signature to be found.
 */
const CONTRACT = '门店合作协议'

/**
 * The keys travel on the wire and are what the form accepts; the values are only shown.
 */
const SHOP_TYPES = { street: '临街店', mall: '商场店', community: '社区店', counter: '专柜' }
const BUSINESSES = {
  food: '餐饮',
  clothes: '服饰',
  beauty: '美妆',
  market: '商超',
  school: '教育',
  fun: '娱乐',
}

/**
 * `shopId` exists only once the store is open. `time` is when the form was handed in, and changes
 * when a draft is handed in again.
 */
interface Application {
  id: number
  userId: number
  status: ShopApplyStatus
  time: number
  form: ShopApplyForm
  rejectReason?: string
  shopId?: number
}

const applications = memory((): Application[] => [])
/**
 * Other handlers go through this filter, so users reach only their own applications.
 */
const applicationsOf = (user: Viewer) => applications(user).filter(({ userId }) => userId === user.userId)

/**
 * Opened stores go on using up a place, while drafts and rejected applications give theirs back.
 * The four seeds include one rejected, so their owner has 5 - 3 = 2 left.
 */
const quotaOf = (user: Viewer) =>
  QUOTA -
  applicationsOf(user).filter(({ status }) => status !== STATUS.draft && status !== STATUS.rejected).length

/** With a status: only while it has that one. */
function findApplication(user: Viewer, applicationId: number, status?: ShopApplyStatus) {
  // Someone else's application is not in the filtered list, so it gets the same 404 as an unknown
  // id.
  const found = applicationsOf(user).find((one) => one.id === applicationId)
  if (!found) throw new Refusal(404, '申请不存在')
  if (status !== undefined && found.status !== status) throw new Refusal(400, '申请状态已变更，请刷新后重试')
  return found
}

/** Passes the steps that the user has taken on other pages. */
function moveOn(user: Viewer, application: Application) {
  // One certified subject of either type is enough. The contract is offered in the same step that
  // makes the application wait for it.
  if (application.status === STATUS.realName && [1, 2].some((type) => certified(user, type).length)) {
    offerContract(user, CONTRACT, 'sales')
    application.status = STATUS.contract
  }
  // Tested after the step above and not as its alternative, so a user who has already signed
  // passes both steps in one call.
  if (application.status === STATUS.contract && hasSigned(user, CONTRACT)) application.status = STATUS.payment
}

/**
 * Not a pure conversion: listing applications or asking for a status is what carries them on to
 * payment. It must happen before the fields are read, or the old status would be sent.
 */
function toRecord(user: Viewer, application: Application): ShopApplyRecord {
  moveOn(user, application)
  const { form, status, time, rejectReason } = application
  return {
    id: application.id,
    status,
    shopName: form.shopName,
    shopTypeStr: SHOP_TYPES[form.shopType as keyof typeof SHOP_TYPES],
    address: form.addressCity + form.addressCounty + form.addressDetail,
    createTime: timeText(time),
    rejectReason,
  }
}

/**
 * Gives the text of the objection, or undefined if the address is free. Only open shops count.
 */
function objectionTo(place: Place, position: { longitude: number; latitude: number }) {
  // A shop whose distance is unknown is taken as exactly 500 metres away, which is not nearer than
  // the limit and so doesn't object.
  const near = shops(place)
    .filter(isOpenShop)
    .find((shop) => (distanceTo(shop, position) ?? SPACING_METRES) < SPACING_METRES)
  return near && `${SPACING_METRES}米内已有门店「${near.name}」，请选择其他地址`
}

/**
 * Serves both reviews, told apart by the trade number, which only the proof of payment brings in.
 */
function approve(place: Place, application: Application) {
  const { form, userId } = application
  // First review: the form is accepted and the applicant goes on to prove who they are. No shop
  // exists yet.
  if (!form.tradeNo) {
    application.status = STATUS.realName
    return
  }
  // The id is drawn first because the application, the shop and the visit below must all carry the
  // same one.
  const shopId = nextId(place)
  Object.assign(application, { status: STATUS.opened, shopId })
  // The shop has to be in place before its owner enters it. Its cover is the first of the outside
  // pictures, of which the form demands at least one.
  openShop(place, {
    shop_id: shopId,
    name: form.shopName,
    user_id: userId,
    cover: form.outerPicture[0],
    address: {
      province: form.addressProvince,
      city: form.addressCity,
      county: form.addressCounty,
      detail: form.addressDetail,
      longitude: form.addressLongitude,
      latitude: form.addressLatitude,
    },
  })
  // From now on they are at work there, wherever they have bought before.
  enterShop({ ...place, userId }, shopId)
  // The rest of the app treats the applicant as a seller from here on.
  me({ ...place, userId }).identity = 'seller'
}

// Each time errands are wanted, the list is built anew from what is in review, so a settled
// application drops out by its status alone.
errandsWanted.listen((place, errands) => {
  for (const application of applications(place).filter(({ status }) => status === STATUS.review))
    errands.push({
      id: application.id,
      title: `${application.form.tradeNo ? '开店付款' : '开店申请'} · ${application.form.shopName}`,
      orderIds: [],
      choices: { approve: '同意开店', reject: '驳回申请' },
      // Holds on to the application itself, so the outcome changes the stored record and the
      // applicant's next call sees it.
      end(outcome) {
        if (outcome === 'approve') approve(place, application)
        else Object.assign(application, { status: STATUS.rejected, rejectReason: '资料不清晰，请重新提交' })
      },
    })
})

/**
 * The base of the seeds below. Each one overlays its own address and adds the shop name that is
 * left out here.
 */
const SAMPLE: Omit<ShopApplyForm, 'shopName'> = {
  shopType: 'street',
  addressProvince: '浙江省',
  addressCity: '杭州市',
  addressCounty: '西湖区',
  addressName: '和平广场',
  addressLongitude: '120.114',
  addressLatitude: '30.288',
  addressDetail: '和平广场一层108号',
  area: 86,
  rent: 12000,
  aroundBusiness: ['food'],
  aroundBusinessScope: '',
  aroundBrand: '青禾优选',
  innerPicture: [photo('wide', 'shopping-bags')],
  outerPicture: [photo('wide', 'convenience-store')],
  aroundPicture: [photo('wide', 'cityscape')],
  video: [CLIP],
  tradeNo: '',
  payPicture: '',
  sbPicture: [],
}

/**
 * Covers only what differs between the seeds; province and city stay those of the sample.
 */
const at = (
  addressCounty: string,
  addressDetail: string,
  addressLongitude: string,
  addressLatitude: string,
) => ({
  addressCounty,
  addressName: addressDetail,
  addressDetail,
  addressLongitude,
  addressLatitude,
})

/**
 * The status is required; whatever else is given replaces a generated value.
 */
type Seed = Partial<Application> & Pick<Application, 'status'>
/**
 * The order sets the ids and ages, so inserting a seed in the middle renumbers those after it.
 */
const SEEDS: [name: string, address: Partial<ShopApplyForm>, more: Seed][] = [
  ['武林店', at('拱墅区', '延安路530号一层', '120.163', '30.271'), { status: STATUS.opened }],
  [
    '城西店',
    at('西湖区', '文二西路551号一层', '120.078', '30.289'),
    { status: STATUS.rejected, rejectReason: '门店外部图片看不清门头，请重新拍摄' },
  ],
  ['和平广场店', {}, { status: STATUS.payment }],
  ['文教区店', at('西湖区', '文三路259号一层', '120.132', '30.277'), { status: STATUS.realName }],
]

// Only tenants whose config allows agents several shops get seeds; elsewhere the list starts out
// empty.
worldOpened.listen((place) => {
  const { config, companyId } = place.tenant
  if (!config.mine?.agent?.mutipleShop) return
  // Ids run from 801. With four seeds at 9 days apart, the first is 36 days old and the last 9.
  // The sample is cloned because a supplement pushes into `sbPicture`, which would otherwise be
  // shared between seeds and places.
  for (const [index, [shopName, address, more]] of SEEDS.entries())
    applications(place).push({
      id: 801 + index,
      userId: companyId + 1,
      time: now(place) - (SEEDS.length - index) * 9 * DAY,
      form: { ...structuredClone(SAMPLE), ...address, shopName },
      shopId: more.status === STATUS.opened ? companyId + 21 : undefined,
      ...more,
    })
})

/**
 * Turns a table into the list that the form's pickers show, in the order of its keys.
 */
const typeList = (names: Record<string, string>) =>
  Object.entries(names).map(([type, typeStr]) => ({ type, typeStr }))
/**
 * Accepts exactly the keys of a table. The group keeps both anchors around all the choices;
 * without it they would bind only to the first and the last.
 */
const keyOf = (names: object) => text(new RegExp(`^(${Object.keys(names).join('|')})$`))
/**
 * Takes plain decimals such as "120.114" or "-7", but not "1e3" or ".5". The form keeps
 * coordinates as text, and they are turned into numbers where distances are measured.
 */
const coordinate = text(/^-?\d+(\.\d+)?$/)
const files = listOf(text())
/** It is always sent, but may be empty. */
const anyText = { read: (value: unknown) => optional(text()).read(value) ?? '' }

export const endpoints: Area = {
  'GET /api/shopApply/openQuato/get': endpoint({ answer: (call) => ({ nAvailable: quotaOf(call) }) }),
  'GET /api/shopApply/validOpenQuota': endpoint({ answer: (call) => ({ isValid: quotaOf(call) > 0 }) }),
  'GET /api/shopApply/shopType/list': endpoint({ answer: () => typeList(SHOP_TYPES) }),
  'GET /api/shopApply/aroundBusiness/list': endpoint({ answer: () => typeList(BUSINESSES) }),
  'GET /api/shopApply/list': endpoint({
    params: paging,
    // New applications are added at the end, so reversing puts the latest first. A draft that was
    // handed in again keeps its old place.
    answer: (call) =>
      paged(
        applicationsOf(call)
          .map((one) => toRecord(call, one))
          .reverse(),
        call.params,
      ),
  }),
  'GET /api/shopApply/status': endpoint({
    params: { id: optional(id()) },
    // Without an id the answer is null and no application is moved on.
    answer: (call) => (call.params.id ? toRecord(call, findApplication(call, call.params.id)) : null),
  }),
  /** Until the store opens, its code leads to the head shop. */
  'GET /api/shopApply/shopQRCode': endpoint({
    params: { applyShopId: id() },
    answer(call) {
      // The default applies while the application has no `shopId`, that is, until it is opened.
      const { shopId = findShop(call).shop_id } = findApplication(call, call.params.applyShopId)
      return qrCode(call, `/pages/index?shop_id=${shopId}`)
    },
  }),
  'GET /api/shopApply/authorizeImage': endpoint({
    params: { applyShopId: id() },
    answer(call) {
      // Any status but opened gives the picture that says it is not yet authorised, so the page
      // has something to show at each step.
      const { status, form } = findApplication(call, call.params.applyShopId)
      return splash('trophy', status === STATUS.opened ? '门店授权书' : '尚未授权', form.shopName)
    },
  }),
  'GET /api/shopApply/addressValid': endpoint({
    params: { longitude: number(-180, 180), latitude: number(-90, 90) },
    answer(call) {
      // The same test runs again when the form is handed in, as another store may have opened in
      // between.
      const validMsg = objectionTo(call, call.params)
      return { isValid: !validMsg, validMsg }
    },
  }),
  /** It takes the place of one that was started over. */
  'POST /api/shopApply/add': endpoint({
    params: {
      shopName: text(/^.{1,30}$/),
      shopType: keyOf(SHOP_TYPES),
      addressProvince: text(),
      addressCity: anyText,
      addressCounty: anyText,
      addressName: text(),
      addressLongitude: coordinate,
      addressLatitude: coordinate,
      addressDetail: text(),
      area: number(0.01),
      rent: number(0),
      aroundBusiness: listOf(keyOf(BUSINESSES)),
      aroundBusinessScope: anyText,
      aroundBrand: text(),
      innerPicture: files,
      outerPicture: files,
      aroundPicture: files,
      video: files,
      tradeNo: anyText,
      payPicture: anyText,
      sbPicture: files,
    },
    // Everything is checked before anything is stored, so a refused form leaves no trace and an
    // existing draft stays a draft.
    answer(call) {
      // A trade number or payment picture sent along is discarded. They count only when they come
      // with the proof of payment, as the review reads a trade number as paid.
      const form = { ...call.params, tradeNo: '', payPicture: '' }
      const { innerPicture, outerPicture, aroundPicture, video } = form
      // Only applications in review are compared, so the same form may be sent again after a
      // rejection.
      const inReview = applicationsOf(call).filter(({ status }) => status === STATUS.review)
      // Compares by content, lists of pictures included. It comes before the quota, so a double
      // tap on the last free place is told of the repeat and not of the quota.
      if (inReview.some((one) => isDeepStrictEqual(one.form, form)))
        throw new Refusal(1, '该申请已提交，请勿重复提交')
      if (quotaOf(call) <= 0) throw new Refusal(400, '剩余开店审核名额不足')
      if ([innerPicture, outerPicture, aroundPicture, video].some((list) => !list.length))
        throw new Refusal(400, '请上传门店图片和视频')
      // The distance is measured on numbers, while the form itself keeps the text.
      const position = { longitude: Number(form.addressLongitude), latitude: Number(form.addressLatitude) }
      const objection = objectionTo(call, position)
      if (objection) throw new Refusal(400, objection)
      // Made once for both ways below, so a reused draft and a new application end up with the
      // same fields.
      const handedIn = { userId: call.userId, status: STATUS.review, time: now(call), form }
      // The first draft is overwritten and keeps its id; a new id is drawn only when there is
      // none.
      const draft = applicationsOf(call).find(({ status }) => status === STATUS.draft)
      if (draft) Object.assign(draft, handedIn)
      else applications(call).push({ id: nextId(call), ...handedIn })
    },
  }),
  'POST /api/shopApply/putAudit': endpoint({
    params: { id: id(), tradeNo: text(/^.{1,64}$/), payPicture: text() },
    answer(call) {
      const { tradeNo, payPicture } = call.params
      // Asking for the payment status makes a second proof fail while the first is in review.
      const application = findApplication(call, call.params.id, STATUS.payment)
      // The trade number goes into the form before the status changes, since it is what makes the
      // coming review open the store.
      Object.assign(application.form, { tradeNo, payPicture })
      application.status = STATUS.review
    },
  }),
  'POST /api/shopApply/reset': endpoint({
    params: { id: id() },
    answer(call) {
      // Only a rejected application can be started over. The reason is cleared so that it doesn't
      // show on the next attempt.
      const application = findApplication(call, call.params.id, STATUS.rejected)
      Object.assign(application, { status: STATUS.draft, rejectReason: undefined })
    },
  }),
  'POST /api/shopApply/supplement/input': endpoint({
    params: { id: id(), data: files },
    answer(call) {
      if (!call.params.data.length) throw new Refusal(400, '请上传补充图片')
      // Pictures are appended to those already there, and only for a store that is open. The check
      // for an empty list comes first, so that answer doesn't depend on the application.
      findApplication(call, call.params.id, STATUS.opened).form.sbPicture.push(...call.params.data)
    },
  }),
}
