/*
 * Opens the home page in each company and without a user, then decorated pages by uri and the
 * pages that show a picture.
 */
import { COMPANIES } from '../phone'
import type { Addresses } from '.'

const PICTURE = '/media/square/0/red-apple.svg'
/**
 * The src parameters get the encoded path, the img parameter the plain one.
 */
const picture = encodeURIComponent(PICTURE)

export const addresses: Addresses = [
  ...COMPANIES.map((company) => ({ address: '/pages/index', company })),
  { address: '/pages/index', user: 'none' },
  '/pages/home/page?uri=page_101',
  '/pages/home/page?uri=102',
  '/pages/index?name=me',
  { address: '/pages/home/page?uri=page_201', company: 'dealer' },
  `/pages/home/webview?src=${picture}`,
  `/pages/saveimg?img=${PICTURE}`,
  `/pages_sub/image?src=${picture}`,
]
