import { version } from '../../package.json'

/** Which app this is. */
export const release = { version, channel: '' }

/**
 * Beside the development server, stand-ins play WeChat, Alipay and what only a phone can do. Customers must never
 * meet them.
 */
export const hasStandIns =
  ['development', 'test'].includes(import.meta.env.MODE) && !import.meta.env.VITE_PRODUCT_URL
