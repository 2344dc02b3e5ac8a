/*
 * Toasts whether a `Deferred` resolved or rejected, with its value as JSON unless that is
 * undefined.
 */
import type { Deferred } from '@/common/deferred'
import { platform } from '@/platform'

/** Shows how a component's answer settled. */
export function tell<T, E>(answer: Deferred<T, E>) {
  const show = (outcome: string) => (value: unknown) =>
    platform.feedback.toast(`${outcome} ${value === undefined ? '' : JSON.stringify(value)}`)
  answer.done(show('resolved')).fail(show('rejected'))
}
