import { platform } from '@/platform'
import type { Failure } from '../api'
import type { Services } from '../services'
import { isLoginMissing } from '../store/login'
import { isUnanswered } from './unanswered'

/** The server has said no to this user, who is there. */
export const isRefusal = (services: Services, failure?: Failure) =>
  !isUnanswered(failure) && !isLoginMissing(services, failure)

/** For `catch`, where a refusal says "none". Neither a lost answer nor a missing login does: both are thrown on. */
export const noneIfRefused =
  (services: Services) =>
  (failure?: Failure): undefined => {
    if (!isRefusal(services, failure)) throw failure
  }

/** The data of what a tap asks quietly; none if that is refused. Without an answer the tap ends, and tells why. */
export async function dataOrNone<T>(services: Services, request: { promise(): Promise<{ data: T }> }) {
  try {
    return (await request.promise()).data
  } catch (reason) {
    const failure = reason as Failure
    if (isUnanswered(failure) && failure?.msg) platform.feedback.toast(failure.msg)
    return noneIfRefused(services)(failure)
  }
}
