/*
 * Opens the reply page, which is visited in the admin company.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [{ address: '/pages_third/reply/index', company: 'admin' }]
