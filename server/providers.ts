import encodeQR from 'qr'
import { checkCode, sendCode } from './codes'
import { Refusal } from './endpoint'
import { yuanText } from './model/amounts'
import { operation } from './model/atomically'
import { now } from './model/clock'
import { nextId } from './model/ids'
import { catchUp } from './model/opening'
import { findOrder, orders, payApart, paymentOf } from './model/orders'
import {
  CHANNELS,
  delayNotice,
  type Outcome,
  type Payment,
  type PaymentPart,
  pay,
  payments,
  settlePart,
  takeNotice,
  waitingPart,
} from './model/payments'
import { signal } from './model/signal'
import { tenants } from './tenants'
import { escapeText, type Media, webPage } from './webPage'
import { memory, type Place, type World } from './world'

// What lies outside the company: WeChat, Alipay and the signing platforms. An area hands the app what the
// functions below give; the outcome comes back here, not through the app.

export const PROVIDERS = '/dev/provider'

/** The page on which a part is paid or a contract signed. It also takes the outcome. */
export const providerPage = ({ id }: { id: number }) => `${PROVIDERS}/${id}`

/** The pictures of codes that lead to a provider's page, with what is done there. */
const CODES = new Map([
  ['code.svg', '付款'],
  ['auth.svg', '认证'],
])

export const payeeCode = (part: { id: number }) => `${providerPage(part)}/code.svg`
export const authorisationCode = (errand: { id: number }) => `${providerPage(errand)}/auth.svg`

/** The order text for the Alipay app. The browser's stand-in reads `notify_url` of it. */
export const alipayOrder = (part: PaymentPart) =>
  String(new URLSearchParams({ out_trade_no: String(part.id), notify_url: providerPage(part) }))

/** The record for WeChat Pay. With `isJumpMini: true` beside it, an order is paid in the mini program. */
export const wxpayRecord = (part: PaymentPart) => ({
  mch_id: '1900000001',
  nonce_str: part.id.toString(36),
  paysign: 'development',
  timestamp: String(Math.floor(part.time / 1000)),
  package: String(new URLSearchParams({ prepay_id: String(part.id), notify_url: providerPage(part) })),
  signtype: 'MD5',
})

export interface Signing {
  id: number
  userId: number
  /** Its title, by which the area knows it. */
  contract: string
  state: 'waiting' | 'signed' | 'declined'
  time: number
  /** Where it is signed with a texted code: the phone that has got it. */
  phone?: string
}

const signings = memory((): Signing[] => [])

export const contractSigned = signal<[signing: Signing]>()

/** The newest time that the user was asked to sign the contract. */
export const findSigning = (place: Place, userId: number, contract: string) =>
  signings(place).findLast((one) => one.userId === userId && one.contract === contract)

/** The address of the page on which a user signs a contract. With a phone, a code for it is texted there. */
export function signingPage(place: Place, userId: number, contract: string, phone?: string): string {
  if (phone) sendCode(place, contract, phone)
  const known = findSigning(place, userId, contract)
  if (known?.state === 'waiting') return providerPage(Object.assign(known, { phone }))
  const signing: Signing = { id: nextId(place), userId, contract, phone, state: 'waiting', time: now(place) }
  signings(place).push(signing)
  return providerPage(signing)
}

const sign = operation((place, signing: Signing, isSigned: boolean, code?: string) => {
  if (isSigned && signing.phone) checkCode(place, signing.contract, signing.phone, code ?? '')
  signing.state = isSigned ? 'signed' : 'declined'
  if (isSigned) contractSigned.tell(place, signing)
})

/** What waits for somebody outside the app: for the user at a provider, or for the merchant. */
export interface Errand {
  id: number
  title: string
  /** The orders that it pays. The mini program knows one of them, and pays that alone. */
  orderIds: number[]
  /** The texts of its buttons, by their outcomes. */
  choices: Record<string, string>
  /** Its form takes a texted code, which the page's address may bring along. */
  asksCode?: boolean
  end(outcome: string, code?: string, orderId?: number): void
}

/** An area adds what waits in it. */
export const errandsWanted = signal<[errands: Errand[]]>()

const PAYING: Record<Outcome | 'late', string> = {
  paid: '确认付款',
  late: '支付成功，稍后通知',
  failed: '付款失败',
  cancelled: '取消付款',
}

/** What becomes of a notice that waits. Without it, the server learns of the payment only by asking. */
const LATE = { arrives: '通知到达', onRequest: '仅供查询' }

/** What can be done about a part that its payer pays, by the outcomes of the errand's form. */
function endPaying(place: Place, payment: Payment, part: PaymentPart, outcome: string) {
  switch (outcome as keyof typeof PAYING | keyof typeof LATE) {
    case 'late':
      return delayNotice(place, payment, part, 'underWay')
    case 'onRequest':
      return delayNotice(place, payment, part, 'paid')
    case 'arrives':
      return takeNotice(place, payment, part)
    default:
      return settlePart(place, payment, part, outcome as Outcome)
  }
}

/** What the mini program pays, as `/api/order/pay/new` opens it there. */
function payAlone(place: Place, orderId: number, { channel, way }: PaymentPart) {
  const order = findOrder(place, orderId)
  payApart(place, order)
  const payment = paymentOf(place, order)
  return { payment, part: waitingPart(payment) ?? pay(place, payment, { channel, way }) }
}

function errandsOf(place: Place): Errand[] {
  const paying = payments(place).flatMap((payment): Errand | [] => {
    const part = waitingPart(payment)
    if (!part || CHANNELS[part.channel].endedBy !== 'payer') return []
    return {
      id: part.id,
      title: `${CHANNELS[part.channel].name} · ${payment.title} ${yuanText(part.amount)}`,
      orderIds: orders(place).flatMap((order) => (paymentOf(place, order) === payment ? order.id : [])),
      choices: part.lateNotice ? LATE : PAYING,
      end(outcome, _code, orderId) {
        const paid = orderId ? payAlone(place, orderId, part) : { payment, part }
        if (paid.part) endPaying(place, paid.payment, paid.part, outcome)
      },
    }
  })
  const signing = signings(place).flatMap((one): Errand | [] => {
    if (one.state !== 'waiting') return []
    return {
      id: one.id,
      title: `电子签约 · ${one.contract}`,
      orderIds: [],
      choices: { signed: '同意并签署', declined: '拒绝签署' },
      asksCode: !!one.phone,
      end: (outcome, code) => sign(place, one, outcome === 'signed', code),
    }
  })
  const errands = [...paying, ...signing]
  errandsWanted.tell(place, errands)
  return errands
}

/** Of all companies: a provider's address names none. */
function allErrands(world: World): Errand[] {
  return tenants.flatMap((tenant) => {
    const place = { world, tenant }
    if (!errandsOf(place).length) return []
    catchUp(place)
    return errandsOf(place)
  })
}

const CONTROL = 'display:block;box-sizing:border-box;width:100%;min-height:44px;margin:12px 0;font:inherit'

function writeForm(errand: Errand, code = ''): string {
  const buttons = Object.entries(errand.choices).map(
    ([outcome, text]) => `<button name="outcome" value="${outcome}" style="${CONTROL}">${text}</button>`,
  )
  const title = `<p>${escapeText(errand.title)}</p>`
  const input = `<input name="code" placeholder="短信验证码" value="${code.replace(/\D/g, '')}" style="${CONTROL}">`
  return `<form method="post" action="${providerPage(errand)}">${title}${errand.asksCode ? input : ''}${buttons.join('')}</form>`
}

function drawCode(address: string, purpose: string): Media {
  const code = encodeQR(address, 'svg').replace('<svg ', '<svg width="300" height="300" ')
  const hint = `<text x="150" y="312" text-anchor="middle" font-size="13">在新标签页打开 ${PROVIDERS} ${purpose}</text>`
  const content = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 324">${code}${hint}</svg>`
  return { type: 'image/svg+xml', content }
}

const tell = (status: number, title: string, body = '') => ({ status, ...webPage(title, body) })

/**
 * The providers' side: "/" lists all that waits, "/<id>" and "/order/<order id>" show one, and a form posted
 * there with `outcome` ends it.
 */
export function answerProvider(world: World, url: URL, form?: URLSearchParams): Media & { status: number } {
  const [first, second = ''] = url.pathname.slice(PROVIDERS.length + 1).split('/')
  const purpose = CODES.get(second)
  if (purpose) return { status: 200, ...drawCode(`${url.origin}${PROVIDERS}/${first}`, purpose) }
  const errands = allErrands(world)
  if (!first)
    return tell(
      200,
      '待处理的付款、签约与售后',
      errands.map((one) => writeForm(one)).join('') || '<p>暂无，请刷新</p>',
    )
  const orderId = first === 'order' ? Number(second) : undefined
  const errand = errands.find(({ id, orderIds }) =>
    orderId ? orderIds.includes(orderId) : id === Number(first),
  )
  if (!errand) return tell(404, '已处理或已关闭')
  const outcome = form?.get('outcome') ?? ''
  const code = (form ?? url.searchParams).get('code') ?? ''
  if (!Object.hasOwn(errand.choices, outcome))
    return tell(form ? 400 : 200, '请确认', writeForm(errand, code))
  try {
    errand.end(outcome, code, orderId)
    return tell(200, '已提交', '<p>请返回应用查看结果</p>')
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return tell(409, error.msg, errand.asksCode ? writeForm(errand) : '')
  }
}
