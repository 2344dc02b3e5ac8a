import { playPayment } from './sheets/providers'

interface WechatPayRequest {
  provider: 'wxpay'
  orderInfo: string
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

interface AlipayRequest {
  provider: 'alipay'
  orderInfo: string
}

export type PaymentRequest = WechatPayRequest | AlipayRequest

export interface PaymentResult {
  errMsg: string
}

export interface Payment {
  /** Rejects with a PaymentResult when the payment fails or is cancelled. */
  pay(request: PaymentRequest): Promise<PaymentResult>
}

/** The end of a payment as the phone words it. */
const ENDS = {
  paid: 'requestPayment:ok',
  failed: 'requestPayment:fail',
  cancelled: 'requestPayment:fail cancel',
}

export const payment: Payment = {
  async pay(request) {
    const errMsg = ENDS[await playPayment(request)]
    if (errMsg === ENDS.paid) return { errMsg }
    throw { errMsg } satisfies PaymentResult
  },
}
