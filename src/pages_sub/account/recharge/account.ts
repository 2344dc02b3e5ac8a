import { ref } from 'vue'
import type { Id } from '@/common/api'
import type { SellingPolicy } from '@/common/api/dealer'
import type { FundAccount } from '@/common/api/wallet'
import { useApp } from '@/common/services'
import { type LoadTurn, useLoad } from '@/components/page/load'
import { useHostPage } from '@/platform/pages'
import type { AccountAction } from './actions'

const NO_POOL = { policyId: -1 }

/** The account that an action works on, with its pool. That of a strike is the member's. */
export function useActionAccount(rule: AccountAction['rule'], memberId?: Id) {
  const { warehouse, $ajax } = useApp()
  const { query } = useHostPage()
  const type = Number(query.type) || 0
  /** The user picks the pool on the page. */
  const picksPool = query.name === 'policy'
  const isMembers = rule === 'strikeABalanceSub'
  const policyId = ref(Number(query.policy_id) || undefined)

  const isOffered = (pool: SellingPolicy & Partial<FundAccount>) =>
    !!pool[rule] || (rule === 'recharge' && pool.policyId === Number(query.policy_id))

  async function resetPool({ wait }: LoadTurn) {
    const pools = (await wait(warehouse.getAccountPolicyList(true))) ?? []
    if (!policyId.value) return warehouse.setAccountPolicy(NO_POOL)
    const named = pools.find((pool) => pool.policyId === policyId.value)
    const isKept = named && (isOffered(named) || named.policyId === warehouse.accountPolicy?.policyId)
    const chosen = isKept ? named : (pools.find(isOffered) ?? named ?? { policyId: policyId.value })
    policyId.value = chosen.policyId
    warehouse.setAccountPolicy(chosen)
  }

  const account = useLoad(
    async (turn) => {
      if (picksPool || policyId.value) await resetPool(turn)
      if ((picksPool && !policyId.value) || (isMembers && !memberId)) return null
      const asked = { type, user_id: isMembers ? memberId : undefined }
      const { data } = policyId.value
        ? await turn.wait($ajax('/api/policy/bank/account_info', { ...asked, policyId: policyId.value }))
        : await turn.wait($ajax('/api/bank/account_info', asked))
      return data
    },
    { on: 'show' },
  )

  function pickPool(pool: SellingPolicy) {
    policyId.value = pool.policyId
    account.restart()
  }

  return { type, picksPool, policyId, isOffered, pickPool, account }
}
