import { onTestFinished, vi } from 'vitest'
import { type Component, createApp, h, ref, shallowReactive } from 'vue'
import { provideServices, type Services } from '@/common/services'
import { platform } from '@/platform'
import { type PageEntry, parseAddress, type WindowSettings } from '@/platform/pages'
import { PAGE } from '@/platform/pages/hooks'

export interface MountOptions {
  /** Listeners are props named "on…". Make them reactive to change them later. */
  props?: Record<string, unknown>
  slots?: Record<string, () => unknown>
  /** The address of the page that the component stands in. */
  url?: string
  /** Mounted again under the same one, it is the page that the phone had dropped. */
  id?: number
}

const GESTURES = ['click', 'touchstart', 'touchmove', 'touchend', 'pointerdown', 'pointerup', 'input']

/**
 * Vue keeps a travelling event from listeners that are no older than its stamp, counted in milliseconds.
 * No finger is that quick, but a test is.
 */
const markAsLate = (event: Event) => Object.assign(event, { _vts: Number.POSITIVE_INFINITY })

/**
 * Mounts a page or component on a pretended page, until the test ends. Gives the element that holds it
 * and the page's overlays, what it exposes, and the page, whose hooks `emit` calls.
 */
export function mountComponent<Exposed = Record<string, never>>(
  component: Component,
  services: Services,
  { props = {}, slots, url = '/pages/index', id = 1 }: MountOptions = {},
) {
  const page = pretendPage(url, id)
  Object.assign(platform.pages, { entries: [page] })
  vi.mocked(platform.pages.current).mockReturnValue(page)
  const exposed = ref()
  const app = createApp({ setup: () => () => h(component, { ...props, ref: exposed }, slots) })
  provideServices(app, services)
  app.provide(PAGE, page)

  const element = document.createElement('div')
  const root = document.createElement('div')
  element.append(root, page.overlay)
  for (const type of GESTURES) element.addEventListener(type, markAsLate, { capture: true })
  document.body.append(element)
  app.mount(root)

  function unmount() {
    app.unmount()
    element.remove()
  }
  onTestFinished(unmount)
  return { element, exposed: exposed.value as Exposed, page, unmount }
}

/** Runs composables in a component of their own, and gives what they have `made`. */
export function mountSetup<T>(services: Services, setup: () => T) {
  let made: T | undefined
  const component = {
    setup() {
      made = setup()
      return () => null
    },
  }
  const mounted = mountComponent(component, services)
  return { ...mounted, made: made as T }
}

function pretendPage(url: string, id: number): PageEntry {
  return {
    id,
    url,
    ...parseAddress(url),
    load: () => Promise.reject(new Error('A pretended page has no component')),
    window: shallowReactive<WindowSettings>({}),
    state: shallowReactive({ awake: true, shown: true, refreshing: false }),
    listeners: new Set(),
    overlay: document.createElement('div'),
    scroller: null,
  }
}
