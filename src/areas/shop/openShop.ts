import type { RequestDeferred } from '@/common/ajax/types'
import type { Services } from '@/common/services'
import { platform } from '@/platform'

/** How agents come to a shop in the dealer channel: these ways lead to the application. */
const JOIN = [2, 3]

/** The data of a call; nothing when it fails. */
const dataOf = <T>(request: RequestDeferred<T>) =>
  request.promise().then(
    ({ data }) => data,
    () => null,
  )

/** Opens the shop that an agent is entitled to. */
export async function openShop(
  { store, $ajax }: Pick<Services, 'store' | '$ajax'>,
  goOn: Services['goPage'],
) {
  const { toast } = platform.feedback
  if (store.shop?.my_shop) return toast('已开店成功')
  const agent = await dataOf($ajax('/api/agent/auth', {}, { type: 'post', noAlert: true, loading: true }))
  if (agent?.is_agent && agent.shop) {
    toast('开店成功', { icon: 'success' })
    return goOn(`/pages/index?name=home&shop_id=${agent.shop.shop_id}`)
  }
  const strategy = store.mine.meHead?.showInvite
    ? await dataOf($ajax('/api/agent/get_strategy', {}, { loading: true }))
    : null
  if (JOIN.includes(Number(strategy?.process))) return goOn('/pages_sub/agent/index')
  toast('我还不是代理')
}
