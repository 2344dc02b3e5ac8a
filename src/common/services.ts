import { type App, type InjectionKey, inject } from 'vue'
import type { Changes } from './ajax/changes'
import type { Ajax, Upload } from './ajax/types'
import type { Config } from './config'
import type { Deferred } from './deferred'
import type { Method } from './method'
import type { Navigator } from './navigator'
import type { Payments } from './payments'
import type { Report } from './report'
import type { GoodsStore, LoadingStore, RootStore, TokenStore, WarehouseStore } from './store/types'
import type { Wechat } from './wechat'
import type { Workplace } from './workplace'

/**
 * What every page can call. The services know one another only through this record: each reads the
 * others when it needs them, so none has to be made before another.
 */
export interface Services extends Navigator {
  CONFIG: Config
  METHOD: Method
  $ajax: Ajax
  $upload: Upload
  changes: Changes
  payments: Payments
  workplace: Workplace
  $report: Report
  $showLoading: LoadingStore['show']
  $hideLoading: LoadingStore['hide']
  store: RootStore
  token: TokenStore
  warehouse: WarehouseStore
  goods: GoodsStore
  loading: LoadingStore
  wechat: Wechat
  /** Resolved once the user has agreed to the first use, or need not be asked. */
  hasConsent: Deferred
  /** Resolved once the user is past the guide page. */
  isGuideReady: Deferred
}

const SERVICES: InjectionKey<Services> = Symbol('services')

export function provideServices(app: App, services: Services) {
  app.provide(SERVICES, services)
}

/** The services, for the set-up of a page or component. */
export function useApp(): Services {
  const services = inject(SERVICES)
  if (!services) throw new Error('The services are not installed')
  return services
}
