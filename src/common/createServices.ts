/*
 * Builds a set of services by filling one shared object step by step. Several factories receive
 * that object before it is complete, so a factory may keep the reference but can read during its
 * own creation only what earlier steps have assigned. Moving a step up can therefore hand it
 * undefined.
 */
import { createPinia, type Pinia } from 'pinia'
import { createRequests } from './ajax'
import { createChanges } from './ajax/changes'
import { type Config, createConfig } from './config'
import { Deferred } from './deferred'
import { createMethod } from './method'
import { createNavigator } from './navigator'
import { createPayments } from './payments'
import { createReport } from './report'
import type { Services } from './services'
import { createStores } from './store'
import { createWechat } from './wechat'
import { createWorkplace } from './workplace'

export interface ServiceOptions {
  /** Laid over the settings of the build. */
  config?: Partial<Config>
  pinia?: Pinia
}

/** One complete set of services. The platform's credentials must be open. */
export function createServices({ config, pinia = createPinia() }: ServiceOptions = {}): Services {
  const services = {} as Services
  // Written into the reactive config itself, not a copy, because getBaseUrl closes over that
  // object and must see the overrides.
  services.CONFIG = Object.assign(createConfig(), config)
  Object.assign(services, createStores(services, pinia))
  // The arrow looks up loading at call time, not now.
  services.$showLoading = (options) => services.loading.show(options)
  services.$hideLoading = (layer) => services.loading.hide(layer)
  services.METHOD = createMethod(services)
  services.changes = createChanges()
  services.payments = createPayments(services)
  services.workplace = createWorkplace(services)
  Object.assign(services, createRequests(services), createNavigator(services))
  services.$report = createReport(services)
  services.wechat = createWechat(services)
  services.hasConsent = new Deferred()
  services.isGuideReady = new Deferred()
  return services
}
