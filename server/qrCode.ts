import { encodeQR } from 'qr'
import type { Call } from './endpoint'
import { originOf } from './origin'

export const drawCode = (text: string) => encodeQR(text, 'data-url', { border: 1, scale: 8 })

/** The picture of a code that opens a page of the app, in the company that has made it. */
export const qrCode = ({ headers, tenant }: Pick<Call, 'headers' | 'tenant'>, address: string) =>
  drawCode(`${originOf(headers)}/#${address}${address.includes('?') ? '&' : '?'}header=${tenant.code}`)
