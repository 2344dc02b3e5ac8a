import type { Failure } from '../api'
import type { Permission } from '../api/account'
import type { Services } from '../services'
import { isLoginMissing } from './login'

/**
 * Whether the company lets the user do something, for a tap that needs it. The right may have been granted since the
 * profile came, so nobody is refused by an old one. Rejects if the login has lapsed.
 */
export async function isPermitted(services: Services, right: keyof Permission): Promise<boolean> {
  const { store } = services
  if (!store.permission[right])
    await store.getProfile(true).catch((failure?: Failure) => {
      if (isLoginMissing(services, failure)) throw failure
    })
  return !!store.permission[right]
}
