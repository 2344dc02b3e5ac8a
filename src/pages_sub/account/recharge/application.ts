/*
 * Loads the fields of an application and then, if it goes to a superior, that person's details.
 * Both steps share one loader that runs on show, and the second depends on what the first learned.
 */
import { ref, shallowRef } from 'vue'
import type { ExtendField } from '@/common/api/common'
import type { ApplyProfile } from '@/common/api/wallet/actions'
import { useApp } from '@/common/services'
import { useKept } from '@/components/page/kept'
import { useLoad } from '@/components/page/load'
import { emptyValues, VOUCHER_FIELD } from './fields'

/** The fields of an application for a recharge, and the superior who gets it. Each is loaded until it has come. */
export function useApplication(accountType: number, isWanted: boolean) {
  const { store, $ajax } = useApp()
  const fields = shallowRef<ExtendField[]>([])
  const customObj = ref<ApplyProfile>({})
  const { held } = useKept('application', () => customObj.value, { isSecret: true })
  // Outlives a single load, because later ones skip the request that sets it.
  let isToSuperior = false

  const superior = useLoad(
    async ({ wait }) => {
      if (!isWanted) return null
      // Skipped once the fields are there, so returning to the page doesn't overwrite what was
      // typed.
      if (!fields.value.length) {
        const asked = { pageName: 'apply_recharge', accountType }
        const { data } = await wait($ajax('/api/page/extends/applyFields', asked, { noAlert: true }))
        fields.value = data?.pageExtFieldVoList?.length ? data.pageExtFieldVoList : [VOUCHER_FIELD]
        customObj.value = { ...emptyValues(fields.value), ...held }
        // A missing value counts as 1; with 2, say, no superior is asked for.
        isToSuperior = Number(data?.applyRechage ?? 1) === 1
      }
      if (!isToSuperior) return null
      await wait(store.getProfile())
      const { data } = await wait($ajax('/api/apply/audit/superior'))
      return data && { name: data.nickName, pic: data.image, name_level: data.agentLevel, phone: data.phone }
    },
    { on: 'show' },
  )

  return { fields, customObj, superior }
}
