/*
 * Builds the address of a page in the active section, query included.
 */
import { pageAddress } from '@/common/method/url'

export const activePage = (name: string, query: Parameters<typeof pageAddress>[1]) =>
  pageAddress(`/pages_third/active/${name}`, query)
