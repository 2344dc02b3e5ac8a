import { decode } from '@/common/method'
import { useHostPage } from '@/platform/pages'

/** These values of the page's address, decoded; an absent one is empty. */
export function useAsked<Key extends string>(...keys: Key[]) {
  const { query } = useHostPage()
  return Object.fromEntries(keys.map((key) => [key, decode(query[key] ?? '')])) as Record<Key, string>
}
