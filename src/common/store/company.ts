import type { Id } from '../api'
import { isSameId } from '../method/record'
import { parse_url } from '../method/url'
import type { Services } from '../services'

/** In the live-only build, each company knows the user by a login of its own. */
const needsSwitch = ({ CONFIG, token }: Services, companyId?: Id) =>
  CONFIG.isDvBo && !!token.token && !!companyId && !isSameId(token.isDv, companyId)

/** Whether the linked page will take another login. Until then its shop can't be entered. */
export function leadsToSwitch(services: Services, link: string): boolean {
  const { companyId, company_id = companyId } = parse_url(link)
  return needsSwitch(services, company_id)
}

/** Enters the company whose page is shown, in the shop that its link names. Tells whether the login has changed. */
export async function switchCompany(services: Services, company_id: Id = '', shop_id?: Id): Promise<boolean> {
  if (!needsSwitch(services, company_id)) return false
  await services.store.loginByToken({ company_id, shop_id })
  return true
}
