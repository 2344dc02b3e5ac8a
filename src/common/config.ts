export interface TestLine {
  url: string
  name: string
}

/** The settings of the build and what is worked out from the phone at start. Part of it is read at every call. */
export interface Config {
  isOnline: boolean
  product_url: string
  test_url: TestLine[]
  /** The base address of the current line; with `ws`, its socket address. */
  getBaseUrl(ws?: boolean): string
  messSalt: string
  version: string
  platform: 'app' | 'h5' | 'wx'
  isAndroid: boolean
  isIphoneX: boolean
  shareWebUrl: string
  header_platform: string
  isDvBo: boolean
  isCanLive: boolean
  ua: string
  tansformPage: Record<string, string>
  noTokenPages: string[]
  isWxwork: boolean
  isWeChat: boolean
  isPc: boolean
  isShangZhiBo: boolean
  host: string
  /** Build settings of single features. */
  settings: BuildSettings
}

/** Addresses and keys that each build sets. */
export interface BuildSettings {
  /** The short-link host of the issuer of anti-counterfeit codes. */
  codeShortLinkHost: string
  /** The log hosts of usage tracking: production, and the test hosts with "{line}" for their number. */
  logHost: string
  testLogHost: string
  /** The console that customer service works in. */
  consoleUrl: string
  chatAppId: string
  chatAppKey: string
  /** Shown on the chat's goods card when a goods has no picture. */
  chatGoodsPicture: string
  /** The test package of the developer page, and where its digest is published. */
  updateUrl: string
  updateDigestUrl: string
  /** The mini program of the live-only build. */
  liveShareId: string
  inviteBg: string
  /** The host of the static pictures. */
  staticHost: string
}

export function createConfig(): Config {
  return {} as Config
}
