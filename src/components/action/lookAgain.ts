import type { Failure } from '@/common/api'
import type { Deferred } from '@/common/deferred'
import { platform } from '@/platform'
import type { Steps } from './action'

/** A `useLoad`, a `vPage` or a request. */
interface Source {
  reload(): Promise<unknown> | Pick<Deferred<unknown>, 'promise'>
  readonly failure?: Failure
}

/**
 * Loads again what an action is about to build on, before it changes anything. The user can go back meanwhile, and
 * then nothing is sent. A load that fails ends the run, and tells why.
 */
export async function lookAgain({ ask, mask }: Pick<Steps, 'ask' | 'mask'>, source?: Source | null) {
  const look = ask(source?.reload(), { busy: true })
  const unmask = mask(undefined, { canLeave: true })
  try {
    await look
    // A `useLoad` never rejects.
    if (source?.failure) throw source.failure
  } catch (reason) {
    const { msg } = (reason ?? {}) as Partial<Failure>
    if (msg) platform.feedback.toast(msg)
    throw reason
  } finally {
    unmask()
  }
}

/**
 * Asks the user, and then looks whether others have changed meanwhile what that was decided on. If so, says it and
 * ends the run. `facts` reads only what matters to the decision, in any order: a list of rows, each with its id.
 */
export async function askAsShown(
  steps: Pick<Steps, 'ask' | 'mask'>,
  question: Parameters<Steps['ask']>[0],
  source: Source | null | undefined,
  facts: () => readonly unknown[] | undefined,
) {
  const read = () =>
    facts()
      ?.map((fact) => JSON.stringify(fact))
      .sort()
      .join()
  // Not what the page shows at the answer: a phone that was locked meanwhile has loaded it anew.
  const shown = read()
  await steps.ask(question)
  await lookAgain(steps, source)
  if (read() === shown) return
  platform.feedback.toast('内容已更新，请核对后再操作')
  return Promise.reject()
}
