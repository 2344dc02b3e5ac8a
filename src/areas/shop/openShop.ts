import { QUIET_MASKED } from '@/common/ajax/options'
import { dataOrNone } from '@/common/ajax/refused'
import type { Services } from '@/common/services'
import { platform } from '@/platform'

/** How agents come to a shop in the dealer channel: these ways lead to the application. */
const JOIN = [2, 3]

/** Opens the shop that an agent is entitled to. */
export async function openShop(services: Services, goOn: Services['goPage']) {
  const { store, workplace, $ajax } = services
  const { toast } = platform.feedback
  if (store.shop?.my_shop) return toast('已开店成功')
  const agent = await dataOrNone(
    services,
    $ajax('/api/agent/auth', {}, { type: 'post', noAlert: true, loading: true }),
  )
  if (agent?.is_agent && agent.shop) {
    workplace.choose(null)
    toast('开店成功', { icon: 'success' })
    return goOn(`/pages/index?name=home&shop_id=${agent.shop.shop_id}`)
  }
  const strategy = store.mine.meHead?.showInvite
    ? await dataOrNone(services, $ajax('/api/agent/get_strategy', {}, QUIET_MASKED))
    : null
  if (JOIN.includes(Number(strategy?.process))) return goOn('/pages_sub/agent/index')
  toast('我还不是代理')
}
