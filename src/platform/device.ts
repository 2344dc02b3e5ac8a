export interface SystemInfo {
  /** Lower case: "android", "ios" or the name of a desktop system. */
  platform: string
  model: string
  /** Logical pixels. */
  statusBarHeight: number
  screenWidth: number
  screenHeight: number
  /** The room that a page has, in logical pixels. */
  windowWidth: number
  windowHeight: number
}

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

export interface Device {
  system(): SystemInfo
  networkType(): Promise<NetworkType>
  /** Returns the function that ends the subscription. */
  onNetworkChange(handler: (type: NetworkType) => void): () => void
  hideKeyboard(): void
  keepScreenOn(on: boolean): void
  copy(text: string): Promise<void>
  call(number: string): void
  /** Whether another app is installed. */
  hasApp(name: 'wechat' | 'alipay'): boolean
}
