import type { RequestOptions } from '@/common/ajax/types'
import type { Services } from '@/common/services'
import { platform } from '@/platform'

/** How agents come to a shop in the dealer channel: these ways lead to the application. */
const JOIN = [2, 3]

interface AgentAnswer {
  is_agent?: unknown
  shop?: { shop_id: number }
}

/** Opens the shop that an agent is entitled to. */
export async function openShop({ store, $ajax, goPage }: Services) {
  const { toast } = platform.feedback
  /** The data of a call; nothing when it fails. */
  const ask = <T>(path: string, options: RequestOptions, params = {}) =>
    $ajax<T | null>(path, params, { loading: true, ...options })
      .promise()
      .then(
        ({ data }) => data,
        () => null,
      )

  if (store.shop?.my_shop) return toast('已开店成功')
  const agent = await ask<AgentAnswer>('/api/agent/auth', { type: 'post', noAlert: true })
  if (agent?.is_agent && agent.shop) {
    toast('开店成功', { icon: 'success' })
    return goPage(`/pages/index?name=home&shop_id=${agent.shop.shop_id}`)
  }
  const strategy = store.mine.meHead?.showInvite
    ? await ask<{ process?: number }>('/api/agent/get_strategy', {})
    : null
  if (JOIN.includes(Number(strategy?.process))) return goPage('/pages_sub/agent/index')
  toast('我还不是代理')
}
