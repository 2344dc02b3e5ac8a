/*
 * Lets a merchant with an open account apply for payment channels, and reports where each of them
 * stands. Applications are kept newest first, and a channel's status is simply that of the user's
 * newest application for it. Errands decide the waiting ones. Consent for WeChat is a separate
 * record, made when its code is first asked for and finished by an errand of its own.
 */
import { type Area, endpoint, id, listOf, oneOf, paged, paging, Refusal, text } from '../../endpoint'
import { now, timeText } from '../../model/clock'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { authorisationCode, errandsWanted } from '../../providers'
import { memory } from '../../world'
import { merchantsOf } from './accounts'

/**
 * Sent to pages as they are. Zero is a real status here, so tests for a missing one must not rely
 * on truthiness.
 */
export const STATUS = { applying: 0, opened: 1, failed: 2 } as const

const WECHAT = 10
/**
 * Their order is also the order of the groups in the overview by way of payment.
 */
const PAY_WAYS = [WECHAT, 20, 40]
/**
 * Each channel belongs to one way of payment, and names may repeat across ways, so it has to be
 * identified by payChannelId.
 */
const CHANNELS = [
  { payChannelId: 11, payWay: 10, payName: '小程序支付', description: '顾客在微信小程序内付款，费率 0.38%' },
  { payChannelId: 12, payWay: 10, payName: 'APP支付', description: '顾客从应用跳转微信付款，费率 0.6%' },
  { payChannelId: 13, payWay: 10, payName: '付款码支付', description: '收银台扫顾客的付款码，费率 0.38%' },
  { payChannelId: 21, payWay: 20, payName: 'APP支付', description: '顾客从应用跳转支付宝付款，费率 0.6%' },
  { payChannelId: 22, payWay: 20, payName: '当面付', description: '顾客在门店扫码付款，费率 0.38%' },
  { payChannelId: 41, payWay: 40, payName: '云闪付', description: '顾客用云闪付扫码付款，费率 0.3%' },
]

/**
 * One request for one channel. A failed one stays in the list as history when the user applies
 * again.
 */
interface ChannelApplication {
  id: number
  userId: number
  channelId: number
  status: number
  servicePhone: string
  time: number
}

/** The newest first. */
export const channelApplications = memory((): ChannelApplication[] => [])

/** By user: WeChat wants a merchant's own consent, once. */
const authorisations = memory(() => new Map<number, { id: number; isGiven?: boolean }>())

const channelsOf = (payWay: number) => CHANNELS.filter((channel) => channel.payWay === payWay)
const findChannel = (id: number) => CHANNELS.find(({ payChannelId }) => payChannelId === id)
const applicationsOf = (user: Shopper) =>
  channelApplications(user).filter(({ userId }) => userId === user.userId)
/**
 * Finds the newest application because new ones are put in front. With a failed one and a later
 * one still waiting, the answer is applying; without any it is undefined.
 */
const statusOf = (user: Shopper, id: number) =>
  applicationsOf(user).find(({ channelId }) => channelId === id)?.status
/**
 * A channel never applied for counts like a failed one, so both may be applied for. It has to be
 * ?? here: with || the 0 of a waiting application would turn into 2 and the channel would look
 * free.
 */
const isFree = (user: Shopper, id: number) => (statusOf(user, id) ?? STATUS.failed) === STATUS.failed

errandsWanted.listen((place, errands) => {
  for (const application of channelApplications(place).filter(({ status }) => status === STATUS.applying))
    errands.push({
      id: application.id,
      title: `支付功能审核 · ${findChannel(application.channelId)?.payName}`,
      orderIds: [],
      choices: { opened: '同意开通', failed: '驳回' },
      end(outcome) {
        // Changes the stored application, so a channel that failed is free again at once.
        application.status = outcome === 'opened' ? STATUS.opened : STATUS.failed
      },
    })
  // Records exist only for users who have asked for the code, and each is offered until consent is
  // given.
  for (const authorisation of authorisations(place).values())
    if (!authorisation.isGiven)
      errands.push({
        id: authorisation.id,
        title: '微信商户认证',
        orderIds: [],
        choices: { given: '确认授权' },
        end() {
          authorisation.isGiven = true
        },
      })
})

const payWay = oneOf(...PAY_WAYS)

export const endpoints: Area = {
  'GET /api/get/pay/channel/getIncomingByPayWay': endpoint({
    // A channel without an application appears in none of the three groups but still counts in
    // payLength. With one of WeChat's three channels opened and the others untouched, payLength is
    // 3 and the opened group holds one.
    answer: (call) =>
      PAY_WAYS.map((payWay) => ({
        payWay,
        payLength: channelsOf(payWay).length,
        stateList: [STATUS.opened, STATUS.applying, STATUS.failed].map((status) => {
          const group = channelsOf(payWay).filter(
            ({ payChannelId }) => statusOf(call, payChannelId) === status,
          )
          return {
            status,
            payTypeNames: group.map(({ payName }) => payName).join('、'),
            payTypes: group.map(({ payChannelId }) => payChannelId),
          }
        }),
      })),
  }),
  'GET /api/get/pay/channel/list': endpoint({
    params: { payWay },
    // The state here has its own numbers, other than STATUS: 1 may be applied for, 0 is opened
    // already and 2 is waiting for a decision.
    answer: (call) =>
      channelsOf(call.params.payWay).map(({ payChannelId, payName, description }) => ({
        payChannelId,
        payName,
        description,
        state: isFree(call, payChannelId) ? 1 : statusOf(call, payChannelId) === STATUS.opened ? 0 : 2,
      })),
  }),
  'GET /api/apply/pay/channel/list': endpoint({
    params: { ...paging, payWay },
    answer(call) {
      // Lists every application, so a channel that failed and was tried again shows up twice.
      const rows = applicationsOf(call)
        .filter(({ channelId }) => findChannel(channelId)?.payWay === call.params.payWay)
        .map(({ id, channelId, status, servicePhone, time }) => ({
          id,
          payName: findChannel(channelId)?.payName,
          status,
          remark: status === STATUS.failed ? '客服电话无人接听，请核实后重新申请' : undefined,
          servicePhone,
          createdTime: timeText(time),
        }))
      return paged(rows, call.params)
    },
  }),
  'POST /api/apply/pay/channel': endpoint({
    params: { payChannelIds: listOf(id()), servicePhone: text(/^[\d\s+-]+$/) },
    answer(call) {
      const {
        userId,
        params: { payChannelIds, servicePhone },
      } = call
      if (!merchantsOf(call).some(({ state }) => state === 'open')) throw new Refusal(400, '请先开通收款账户')
      // All or nothing: a single unknown or taken channel refuses the request before anything is
      // stored.
      if (!payChannelIds.length || !payChannelIds.every((id) => findChannel(id) && isFree(call, id)))
        throw new Refusal(400, '所选支付功能不可申请')
      // The check above does not notice an id sent twice, as nothing is stored by then. The set
      // turns [11, 11] into one application.
      for (const channelId of new Set(payChannelIds))
        channelApplications(call).unshift({
          id: nextId(call),
          userId,
          channelId,
          status: STATUS.applying,
          servicePhone,
          time: now(call),
        })
    },
  }),
  'GET /api/apply/pay/channel/wx/code/url': endpoint({
    answer(call) {
      // Consent matters only to those who have applied for a WeChat channel, whatever came of it.
      if (!applicationsOf(call).some(({ channelId }) => findChannel(channelId)?.payWay === WECHAT))
        return null
      // An existing record is used again, so asking repeatedly neither adds errands nor loses a
      // consent already given.
      const authorisation = authorisations(call).get(call.userId) ?? { id: nextId(call) }
      authorisations(call).set(call.userId, authorisation)
      return authorisation.isGiven ? null : authorisationCode(authorisation)
    },
  }),
}
