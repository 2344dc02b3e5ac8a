/*
 * Lists visits to the task pages for 'admin'; detail?id=%E4 carries an escape that
 * decodeURIComponent refuses.
 */
import type { Addresses } from '.'

const pages = ['index', 'calendar', ...[500101, 500102, 500103, 500109, '%E4'].map((id) => `detail?id=${id}`)]

export const addresses: Addresses = pages.map((page) => ({
  address: `/pages_third/task/${page}`,
  company: 'admin',
}))
