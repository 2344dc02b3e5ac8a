import { computed, ref } from 'vue'
import type { Id } from '@/common/api'
import type { SellingPolicy } from '@/common/api/dealer'
import type { FundAccount } from '@/common/api/wallet'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useKept } from '@/components/page/kept'
import { type LoadTurn, useLoad } from '@/components/page/load'
import { useHostPage } from '@/platform/pages'
import type { AccountAction } from './actions'

/** The account that an action works on, with its pool. That of a credit or a strike is the member's. */
export function useActionAccount(rule: AccountAction['rule'], memberId?: Id) {
  const { warehouse, METHOD, $ajax } = useApp()
  const { query } = useHostPage()
  const type = Number(query.type) || 0
  /** The user picks the pool on the page. */
  const picksPool = query.name === 'policy'
  const isCredit = rule === 'rechargeToSub'
  const isMembers = isCredit || rule === 'strikeABalanceSub'
  const namedId = METHOD.decode(query.policy_id ?? '') || undefined
  const policyId = ref<Id | undefined>(namedId)
  // What is recharged in WeChat may be paid by the time the phone has built the page anew.
  policyId.value = useKept('pool', () => policyId.value).held ?? namedId

  /** An activity may take money into a pool that the wallet doesn't recharge: its link opens it. */
  const isOffered = (pool: SellingPolicy & Partial<FundAccount>) =>
    !!pool[rule] || (rule === 'recharge' && isSameId(pool.policyId, namedId))
  const findPool = () => warehouse.allPolicyList?.find((pool) => isSameId(pool.policyId, policyId.value))
  const refusal = computed(() => {
    const pool = rule === 'applyRecharge' && findPool()
    return pool && !isOffered(pool) ? '该政策已停止上账申请' : undefined
  })

  /** What the account held when the user came to it, in fen. Each return to the page loads it anew. */
  const firstBalance = ref<number | null>(null)
  firstBalance.value = useKept('balance', () => firstBalance.value).held ?? null

  async function resetPool({ wait }: LoadTurn) {
    await wait(warehouse.getAccountPolicyList(true))
    if (!policyId.value) return
    const pool = findPool() ?? { policyId: policyId.value }
    policyId.value = pool.policyId
    warehouse.setAccountPolicy(pool)
  }

  const account = useLoad(
    async (turn) => {
      if (picksPool || policyId.value) await resetPool(turn)
      if ((picksPool && !policyId.value) || (isMembers && !memberId)) return null
      const asked = { type, user_id: isMembers ? memberId : undefined }
      // A credit shows no balance, and needs none.
      const manner = { noAlert: isCredit }
      const { data } = policyId.value
        ? await turn.wait(
            $ajax('/api/policy/bank/account_info', { ...asked, policyId: policyId.value }, manner),
          )
        : await turn.wait($ajax('/api/bank/account_info', asked, manner))
      return data
    },
    {
      on: 'show',
      fill(data) {
        firstBalance.value ??= data?.amtTotal ?? null
      },
    },
  )

  function pickPool(pool: SellingPolicy) {
    policyId.value = pool.policyId
    firstBalance.value = null
    account.restart()
  }

  return { type, picksPool, policyId, isOffered, pickPool, refusal, account, firstBalance }
}
