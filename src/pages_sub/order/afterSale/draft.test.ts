/*
 * Runs `useDraft` outside its page, with a faked preview, and checks how the draft merges what the
 * user enters with what comes from outside. The first test is about the contact phone and the
 * chosen address, the others about the claimed pieces. These wait for the preview after every
 * change of a count, because its answer rewrites the lines.
 */
import { expect, test, vi } from 'vitest'
import type { AddressRecord } from '@/common/api/address'
import type { AfterSaleChoice } from '@/common/api/afterSale'
import { mountSetup } from '../../../../tests/support/mount'
import { freshServices, type SentRequest } from '../../../../tests/support/services'
import { amountOf, type ClaimLine } from './application'
import { useDraft } from './draft'

test('a typed phone gives way only to an address that was chosen', async () => {
  const { services } = freshServices({ token: 'token', answers: { '/api/after-sale/preview': { data: [] } } })
  const choose = (phone: string) => services.store.setAddress({ addr_id: 1, phone } as AddressRecord)
  choose('13800000001')
  const { made, page } = mountSetup(services, useDraft)
  async function comeBack() {
    for (const listener of page.listeners) listener.onShow?.()
    // A timer of no length lets promises that are already settled run their callbacks before the
    // phone is read.
    await new Promise((resolve) => setTimeout(resolve))
    return made.form.phone
  }

  expect(await comeBack()).toBe('13800000001')
  made.form.phone = '13900000009'
  // The store still holds the address with 13800000001, so showing the page again must not apply
  // it a second time.
  expect(await comeBack()).toBe('13900000009')
  choose('13800000002')
  expect(await comeBack()).toBe('13800000002')
})

test('pieces that are taken out stay out, and claim no money', async () => {
  const row = (orderItemId: number, previewNum: number) => ({
    orderItemId,
    previewNum,
    maxNum: 2,
    totalPrice: previewNum * 500,
  })
  /** Proposes all that can be claimed where nothing is chosen, else answers for what is. */
  const preview = ({ params }: SentRequest) => {
    const chosen = params.itemList as AfterSaleChoice[] | undefined
    // No list brings the proposal of 2 and 1 pieces, while an empty list brings no rows. The two
    // must not be mixed up once everything is taken out.
    return {
      data: chosen?.map((one) => row(one.orderItemId, one.submitNum)) ?? [row(1, 2), row(2, 1)],
    }
  }
  const { services } = freshServices({ token: 'token', answers: { '/api/after-sale/preview': preview } })
  const { made } = mountSetup(services, useDraft)
  const state = () => [...made.lines.value.map(({ count }) => count), amountOf(made.lines.value)]
  await vi.waitFor(() => expect(state()).toEqual([2, 1, 1500]))
  for (const [at, counts] of [
    [0, [0, 1, 500]],
    [1, [0, 0, 0]],
    [0, [2, 0, 1000]],
  ] as const) {
    const [line] = made.lines.value.slice(at)
    if (line) made.setCount(line, counts[at] ?? 0)
    await vi.waitFor(() => expect(made.preview.pending).toBe(false))
    expect(state()).toEqual(counts)
  }
})

test('as many new pieces are asked for as are given back, unless the user has asked for fewer', async () => {
  const preview = ({ params }: SentRequest) => {
    const [choice] = (params.itemList ?? []) as AfterSaleChoice[]
    return { data: [{ orderItemId: 1, previewNum: choice?.submitNum ?? 2, maxNum: 3 }] }
  }
  const { services } = freshServices({ token: 'token', answers: { '/api/after-sale/preview': preview } })
  const { made } = mountSetup(services, useDraft)
  await vi.waitFor(() => expect(made.lines.value).toHaveLength(1))
  // Read afresh at each call, since a preview can put new line objects in place of the old.
  const line = () => made.lines.value[0] as ClaimLine
  async function askedFor(count: number) {
    made.setCount(line(), count)
    await vi.waitFor(() => expect(made.preview.pending).toBe(false))
    return line().newSpec?.num
  }
  // 2 new for 2 given back is the full number, so it follows the count down to 1 and up to 3.
  line().newSpec = { spec_id: 7, num: 2 }
  expect([await askedFor(1), await askedFor(3)]).toEqual([1, 3])
  // Now 1 is asked for against 3 given back. That is the user's own choice, and it stays 1 when
  // the count becomes 2.
  line().newSpec = { spec_id: 7, num: 1 }
  expect(await askedFor(2)).toBe(1)
})
