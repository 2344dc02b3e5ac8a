/*
 * Fakes the platform layer for tests, so app code can run without a real phone. Storage and
 * credentials really work, on the maps that the caller passes in, while the other modules are
 * mostly Vitest mocks with fixed answers. A test reads the mocks to see what was asked of the
 * phone, or gives one another answer before the app uses it. The user agent is no part of that
 * object: it is replaced on the global navigator and put back when the test ends.
 */
import { onTestFinished, vi } from 'vitest'
import type { Album } from '@/platform/album'
import type { Chat } from '@/platform/chat'
import type { Credentials } from '@/platform/credentials'
import type { Device } from '@/platform/device'
import { createEvents } from '@/platform/events'
import type { Feedback } from '@/platform/feedback'
import type { Maps } from '@/platform/maps'
import type { PageEntry, Pages } from '@/platform/pages'
import type { Payment } from '@/platform/payment'
import type { Pickers } from '@/platform/pickers'
import type { Push } from '@/platform/push'
import type { Runtime } from '@/platform/runtime'
import type { Scanner } from '@/platform/scanner'
import type { Sharing } from '@/platform/sharing'
import type { KeyValueStorage, UserStorage } from '@/platform/storage'
import type { Viewport } from '@/platform/viewport'

/**
 * Both maps are used as they are, not copied. A test can look into them after the app has written,
 * or hand the same maps to a second phone to have it start with what the first one left.
 */
export interface PhoneOptions {
  version: string
  /** What key-value storage holds. */
  kept: Map<string, unknown>
  /** What protected storage holds. */
  secrets: Map<string, string>
}

/**
 * Only writing copies. What get returns is the very object in the map, so changing it in place
 * changes what is kept, and the cast to T checks nothing.
 */
const createStorage = (kept: Map<string, unknown>): KeyValueStorage => ({
  get: <T>(key: string) => kept.get(key) as T | undefined,
  // The trip through JSON keeps a copy, so later changes to the caller's object don't reach the
  // map, and members that are undefined get lost. Without the null, JSON.stringify(undefined)
  // would give undefined, on which JSON.parse throws. After set('a', undefined), get('a') is
  // therefore null, while a key that was never set gives undefined.
  set: (key, value) => void kept.set(key, JSON.parse(JSON.stringify(value ?? null))),
  remove: (key) => void kept.delete(key),
  clear: () => kept.clear(),
})

/** A phone that remembers what was asked of it. Its user agrees to everything and picks nothing. */
export function createPhone({ version, kept, secrets }: PhoneOptions) {
  // Starts without a user. A change of user leaves the kept entries alone, as keys are not divided
  // by user.
  let user = ''
  const storage: UserStorage = {
    ...createStorage(kept),
    // A getter, because a plain property would hold the empty string from creation and never show
    // what belongTo sets. Spreading this object into another would freeze the value in the same
    // way.
    get user() {
      return user
    },
    belongTo(next) {
      user = next
    },
  }
  const credentials: Credentials = {
    open: async () => {},
    // A missing key gives null here but undefined in the storage above. An empty string that was
    // stored comes back as itself, since ?? replaces only null and undefined.
    get: (key) => secrets.get(key) ?? null,
    set: (key, value) => void secrets.set(key, value),
    remove: (key) => void secrets.delete(key),
    // The keys are copied into an array first, so the caller can remove entries while going
    // through the result.
    keys: (prefix) => [...secrets.keys()].filter((key) => key.startsWith(prefix)),
    isOutdated: () => false,
  }
  // The three storages are one object: what is written through one is read through the others, and
  // clear empties them all. The window's secrets have a map of their own that starts empty with
  // each phone. Pickers and the scanner return promises that never settle, so code that awaits
  // them stops there until a test gives the mock an answer. The type on each vi.fn makes the
  // compiler complain when a platform interface changes.
  return {
    storage,
    phoneStorage: storage,
    windowStorage: storage,
    windowSecrets: { ...createStorage(new Map()), open: async () => {} },
    credentials,
    events: createEvents(),
    album: {
      name: '相册',
      isByHand: vi.fn<Album['isByHand']>(() => false),
      authorize: vi.fn<Album['authorize']>(async () => true),
      savePicture: vi.fn<Album['savePicture']>(async () => {}),
      saveVideo: vi.fn<Album['saveVideo']>(async () => {}),
      openSettings: vi.fn<Album['openSettings']>(),
    },
    chat: {
      setup: vi.fn<Chat['setup']>(),
      setVisitor: vi.fn<Chat['setVisitor']>(),
      setGoods: vi.fn<Chat['setGoods']>(),
      onLink: vi.fn<Chat['onLink']>(),
      open: vi.fn<Chat['open']>(),
    },
    device: {
      system: vi.fn<Device['system']>(() => ({
        platform: 'android',
        model: 'Test Phone',
        statusBarHeight: 20,
        screenHeight: 812,
        windowWidth: 375,
        windowHeight: 748,
      })),
      id: vi.fn<Device['id']>(() => 'test-device'),
      networkType: vi.fn<Device['networkType']>(async () => 'wifi'),
      isFrugal: vi.fn<Device['isFrugal']>(() => false),
      onNetworkChange: vi.fn<Device['onNetworkChange']>(() => () => {}),
      hideKeyboard: vi.fn<Device['hideKeyboard']>(),
      keepScreenOn: vi.fn<Device['keepScreenOn']>(),
      copy: vi.fn<Device['copy']>(async () => {}),
      copied: vi.fn<Device['copied']>(async () => ''),
      call: vi.fn<Device['call']>(),
      openUrl: vi.fn<Device['openUrl']>(() => true),
      hasApp: vi.fn<Device['hasApp']>(() => true),
    },
    feedback: {
      toast: vi.fn<Feedback['toast']>(),
      say: vi.fn<Feedback['say']>(),
      modal: vi.fn<Feedback['modal']>(async () => true),
      actionSheet: vi.fn<Feedback['actionSheet']>(async () => -1),
      showLoading: vi.fn<Feedback['showLoading']>(),
      hideLoading: vi.fn<Feedback['hideLoading']>(),
    },
    maps: {
      open: vi.fn<Maps['open']>(),
      position: vi.fn<Maps['position']>(async () => ({ latitude: 30.2741, longitude: 120.1551 })),
      service: vi.fn<Maps['service']>(() => ({
        // Both lookups succeed with nothing found. They are plain functions, made anew at each
        // call of service, so calls to them are not recorded; a test that needs that must replace
        // service itself.
        geocode: async () => ({ geocodes: [] }),
        nearby: async () => ({ poisData: [] }),
      })),
    },
    pages: {
      entries: [] as PageEntry[],
      motion: 'none' as const,
      register: vi.fn<Pages['register']>(),
      start: vi.fn<Pages['start']>(),
      current: vi.fn<Pages['current']>(),
      navigateTo: vi.fn<Pages['navigateTo']>(() => true),
      redirectTo: vi.fn<Pages['redirectTo']>(() => true),
      reLaunch: vi.fn<Pages['reLaunch']>(() => true),
      navigateBack: vi.fn<Pages['navigateBack']>(),
      renew: vi.fn<Pages['renew']>(),
      setAddress: vi.fn<Pages['setAddress']>(),
      titleOf: vi.fn<Pages['titleOf']>(),
      setTitle: vi.fn<Pages['setTitle']>(),
      setWindow: vi.fn<Pages['setWindow']>(),
      startPullDownRefresh: vi.fn<Pages['startPullDownRefresh']>(),
      stopPullDownRefresh: vi.fn<Pages['stopPullDownRefresh']>(),
      scrollTo: vi.fn<Pages['scrollTo']>(),
      onBackPress: vi.fn<Pages['onBackPress']>(() => () => {}),
      hold: vi.fn<Pages['hold']>(() => () => {}),
      close: vi.fn<Pages['close']>(),
      setForeground: vi.fn<Pages['setForeground']>(),
    },
    payment: { pay: vi.fn<Payment['pay']>(async () => ({ errMsg: 'ok' })) },
    pickers: {
      images: vi.fn<Pickers['images']>(() => new Promise(() => {})),
      video: vi.fn<Pickers['video']>(() => new Promise(() => {})),
      sentSize: vi.fn<Pickers['sentSize']>(async ({ size }) => size),
      postalAddress: vi.fn<Pickers['postalAddress']>(() => new Promise(() => {})),
      mapPoint: vi.fn<Pickers['mapPoint']>(() => new Promise(() => {})),
      previewImages: vi.fn<Pickers['previewImages']>(),
    },
    push: {
      clientId: vi.fn<Push['clientId']>(async () => 'test-client'),
      onReceive: vi.fn<Push['onReceive']>(),
      onClick: vi.fn<Push['onClick']>(),
      notify: vi.fn<Push['notify']>(),
      isAllowed: vi.fn<Push['isAllowed']>(async () => true),
      openSettings: vi.fn<Push['openSettings']>(),
    },
    runtime: {
      version,
      channel: '',
      properties: vi.fn<Runtime['properties']>(async () => ({ name: 'Velmora', version })),
      launchArguments: vi.fn<Runtime['launchArguments']>(() => ''),
      clearLaunchArguments: vi.fn<Runtime['clearLaunchArguments']>(),
      addToLaunch: vi.fn<Runtime['addToLaunch']>(),
      forgetLaunch: vi.fn<Runtime['forgetLaunch']>(),
      onShow: vi.fn<Runtime['onShow']>(),
      onHide: vi.fn<Runtime['onHide']>(),
      install: vi.fn<Runtime['install']>(async () => {}),
      restart: vi.fn<Runtime['restart']>(),
      quit: vi.fn<Runtime['quit']>(),
    },
    scanner: {
      scan: vi.fn<Scanner['scan']>(() => new Promise(() => {})),
      onHardwareScan: vi.fn<Scanner['onHardwareScan']>(() => () => {}),
    },
    sharing: {
      services: vi.fn<Sharing['services']>(async () => []),
      share: vi.fn<Sharing['share']>(async () => {}),
      authorize: vi.fn<Sharing['authorize']>(async () => ({ code: 'test-code' })),
      returnToApp: vi.fn<Sharing['returnToApp']>(),
      sharePage: vi.fn<Sharing['sharePage']>(),
      subscribe: vi.fn<Sharing['subscribe']>(async () => ({})),
    },
    viewport: { observe: vi.fn<Viewport['observe']>(() => () => {}) },
  }
}

/** Until the end of the test, the browser calls itself so. */
export function browseWith(userAgent: string) {
  // The spy sits on the getter, since userAgent can't simply be assigned. Call this while a test
  // is running, because onTestFinished needs one to attach to, and before the code that reads the
  // user agent, as a value read earlier doesn't change.
  const name = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  onTestFinished(() => name.mockRestore())
}

export const ANDROID = 'Mozilla/5.0 (Linux; Android 14; Pixel 8) Chrome/126 Mobile'
export const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) Version/17.5 Mobile'
/**
 * Contains the whole Android text, so a check for Android matches it too.
 */
export const WECHAT = `${ANDROID} MicroMessenger/8.0`
