import type { LaunchQuery } from '@/common/api/common'
import type { Services } from '@/common/services'
import { platform } from '@/platform'
import type { PushMessage } from '@/platform/push'
import type { ShowEvent } from '@/platform/runtime'

const DEEP_LINK_DELAY = 300

/** Keeps the app in step with what happens to it on the phone. */
export function startLifecycle(services: Services) {
  const { push, runtime } = platform
  push.onReceive(announce)
  push.onClick((message) => services.isGuideReady.done(() => openPushed(services, message.payload)))
  services.$report('session')
  services.$report('post')
  runtime.onShow((event) => onShow(services, event))
  runtime.onHide(() => services.$report('post'))
  runtime.onShow(() => void services.payments.askAll())
}

/** A message that comes while the app runs is shown by the app itself. */
function announce({ type, title, content, payload }: PushMessage) {
  if (platform.device.system().platform === 'android') platform.push.notify({ title, content, payload })
  else if (type === 'receive') platform.push.notify({ title, content, payload: JSON.stringify(payload) })
}

function openPushed(services: Services, payload: unknown) {
  const { page } = ((typeof payload === 'string' ? parseRecord(payload) : payload) as { page?: string }) ?? {}
  if (page) services.goPage(page)
}

function parseRecord(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function toLaunchQuery({ query, scene }: ShowEvent, previous: LaunchQuery | null): LaunchQuery {
  return {
    _firstData: true,
    t_share: query.share_time || 0,
    invite_code: query.invite_code || previous?.invite_code || '',
    force: query.force || previous?.force || false,
    source: query.source || previous?.source || '',
    attach: query.attach || previous?.attach || '',
    header: query.header || previous?.header || '',
    scene: scene || '',
    templateId: query.templateId || previous?.templateId || '',
    ddl: query.ddl || previous?.ddl || '',
    shopId: query.shop_id || previous?.shopId || '',
  }
}

function onShow(services: Services, event: ShowEvent) {
  const { store, CONFIG } = services
  const isOn = (...routes: string[]) => routes.some((route) => event.path.startsWith(route))
  // Every loader tells the user of its own failures.
  const quiet = () => {}

  store.setVal({ key: 'queryVal', val: toLaunchQuery(event, store.queryVal) })
  if (!isOn('pages/login/index', 'pages/index', 'pages/goods/detail')) {
    const { shop_id } = event.query
    store
      .getHomeConfig()
      .then(() => store.getShop(shop_id ? { flag: true, shop_id } : undefined))
      .catch(quiet)
  }
  if (!isOn('pages/login/index', 'pages/index')) store.allInHome({ path: event.path }).catch(quiet)
  setTimeout(() => openDeepLink(services), DEEP_LINK_DELAY)
  if (!CONFIG.isWxwork) {
    store
      .getProfile()
      .then(({ app_code }) => {
        if (app_code && store.queryVal && !store.queryVal.header) store.queryVal.header = app_code
      })
      .catch(quiet)
  }
}

/** Follows the link by which the app was opened, once. */
function openDeepLink({ METHOD, goPage }: Services) {
  const link = platform.runtime.launchArguments()
  platform.runtime.clearLaunchArguments()
  const url = link?.includes('://') && METHOD.parse_url(link).url
  if (url) goPage(`/pages/index?url=${encodeURIComponent(url)}`)
}
