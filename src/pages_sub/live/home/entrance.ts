/*
 * Decides which company is entered before a page of lives fetches its data. The company id is a
 * ref shared with the caller: if empty, it is filled from the user's companies, and later runs
 * find it there. What `enterCompany` returns then tells `done` whether the invite can follow at
 * once.
 */
import type { Ref } from 'vue'
import type VAuth from '@/areas/account/vAuth.vue'
import type { Id } from '@/common/api'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAsked } from '@/components/page/asked'
import { type LoadTurn, useLoad } from '@/components/page/load'
import type { Placed } from '@/components/page/placed'

/**
 * Runs `getData` at each show and pull-down. The live-only build first logs into the company whose lives
 * are shown; the load fails only if that is refused.
 */
export function useEntrance(auth: Placed<typeof VAuth>, companyId: Ref<Id>, getData: () => void) {
  const { $ajax, CONFIG, store, token } = useApp()
  const { shop_id } = useAsked('shop_id')

  async function enterCompany(wait: LoadTurn['wait']) {
    const isLoggedIn = await wait(auth.value?.getLogin(true, true)).then(
      () => true,
      () => false,
    )
    if (!isLoggedIn) return false
    // Once the token belongs to this company, a further show or pull-down doesn't log in again.
    if (isSameId(token.isDv, companyId.value)) return true
    if (!companyId.value) {
      // A failed request counts as an empty list: the result is false, so the data is still
      // fetched, but no invite follows.
      const answer = await wait($ajax('/api/live/user_com_list', {})).catch(() => undefined)
      const companies = answer?.data ?? []
      companyId.value = (companies.find(({ is_recent }) => is_recent) ?? companies[0])?.company_id ?? ''
      if (!companyId.value) return false
    }
    await wait(store.loginByToken({ company_id: companyId.value, shop_id }))
    return true
  }

  const invite = () => auth.value?.getInvite(true)

  return useLoad(({ wait }) => CONFIG.isDvBo && enterCompany(wait), {
    on: 'show',
    done(hasEntered) {
      getData()
      // A false result can also mean that the live-only build entered no company, so the build is
      // asked again before the login of the other builds starts.
      if (hasEntered) invite()
      else if (!CONFIG.isDvBo) auth.value?.getLogin(false, true).done(invite)
    },
  })
}
