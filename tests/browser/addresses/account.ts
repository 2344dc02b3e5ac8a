/*
 * Opens the account page in each company and without a user, then the login page.
 */
import { COMPANIES } from '../phone'
import type { Addresses } from '.'

export const addresses: Addresses = [
  ...COMPANIES.map((company) => ({ address: '/pages/me/index', company })),
  { address: '/pages/me/index', user: 'none' },
  { address: '/pages/login/index', user: 'none' },
]
