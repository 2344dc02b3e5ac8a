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
