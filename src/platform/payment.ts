export interface WechatPayRequest {
  provider: 'wxpay'
  orderInfo: string
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

export interface AlipayRequest {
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

/** The end of the payment as the phone words it, by what the user picks in the browser. */
const OUTCOMES = {
  支付成功: 'requestPayment:ok',
  支付失败: 'requestPayment:fail',
  取消支付: 'requestPayment:fail cancel',
}

export const payment: Payment = {
  async pay({ provider }) {
    const { chooseOutcome } = await import('./sheets/dialogs')
    const errMsg = await chooseOutcome(provider === 'wxpay' ? '微信支付' : '支付宝', OUTCOMES)
    if (errMsg === OUTCOMES.支付成功) return { errMsg }
    throw { errMsg: errMsg ?? OUTCOMES.取消支付 } satisfies PaymentResult
  },
}
