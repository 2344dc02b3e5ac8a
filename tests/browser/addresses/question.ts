/*
 * Lists the question pages: browsing, a profile, two questions, asking and answering.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages_sub/explore/index',
  '/pages_sub/explore/homepage',
  '/pages_sub/explore/detail?id=701',
  '/pages_sub/explore/detail?id=703',
  '/pages_sub/explore/add',
  '/pages_sub/explore/answer?id=701',
]
