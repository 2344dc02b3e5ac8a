import type { Failure } from '@/common/api'
import { useApp } from '@/common/services'
import { isLoginMissing, LOGIN_PAGE } from '@/common/store/login'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'

/**
 * For what a tap has asked for in vain: if that was for want of a login, leads the user there, and tells so.
 * The login ends on the page as it was left. Nothing is sent again by itself, as somebody else may sign in.
 */
export function useLoginOffer() {
  const services = useApp()
  const page = useHostPage()

  return (reason: unknown): boolean => {
    if (!isLoginMissing(services, reason as Failure | undefined)) return false
    // Who has left the page, or is at the login already, isn't led away.
    if (platform.pages.current() === page) platform.pages.navigateTo(`/${LOGIN_PAGE}?back=1`)
    return true
  }
}
