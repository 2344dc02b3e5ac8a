import { keptId } from './keptId'
import { openWindow } from './newWindow'
import { hasStandIns } from './release'
import { columnWidth } from './size'
import { leadsOutside, toWebUrl } from './webAddress'

export interface SystemInfo {
  /** Lower case: "android", "ios" or the name of a desktop system. */
  platform: string
  model: string
  /** Logical pixels. */
  statusBarHeight: number
  screenHeight: number
  /** The room that a page has, in logical pixels. */
  windowWidth: number
  windowHeight: number
}

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

export interface Device {
  system(): SystemInfo
  /** Names this phone to the server. */
  id(): string
  networkType(): Promise<NetworkType>
  /** There is no network, or the user saves its data: fetch only what is needed now. */
  isFrugal(): boolean
  /** Returns the function that ends the subscription. */
  onNetworkChange(handler: (type: NetworkType) => void): () => void
  hideKeyboard(): void
  keepScreenOn(on: boolean): void
  copy(text: string): Promise<void>
  /** The text on the clipboard; empty where there is none or the user keeps it to themselves. */
  copied(): Promise<string>
  call(number: string): void
  /**
   * Opens an address outside the app: in the system's browser, or in the app that its scheme names. False
   * for one that leads to neither.
   */
  openUrl(url: string): boolean
  /** Whether another app is installed. */
  hasApp(name: 'wechat' | 'alipay'): boolean
}

/** The part of the network information that some browsers give. */
interface Connection extends EventTarget {
  type?: string
  saveData?: boolean
}
const connection = () => (navigator as Navigator & { connection?: Connection }).connection

const SYSTEMS = [
  ['android', /android|openharmony/i],
  ['ios', /iphone|ipad|ipod/i],
  ['windows', /windows/i],
  ['mac', /mac os/i],
] as const

function platformName(): string {
  return SYSTEMS.find(([, sign]) => sign.test(navigator.userAgent))?.[0] ?? 'linux'
}

function modelName(): string {
  const android = /Android [^;)]*; ([^;)]+)/.exec(navigator.userAgent)?.[1]
  return android?.replace(/ Build.*/, '') ?? /iPhone|iPad/.exec(navigator.userAgent)?.[0] ?? 'Browser'
}

/** WeChat's own browser: it neither downloads files nor opens Alipay's pages. */
export const isInWeChat = () => navigator.userAgent.includes('MicroMessenger')

let safeTop: number | undefined

function statusBarHeight(): number {
  const written = () => getComputedStyle(document.documentElement).getPropertyValue('--safe-top')
  safeTop ??= Number.parseFloat(written()) || 0
  return safeTop
}

function networkType(): NetworkType {
  if (!navigator.onLine) return 'none'
  const type = connection()?.type
  return type === 'wifi' || type === 'cellular' ? type : 'unknown'
}

function copyBySelection(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (!copied) throw new Error('The clipboard refused the text')
}

let wakeLock: Promise<WakeLockSentinel | undefined> | undefined

/** The browser drops the lock whenever the page is hidden. */
function renewWakeLock() {
  if (wakeLock && document.visibilityState === 'visible') {
    wakeLock = navigator.wakeLock?.request('screen').catch(() => undefined)
  }
}

export const device: Device = {
  system: () => ({
    platform: platformName(),
    model: modelName(),
    // Measuring makes the browser lay the page out, so it waits until somebody reads the value.
    get statusBarHeight() {
      return statusBarHeight()
    },
    get screenHeight() {
      return window.innerHeight
    },
    get windowWidth() {
      return columnWidth()
    },
    get windowHeight() {
      return (
        document.querySelector('.page-frame:not(.covered) .page-body')?.clientHeight || window.innerHeight
      )
    },
  }),
  id: () => keptId('device-id'),
  networkType: async () => networkType(),
  isFrugal: () => !navigator.onLine || !!connection()?.saveData,
  onNetworkChange(handler) {
    const tell = () => handler(networkType())
    window.addEventListener('online', tell)
    window.addEventListener('offline', tell)
    connection()?.addEventListener('change', tell)
    return () => {
      window.removeEventListener('online', tell)
      window.removeEventListener('offline', tell)
      connection()?.removeEventListener('change', tell)
    }
  },
  hideKeyboard() {
    const held = document.activeElement
    // A button keeps the focus: what it opens hands it back there.
    if (held instanceof HTMLElement && held.matches('input, textarea')) held.blur()
  },
  keepScreenOn(on) {
    document.removeEventListener('visibilitychange', renewWakeLock)
    wakeLock?.then((lock) => lock?.release())
    wakeLock = on ? Promise.resolve(undefined) : undefined
    if (!on) return
    renewWakeLock()
    document.addEventListener('visibilitychange', renewWakeLock)
  },
  async copy(text) {
    if (navigator.clipboard) {
      const copied = await navigator.clipboard.writeText(text).then(
        () => true,
        () => false,
      )
      if (copied) return
    }
    copyBySelection(text)
  },
  copied: async () => (await navigator.clipboard?.readText().catch(() => undefined)) ?? '',
  call(number) {
    window.location.href = `tel:${number.replace(/[^\d+*#,]/g, '')}`
  },
  openUrl(url) {
    if (url && toWebUrl(url)) openWindow(url)
    else if (leadsOutside(url)) window.location.href = url
    else return false
    return true
  },
  hasApp: () => hasStandIns,
}
