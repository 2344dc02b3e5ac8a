import { serverPath } from '@/common/ajax'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { Services } from '@/common/services'

export type AskFigures = ReturnType<typeof askFigures>

/** Asks the paths that a tenant's design names for its badges and figures. */
export const askFigures =
  ({ $ajax }: Pick<Services, '$ajax'>) =>
  (api: string) =>
    $ajax(serverPath(api), {}, QUIET_PUBLIC)

/** The same for the many blocks of a page: each path once, until `renew`. */
export function shareFigures(services: Pick<Services, '$ajax'>) {
  const asked = new Map<string, ReturnType<AskFigures>>()
  const ask = askFigures(services)
  return {
    ask(api: string) {
      const answer = asked.get(api) ?? ask(api)
      asked.set(api, answer)
      return answer
    },
    renew: () => asked.clear(),
  }
}
