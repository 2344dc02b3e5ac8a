/*
 * Answers the paths under /dev/site/: the sign-up page has a handler of its own, and the others
 * are looked up by the rest of their path and show one value of their query. A path without an
 * entry gives undefined, and the server goes on to its next routes.
 */
import { SIGN_UP_PAGE } from './areas/policy/campaigns'
import { answerSignUp } from './areas/policy/signUpSite'
import { escapeText, type Media, webPage } from './webPage'
import type { World } from './world'

// Stand-ins for the sites that the app only opens. Each shows what its address has told it.

export const SITES = '/dev/site/'

/**
 * A missing or malformed accessConfig makes the parse throw and ends as undefined, which the page
 * shows as 未提供.
 */
function reportedGoods(query: URLSearchParams): unknown {
  try {
    return JSON.parse(query.get('accessConfig') ?? '').goods_id
  } catch {
    return undefined
  }
}

const sites = new Map<string, { title: string; about: string; read(query: URLSearchParams): unknown }>([
  ['report/share.html', { title: '商品销售报表', about: '商品编号', read: reportedGoods }],
  ['orders', { title: '合作方订单详情', about: '订单号', read: (query) => query.get('order_id') }],
])

export function answerSite(
  world: World,
  { pathname, searchParams }: URL,
  form?: URLSearchParams,
): Media | undefined {
  if (pathname === SIGN_UP_PAGE) return answerSignUp(world, searchParams, form)
  const site = sites.get(pathname.slice(SITES.length))
  if (!site) return undefined
  const told = escapeText(String(site.read(searchParams) ?? '未提供'))
  return webPage(
    site.title,
    `<p>${site.about}：${told}</p><p>开发环境的示例页面，正式内容由外部服务提供。</p>`,
  )
}
