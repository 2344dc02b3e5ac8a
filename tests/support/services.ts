import type { Config } from '@/common/config'
import { createServices } from '@/common/createServices'
import { type Platform, platform, replacePlatform } from '@/platform'
import { createPhone } from './phone'
import { type Answers, createServer } from './server'

export { type Answer, type Answers, malformed, type SentRequest } from './server'

export interface FreshOptions {
  answers?: Answers
  config?: Partial<Config>
  /** The login that the phone holds. */
  token?: string
  /** What key-value storage holds at start. */
  stored?: Record<string, unknown>
  /** Takes the place of the pretended phone's. */
  modules?: Partial<Platform>
}

/** A fresh set of services on a phone and a server of its own, with all that these were asked. */
export function freshServices({ answers = {}, config, token, stored = {}, modules }: FreshOptions = {}) {
  const code = config?.header_platform ?? 'test'
  const kept = new Map(Object.entries(stored))
  const secrets = new Map(token ? [[`${code}_token`, token]] : [])
  const phone = createPhone({ version: config?.version ?? '1.0.0', kept, secrets })
  const { sent, http } = createServer(answers)
  replacePlatform({ ...phone, http, ...modules })
  const services = createServices({ config: { ...config, header_platform: code } })
  /** The parameters of each request to a path. */
  const sentTo = (path: string) => sent.filter((one) => one.path === path).map(({ params }) => params)
  return { ...phone, services, sent, sentTo, kept, secrets, platform }
}
