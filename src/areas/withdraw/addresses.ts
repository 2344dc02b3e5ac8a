import type { Id } from '@/common/api'
import { pageAddress } from '@/common/method'

/** `t` is the road and `ac` the account's type; an `id` replaces the bound card. */
export const bindCardPage = (query: { t: Id; ac?: Id; id?: 1; shop?: 1 | '' }) =>
  pageAddress('/pages_four/member/bind_card', query)

/** The certificate and the contract that a withdrawal needs; the withdrawal that follows is from the same account. */
export const signingPage = (isShop: boolean) =>
  pageAddress('/pages_sub/account/telegraph', isShop ? { shop: 1 } : {})

/** Of an address that has been trusted. */
export const webPage = (src: string) => pageAddress('/pages/home/webview', { src })

/** The storage key of the certificates that were picked for the upload page. */
export const PICKED_CERTIFICATES = 'upload_certification'

export const MOST_CERTIFICATES = 9
