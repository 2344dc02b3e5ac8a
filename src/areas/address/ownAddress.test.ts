/*
 * Mounts and unmounts `useOwnAddress` around a choice of address and checks which one `getAddress`
 * gives afterwards.
 */
import { expect, test } from 'vitest'
import type { AddressRecord } from '@/common/api/address'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useOwnAddress } from './ownAddress'

test.each([
  ['the default address after one was chosen on the page', '家', true],
  ['the address that was chosen before the page', '公司', false],
])('the next order goes to %s', async (_, name, isOwn) => {
  const usual = { data: { addr_id: 1, name: '家' } }
  const { services } = freshServices({ token: 't', answers: { '/api/user/address/default/info': usual } })
  const { store } = services
  const choose = () => store.setAddress({ addr_id: 2, name: '公司' } as AddressRecord)
  // The order is what is tested: address 2 outlives the page when chosen before mounting; chosen
  // after it, it gives way to the server's default, address 1.
  if (!isOwn) choose()
  const { unmount } = mountSetup(services, useOwnAddress)
  if (isOwn) choose()
  unmount()
  expect((await store.getAddress())?.name).toBe(name)
})
