import type { Services } from '../services'
import * as form from './form'
import { writeLog } from './log'
import * as number from './number'
import * as phone from './phone'
import * as picture from './picture'
import * as record from './record'
import { readScanSn } from './scan'
import { createPolling, requestControl } from './tasks'
import * as tests from './tests'
import * as text from './text'
import * as time from './time'
import * as url from './url'

export * from './form'
export * from './number'
export * from './phone'
export * from './picture'
export * from './record'
export { requestControl } from './tasks'
export * from './tests'
export * from './text'
export * from './time'
export * from './url'

/** The utilities as one record, with those that need the services. */
export function createMethod(services: Services) {
  return {
    ...form,
    ...number,
    ...phone,
    ...picture,
    ...record,
    ...tests,
    ...text,
    ...time,
    ...url,
    requestControl,
    requestPolling: createPolling(services),
    /** The anti-counterfeit code held in a scanned text; callers trim it. */
    getScanSn: (scanned?: string | null) => readScanSn(scanned, services.CONFIG.settings.codeShortLinkHost),
    /** Writes to the debug console, except in an online build. */
    log(value: unknown) {
      if (!services.CONFIG.isOnline) writeLog(value)
    },
  }
}

export type Method = ReturnType<typeof createMethod>
