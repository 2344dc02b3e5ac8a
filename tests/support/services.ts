import { vi } from 'vitest'
import type { Config } from '@/common/config'
import { createServices } from '@/common/createServices'
import type { ResponseEnvelope } from '@/common/records'
import { platform, replacePlatform } from '@/platform'
import type { Credentials } from '@/platform/credentials'
import { createEvents } from '@/platform/events'
import { type HttpAnswer, HttpFailure, type HttpRequest } from '@/platform/http'
import type { Pages } from '@/platform/pages'
import type { KeyValueStorage } from '@/platform/storage'

export interface SentRequest {
  method: string
  path: string
  params: Record<string, unknown>
  headers: Record<string, string>
}

type Answer = Partial<ResponseEnvelope> | HttpFailure | Promise<Partial<ResponseEnvelope>>

export interface FreshOptions {
  /** Answers by path. A record without `code` succeeds; a path without an answer is refused. */
  answers?: Record<string, Answer | ((request: SentRequest) => Answer)>
  config?: Partial<Config>
  token?: string
  /** What key-value storage holds at start. */
  stored?: Record<string, unknown>
}

/** A fresh set of services on a phone that only remembers what was asked of it. */
export function freshServices({ answers = {}, config, token, stored = {} }: FreshOptions = {}) {
  const sent: SentRequest[] = []
  const kept = new Map(Object.entries(stored))
  const secrets = new Map<string, string>()
  if (token) secrets.set('test_token', token)

  async function request(asked: HttpRequest): Promise<HttpAnswer> {
    const url = new URL(asked.url, 'http://server')
    const isJson = asked.headers['content-type']?.includes('json')
    const body = asked.body ? (isJson ? JSON.parse(asked.body) : new URLSearchParams(asked.body)) : {}
    const call: SentRequest = {
      method: asked.method.toUpperCase(),
      path: url.pathname,
      params: {
        ...Object.fromEntries(url.searchParams),
        ...(isJson ? body : Object.fromEntries(body instanceof URLSearchParams ? body : [])),
      },
      headers: asked.headers,
    }
    sent.push(call)
    const known = answers[url.pathname]
    const answer = await (typeof known === 'function' ? known(call) : known)
    if (answer instanceof HttpFailure) throw answer
    const envelope = answer
      ? { code: 0, msg: '', data: null, ...answer }
      : { code: 404, msg: '接口不存在', data: null }
    return { status: 200, body: JSON.stringify(envelope) }
  }

  const storage: KeyValueStorage = {
    get: <T>(key: string) => kept.get(key) as T | undefined,
    set: (key, value) => void kept.set(key, value),
    remove: (key) => void kept.delete(key),
    clear: () => kept.clear(),
  }
  const credentials: Credentials = {
    open: async () => {},
    get: (key) => secrets.get(key) ?? null,
    set: (key, value) => void secrets.set(key, value),
    remove: (key) => void secrets.delete(key),
  }
  const pages = {
    entries: [],
    current: vi.fn(),
    navigateTo: vi.fn(),
    redirectTo: vi.fn(),
    reLaunch: vi.fn(),
    navigateBack: vi.fn(),
    setTitle: vi.fn(),
    setWindow: vi.fn(),
    stopPullDownRefresh: vi.fn(),
    scrollTo: vi.fn(),
  } as unknown as Pages
  const feedback = {
    toast: vi.fn(),
    modal: vi.fn(async () => true),
    actionSheet: vi.fn(async () => -1),
    showLoading: vi.fn(),
    hideLoading: vi.fn(),
  }
  const device = {
    system: () => ({
      platform: 'android',
      model: 'Test Phone',
      statusBarHeight: 20,
      screenWidth: 375,
      screenHeight: 812,
      windowWidth: 375,
      windowHeight: 812,
    }),
    networkType: vi.fn(async () => 'wifi' as const),
    onNetworkChange: vi.fn(() => () => {}),
    hideKeyboard: vi.fn(),
    keepScreenOn: vi.fn(),
    copy: vi.fn(async () => {}),
    call: vi.fn(),
    hasApp: vi.fn(() => true),
  }
  const runtime = {
    version: '1.0.0',
    channel: '',
    properties: vi.fn(async () => ({ name: 'Velmora', version: '1.0.0' })),
    launchArguments: vi.fn(() => ''),
    clearLaunchArguments: vi.fn(),
    onShow: vi.fn(),
    onHide: vi.fn(),
    install: vi.fn(async () => {}),
    restart: vi.fn(),
    quit: vi.fn(),
  }
  replacePlatform({
    credentials,
    device,
    events: createEvents(),
    feedback,
    http: { request, upload: vi.fn(), download: vi.fn() },
    pages,
    runtime,
    storage,
  })
  const services = createServices({ config: { header_platform: 'test', ...config } })
  return { services, sent, kept, secrets, platform, pages, feedback, device, runtime }
}
