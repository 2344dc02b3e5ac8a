import { pageAddress } from '@/common/method/url'
import { useApp } from '@/common/services'
import { useHostPage } from '@/platform/pages'

/** What the page's address names, decoded; empty where it is missing. */
export function useLinkValues<Key extends string>(...keys: Key[]) {
  const { METHOD } = useApp()
  const { query } = useHostPage()
  return Object.fromEntries(keys.map((key) => [key, METHOD.decode(query[key] ?? '')])) as Record<Key, string>
}

export const activePage = (name: string, query: Parameters<typeof pageAddress>[1]) =>
  pageAddress(`/pages_third/active/${name}`, query)
