/*
 * Pins down which delivery address the store holds when the user's choice, an order, a new login
 * and slow answers of the server cross. Requests are answered either at once from a table or by
 * hand through heldBack, which lets a test reverse the order of answers. The names 家 and 公司 tell
 * which address has won. Storage is checked too, because a choice has to survive a restart of the
 * app.
 */
import { describe, expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { type Answers, freshServices, type SentRequest } from '../../../tests/support/services'
import type { SavedAddress } from '../api/address'
import type { Services } from '../services'

const DEFAULT = '/api/user/address/default/info'
const DETAIL = '/api/user/address/detail'

const place = { phone: '13800138001', province: '浙江省', city: '杭州市', county: '西湖区', detail: '文三路' }
const address = (addr_id: number, name: string): SavedAddress => ({ ...place, addr_id, name })
const home = address(1, '家')
const work = address(2, '公司')

const storeWith = (answers: Answers) => freshServices({ token: 't', answers }).services.store

/** Answers that the test gives when it likes, in the order of the requests. */
function heldBack() {
  // Holds one resolver per request, so waiting[1] answers the second question even while the first
  // is open. A failure is passed in as a value, like in the answer tables.
  const waiting: ((answer: { data: SavedAddress } | HttpFailure) => void)[] = []
  const take = (_: SentRequest) =>
    new Promise<{ data: SavedAddress } | HttpFailure>((answer) => waiting.push(answer))
  return { waiting, take }
}

describe('without a choice', () => {
  // The default one stands second, so taking simply the first of the list would be noticed.
  const list = [home, { ...work, default: 1 }]

  it.each([
    ['the default one', { data: home }, '家'],
    ['none', { data: null }, undefined],
    ['the default one of the list when the first request fails', { code: 5 }, '公司'],
  ])('holds %s', async (_, first, name) => {
    const store = storeWith({ [DEFAULT]: first, '/api/user/address/list': { data: list } })
    expect((await store.getAddress())?.name).toBe(name)
    expect(store.address?.name).toBe(name)
  })

  it('holds the answer to the newest question', async () => {
    const { waiting, take } = heldBack()
    const store = storeWith({ [DEFAULT]: take })
    const asked = [store.getAddress(), store.getAddress(true)]
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    // The newer question is answered first. The older answer then counts as overtaken, and its
    // caller receives the held address instead of 家.
    waiting[1]?.({ data: work })
    await asked[1]
    waiting[0]?.({ data: home })
    expect((await asked[0])?.name).toBe('公司')
    expect(store.address?.name).toBe('公司')
  })
})

describe('the chosen address', () => {
  it.each([
    ['answer', { data: home }],
    ['failure', new HttpFailure('network')],
  ])('outlasts a late %s', async (_, late) => {
    const { waiting, take } = heldBack()
    const store = storeWith({ [DEFAULT]: take })
    const asked = store.getAddress()
    await vi.waitFor(() => expect(waiting).toHaveLength(1))
    // Choosing raises the turn above that of the open question, so neither its answer nor its
    // failure can touch the choice.
    store.setAddress(work)
    waiting[0]?.(late)
    expect((await asked)?.name).toBe('公司')
    expect(store.address?.name).toBe('公司')
  })

  it.each([
    ['is shown as it was corrected', { data: address(2, '新公司') }, '新公司'],
    ['stays when nobody answers', new HttpFailure('network'), '公司'],
    ['stays when the server is busy', { code: 500, msg: '系统繁忙' }, '公司'],
    ['gives way to the default one once it is deleted', { data: null }, '家'],
    ['gives way, too, when the server refuses it as unknown', { code: 404, msg: '地址不存在' }, '家'],
  ])('%s', async (_, detail, name) => {
    const store = storeWith({ [DEFAULT]: { data: home }, [DETAIL]: detail })
    store.setAddress(work)
    // The forced call asks the server about the choice; the second one must find the same result
    // already held.
    for (const force of [true, false]) expect((await store.getAddress(force))?.name).toBe(name)
  })

  it('outlasts a reload, until something is ordered', async () => {
    const answers = { [DEFAULT]: { data: home }, [DETAIL]: { data: work } }
    const kept = () => platform.windowStorage.get('chosenAddress')
    storeWith(answers).setAddress(work)
    // Read before the second set of services is made, which receives it as if the app had been
    // started anew.
    const stored = { chosenAddress: kept() }
    const { store } = freshServices({ token: 't', answers, stored }).services
    expect((await store.getAddress(true))?.name).toBe('公司')
    store.emmit.fire('order')
    expect(kept()).toBeUndefined()
  })

  it.each([
    ['a lapsed login', true, ({ token }: Services) => token.remove()],
    ['no logout', false, ({ token }: Services) => token.logout()],
  ])('outlasts %s', (_, outlasts, leave) => {
    const { services, platform } = freshServices({ token: 't' })
    services.store.setAddress(work)
    leave(services)
    expect(!!platform.windowStorage.get('chosenAddress')).toBe(outlasts)
  })

  it.each([
    ['to the default one', { data: home }, '家'],
    ['nowhere when that is unknown', new HttpFailure('network'), undefined],
  ])('serves one order, which goes on showing it: the next one goes %s', async (_, usual, name) => {
    const store = storeWith({ [DEFAULT]: usual })
    store.setAddress(work)
    store.emmit.fire('order')
    // An order ends the choice but leaves it on show until the next question.
    expect(store.address?.name).toBe('公司')
    // In the second row both the default address and the list fail, so the call rejects. The
    // address was cleared before asking, hence undefined below.
    await store.getAddress().catch(() => {})
    expect(store.address?.name).toBe(name)
  })
})

it('a late address is not kept for whoever has signed in meanwhile', async () => {
  const { waiting, take } = heldBack()
  const { store, token } = freshServices({ token: 't', answers: { [DEFAULT]: take } }).services
  const asked = store.getAddress()
  await vi.waitFor(() => expect(waiting).toHaveLength(1))
  token.set("another user's")
  waiting[0]?.({ data: home })
  // The first answer belongs to the former login. It is thrown away and the question put again,
  // while the original promise keeps waiting.
  await vi.waitFor(() => expect(waiting).toHaveLength(2))
  expect(store.address).toBeNull()
  waiting[1]?.({ data: work })
  expect((await asked)?.name).toBe('公司')
})
