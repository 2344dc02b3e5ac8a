import { useApp } from '@/common/services'
import { useHostPage } from '@/platform/pages'

/** These values of the page's address, decoded; an absent one is empty. */
export function useAsked<Key extends string>(...keys: Key[]) {
  const { METHOD } = useApp()
  const { query } = useHostPage()
  return Object.fromEntries(keys.map((key) => [key, METHOD.decode(query[key] ?? '')])) as Record<Key, string>
}

/** The holder's pages take 0, or what is no number, for no card. */
export const useOwnCardId = () => Number(useAsked('cardId').cardId) || ''
