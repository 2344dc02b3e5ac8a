import { watch } from 'vue'
import { platform } from '@/platform'
import type { PageRoute } from '@/platform/pages'

/** What most people open from a page. */
const NEXT: Record<string, string> = {
  'pages/index': 'pages/goods/detail',
  'pages/home/good': 'pages/goods/detail',
  'pages/goods/search': 'pages/goods/detail',
  'pages/goods/detail': 'pages/cart/order',
  'pages/cart/index': 'pages/cart/order',
  'pages/cart/order': 'pages/cart/success',
  'pages/me/order_list': 'pages/me/order_detail',
  'pages_third/form/list': 'pages_third/form/detail',
}

/** By then the page on top has usually loaded, and its user reads. */
const REST_MS = 2000

const isLoading = () => !!document.querySelector('[aria-busy="true"]')

/** Fetches the code of the page that is likely to be opened next, while the one on top is looked at. */
export function fetchAhead(routes: readonly PageRoute[]) {
  const loaders = new Map(routes.map(({ route, load }) => [route, load]))

  function fetchNext(route: string) {
    const next = NEXT[route]
    // If it fails, it is fetched again when the page is opened.
    if (next && !platform.device.isFrugal())
      loaders
        .get(next)?.()
        .catch(() => {})
  }

  watch(
    () => platform.pages.current()?.route,
    (route, _, onLeft) => {
      if (!route) return
      let timer = setTimeout(function look() {
        if (isLoading()) timer = setTimeout(look, REST_MS)
        else if ('requestIdleCallback' in window) window.requestIdleCallback(() => fetchNext(route))
        else fetchNext(route)
      }, REST_MS)
      onLeft(() => clearTimeout(timer))
    },
    { immediate: true },
  )
}
