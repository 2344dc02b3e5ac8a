/// <reference types="vite/client" />

interface ViteTypeOptions {
  /**
   * Only the presence of this key matters, not its type: it makes Vite drop the catch-all for
   * unknown settings, so a misspelt name becomes a type error.
   */
  strictImportMetaEnv: unknown
}

/** The settings in .env. The environment has them all as texts. */
interface ImportMetaEnv {
  /**
   * Vite puts these texts into the code when it builds, so a change in .env takes effect only with
   * a new build or a restarted dev server.
   */
  readonly VITE_PLATFORM_CODE: string
  readonly VITE_LIVE_PLATFORM_CODES: string
  /**
   * Being a text, even "false" or "0" counts as true in a bare condition; compare it with the
   * expected word.
   */
  readonly VITE_ONLINE: string
  readonly VITE_WXWORK: string
  readonly VITE_CHAT_CLIENT_SCRIPT: string
  readonly VITE_PRODUCT_URL: string
  /**
   * The declaration promises a text but checks nothing: a setting left out of .env is `undefined`
   * when it is read.
   */
  readonly VITE_TEST_URLS: string
  readonly VITE_LOG_HOST: string
  readonly VITE_TEST_LOG_HOST: string
  readonly VITE_STATIC_HOST: string
  readonly VITE_MAP_SERVICE_URL: string
  readonly VITE_MAP_TILE_URL: string
  readonly VITE_MAP_TILE_CREDIT: string
  readonly VITE_MAP_MARKER_PICTURE: string
  readonly VITE_CONSOLE_URL: string
  readonly VITE_MESS_SALT: string
  readonly VITE_CHAT_APP_ID: string
  readonly VITE_CHAT_APP_KEY: string
  readonly VITE_SHARE_WEB_URL: string
  readonly VITE_LIVE_SHARE_ID: string
  readonly VITE_CODE_SHORT_LINK_HOST: string
  readonly VITE_INVITE_BG: string
  readonly VITE_WECHAT_ICON: string
  readonly VITE_ALIPAY_ICON: string
  readonly VITE_UNION_PAY_ICON: string
  readonly VITE_MERCHANT_GUIDE_URL: string
  readonly VITE_PARTNER_ORDER_URL: string
  readonly VITE_REPORT_HOST: string
  readonly VITE_REPORT_TOKEN: string
  readonly VITE_TEST1_REPORT_TOKEN: string
  readonly VITE_TEST5_REPORT_HOST: string
  readonly VITE_TEST5_REPORT_TOKEN: string
  readonly VITE_CERTIFICATE_BG: string
  readonly VITE_MEMBER_INVITE_PICTURE: string
  readonly VITE_FANS_PICTURE: string
  readonly VITE_SUBSIDY_ICON: string
  readonly VITE_GOOD_NEWS_PICTURE: string
  readonly VITE_LIVE_POSTER_FRAME: string
  readonly VITE_ID_CARD_EXAMPLE: string
  readonly VITE_ID_CARD_HELD_EXAMPLE: string
  readonly VITE_LICENCE_EXAMPLE: string
  readonly VITE_BYLAWS_EXAMPLE: string
  readonly VITE_BILL_SOURCE_PICTURE: string
  readonly VITE_SECKILL_BADGE: string
  readonly VITE_GROUP_BUY_BADGE: string
  readonly VITE_CHAT_GOODS_PICTURE: string
  readonly VITE_CHAT_LINK_PREFIX: string
  readonly VITE_ENTRY_PICTURE: string
  readonly VITE_UPDATE_URL: string
  readonly VITE_UPDATE_DIGEST_URL: string
}
