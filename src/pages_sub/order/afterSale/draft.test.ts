import { expect, test } from 'vitest'
import type { AddressRecord } from '@/common/api/address'
import { mountSetup } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import { useDraft } from './draft'

test('a typed phone gives way only to an address that was chosen', async () => {
  const { services } = freshServices({ token: 'token', answers: { '/api/after-sale/preview': { data: [] } } })
  const choose = (phone: string) => services.store.setAddress({ addr_id: 1, phone } as AddressRecord)
  choose('13800000001')
  const { made, page } = mountSetup(services, useDraft)
  async function comeBack() {
    for (const listener of page.listeners) listener.onShow?.()
    await new Promise((resolve) => setTimeout(resolve))
    return made.form.phone
  }

  expect(await comeBack()).toBe('13800000001')
  made.form.phone = '13900000009'
  expect(await comeBack()).toBe('13900000009')
  choose('13800000002')
  expect(await comeBack()).toBe('13800000002')
})
