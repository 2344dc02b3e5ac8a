declare module '.' {
  interface Calls {
    'GET /api/app/version': {
      params: { platform: 'android' | 'ios'; version: string }
      data: { latest?: VersionRecord }
    }
  }
}

export interface VersionRecord {
  version: string
  /** The download, or the app's page in a store. */
  url: string
  /** What is new. */
  note?: string
}
