import { encodeQR } from 'qr'
import type { Call } from './endpoint'

/** The picture of a code that opens a page of the app. */
export const qrCode = ({ headers }: Pick<Call, 'headers'>, address: string) =>
  encodeQR(`http://${headers.host}/#${address}`, 'data-url', { border: 1, scale: 8 })
