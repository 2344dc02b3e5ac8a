import { shallowReactive } from 'vue'
import { platform } from '@/platform'
import { isInWeChat } from '@/platform/device'
import { noTokenPages, tansformPage } from './pages'
import { productUrl, userAgent } from './server'
import { type BuildSettings, readSettings } from './settings'

interface TestLine {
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
  /** The bars at the top of a page that draws its own, in pixels. */
  statusBarHeight: number
  statusNavHeight: number
  /** Where what sticks to the top stands below both. */
  statusStickyTop: number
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

const TEST_LINES = ['test1', 'test2', 'test3', 'test4', 'test5', 'test0', 'preview']

export function createConfig(): Config {
  const env = import.meta.env
  const system = platform.device.system()
  const isAndroid = system.platform === 'android'
  const code = env.VITE_PLATFORM_CODE
  const product_url = productUrl()
  const testUrls = env.VITE_TEST_URLS.split(',').map((url) => url.trim())
  const isWxwork = env.VITE_WXWORK === 'true'
  const settings = readSettings(env)

  const config: Config = shallowReactive<Config>({
    isOnline: env.VITE_ONLINE !== 'false',
    product_url,
    test_url: [
      ...TEST_LINES.map((name, index) => ({ name, url: testUrls[index] || product_url })),
      { name: '正式环境', url: product_url },
    ],
    getBaseUrl(ws) {
      const url = currentLine(config)
      return ws ? url.replace('https://', 'wss://').replace('http://', 'ws://') : url
    },
    messSalt: env.VITE_MESS_SALT,
    version: platform.runtime.version,
    platform: 'app',
    isAndroid,
    isIphoneX: !isAndroid && system.screenHeight >= 812,
    get statusBarHeight() {
      return system.statusBarHeight
    },
    statusNavHeight: isAndroid ? 44 : 48,
    get statusStickyTop() {
      return config.statusBarHeight + config.statusNavHeight
    },
    shareWebUrl: env.VITE_SHARE_WEB_URL,
    header_platform: code,
    isDvBo: code !== '' && settings.livePlatformCodes.includes(code),
    isCanLive: true,
    ua: userAgent(system, platform.runtime),
    tansformPage,
    noTokenPages,
    isWxwork,
    isWeChat: isWxwork && isInWeChat(),
    isPc: false,
    isShangZhiBo: false,
    host: '',
    settings,
  })
  // The installed package may be newer than the runtime that came with the build.
  platform.runtime.properties().then(
    ({ version }) => {
      config.version = version
    },
    () => {},
  )
  return config
}

/** The index of the test line that the tester chose; -1 stands for the address of the product. */
export function chosenTestLine(): number {
  return Number(platform.phoneStorage.get('test_url_index')) || 0
}

function currentLine({ isOnline, product_url, test_url }: Config): string {
  return (!isOnline && test_url[chosenTestLine()]?.url) || product_url
}
