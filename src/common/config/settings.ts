/** Addresses and keys of single features. A new one also gets a line in .env and in env.d.ts. */
export function readSettings(env: ImportMetaEnv) {
  return {
    /** The short-link host of the issuer of anti-counterfeit codes. */
    codeShortLinkHost: env.VITE_CODE_SHORT_LINK_HOST,
    /** The log hosts of usage tracking: production, and the test hosts with "{line}" for their number. */
    logHost: env.VITE_LOG_HOST,
    testLogHost: env.VITE_TEST_LOG_HOST,
    /** The console that customer service works in. */
    consoleUrl: env.VITE_CONSOLE_URL,
    chatAppId: env.VITE_CHAT_APP_ID,
    chatAppKey: env.VITE_CHAT_APP_KEY,
    /** Shown on the chat's goods card when a goods has no picture. */
    chatGoodsPicture: env.VITE_CHAT_GOODS_PICTURE,
    /** How the addresses of the outside customer-service chat begin. */
    chatLinkPrefix: env.VITE_CHAT_LINK_PREFIX,
    /** Stands in for the picture of a quick entry. */
    entryPicture: env.VITE_ENTRY_PICTURE,
    /** The test package of the developer page, and where its digest is published. */
    updateUrl: env.VITE_UPDATE_URL,
    updateDigestUrl: env.VITE_UPDATE_DIGEST_URL,
    livePlatformCodes: env.VITE_LIVE_PLATFORM_CODES.split(',').map((code) => code.trim()),
    /** The mini program of the live-only build. */
    liveShareId: env.VITE_LIVE_SHARE_ID,
    inviteBg: env.VITE_INVITE_BG,
    certificateBg: env.VITE_CERTIFICATE_BG,
    /** At the top of the invitation page, and in the fans block and the subsidy line of the member home. */
    memberInvitePicture: env.VITE_MEMBER_INVITE_PICTURE,
    fansPicture: env.VITE_FANS_PICTURE,
    subsidyIcon: env.VITE_SUBSIDY_ICON,
    /** With "{name}" for each picture of the good-news posters. */
    goodNewsPicture: env.VITE_GOOD_NEWS_PICTURE,
    livePosterFrame: env.VITE_LIVE_POSTER_FRAME,
    /** The examples beside the pictures of a certification. */
    idCardExample: env.VITE_ID_CARD_EXAMPLE,
    idCardHeldExample: env.VITE_ID_CARD_HELD_EXAMPLE,
    licenceExample: env.VITE_LICENCE_EXAMPLE,
    bylawsExample: env.VITE_BYLAWS_EXAMPLE,
    /** The picture of a bill's source, with "{source}" for its key. */
    billSourcePicture: env.VITE_BILL_SOURCE_PICTURE,
    mapMarkerPicture: env.VITE_MAP_MARKER_PICTURE,
    seckillBadge: env.VITE_SECKILL_BADGE,
    groupBuyBadge: env.VITE_GROUP_BUY_BADGE,
    /** Of merchant accounts: the pay ways, and the provider's guide. */
    wechatIcon: env.VITE_WECHAT_ICON,
    alipayIcon: env.VITE_ALIPAY_ICON,
    unionPayIcon: env.VITE_UNION_PAY_ICON,
    merchantGuideUrl: env.VITE_MERCHANT_GUIDE_URL,
    /** The partner's page that signs a user in and shows an order. */
    partnerOrderUrl: env.VITE_PARTNER_ORDER_URL.replace(/^\//, `${window.location.origin}/`),
    /** Where the report of a goods is shared, by environment. */
    reports: {
      prd: { host: env.VITE_REPORT_HOST, shareToken: env.VITE_REPORT_TOKEN },
      test1: { host: env.VITE_REPORT_HOST, shareToken: env.VITE_TEST1_REPORT_TOKEN },
      test5: { host: env.VITE_TEST5_REPORT_HOST, shareToken: env.VITE_TEST5_REPORT_TOKEN },
    },
    /** The host of the static pictures; else the app's folder, which needn't be the root of its site. */
    staticHost: env.VITE_STATIC_HOST || '.',
  }
}

export type BuildSettings = ReturnType<typeof readSettings>
