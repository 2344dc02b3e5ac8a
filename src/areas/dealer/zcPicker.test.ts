/*
 * Tests the pool picker in its different roles: switching the pool in use, filtering a list, and
 * choosing a pool for funds. `showBar` mounts it with a prepared warehouse and returns helpers to
 * open it and choose by name. The cases then compare the shown name, the warehouse, the stored id
 * and the emitted changes.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import ZcPicker from './zcPicker.vue'

const pools = [
  { policyId: 1, policyName: '常规', policyEnable: 1 as const },
  { policyId: 2, policyName: '新品', policyEnable: 1 as const },
]

/**
 * The first pool is set both as the pool in use and as the one for funds, so choosing 常规 means
 * choosing what is already set. An empty list sets null for both.
 */
function showBar(props: Record<string, unknown> = {}, list = pools) {
  const { services, kept } = freshServices()
  const { store, warehouse } = services
  warehouse.setPolicyList(list)
  warehouse.setPolicy(list[0] ?? null)
  warehouse.setAccountPolicy(list[0] ?? null)
  // Replaced by a stub so that reloads of the cart can be counted without a request.
  const reloadCart = vi.spyOn(store, 'getCartList').mockResolvedValue([])
  const onChange = vi.fn()
  const { element } = mountComponent(ZcPicker, services, { props: { ...props, onChange } })
  const now = () => element.querySelector('b')?.textContent
  // Gives the rows that are on offer after the click, or an empty array when nothing has opened.
  const open = async () => {
    element.querySelector<HTMLElement>('.pools-now')?.click()
    await nextTick()
    await nextTick()
    return [...element.querySelectorAll<HTMLElement>('.pool')]
  }
  // A name that is not on offer clicks nothing and raises no error, so the expectations must catch
  // it.
  const choose = async (name: string) => {
    const rows = await open()
    rows.find(({ textContent }) => textContent?.includes(name))?.click()
    await nextTick()
  }
  return { warehouse, kept, reloadCart, onChange, now, open, choose }
}

it('switches the pool that every page works in, and tells nothing when it stays', async () => {
  const { warehouse, kept, reloadCart, onChange, choose, now } = showBar()
  await choose('常规')
  expect(onChange).not.toHaveBeenCalled()
  await choose('新品')
  expect([now(), warehouse.policy?.policyId, kept.get('policy_id')]).toEqual(['新品', 2, 2])
  expect(onChange.mock.calls).toEqual([[pools[1]]])
  expect(reloadCart).toHaveBeenCalledExactlyOnceWith(true)
})

// The choice for all pools is emitted with `policyId` -1, while the warehouse stays at pool 1 and
// the cart is not reloaded.
it('as a filter starts on all pools, and leaves the pool in use alone', async () => {
  const { warehouse, reloadCart, onChange, choose, now } = showBar({ hasAllObj: true, showCart: false })
  expect(now()).toBe('全部')
  await choose('新品')
  expect([now(), warehouse.policy?.policyId]).toEqual(['新品', 1])
  await choose('全部')
  expect(onChange.mock.calls.map(([{ policyId }]) => policyId)).toEqual([2, -1])
  expect(reloadCart).not.toHaveBeenCalled()
})

// Here choosing the first pool does emit, although it is already set, unlike in the switching
// test. Afterwards only `accountPolicy` has moved to 2.
it('keeps a choice of its own for funds, and counts none until the user has chosen', async () => {
  const { warehouse, kept, onChange, choose } = showBar({ from: 'recharge', showChoose: true })
  await choose('常规')
  expect(onChange).toHaveBeenCalledOnce()
  await choose('新品')
  expect([warehouse.policy?.policyId, warehouse.accountPolicy?.policyId]).toEqual([1, 2])
  expect(kept.get('policy_id')).toBe(1)
})

// With an empty list even `hasAllObj` brings no row for all pools.
it('offers only what passes, and nothing when it is locked or empty', async () => {
  const filterFn = ({ policyId }: { policyId: number }) => policyId === 2
  expect(await showBar({ filterFn }).open()).toHaveLength(1)
  expect(await showBar({ disabled: true }).open()).toEqual([])
  expect(await showBar({ hasAllObj: true }, []).open()).toEqual([])
})

it('leaves only the footer while there are no pools', async () => {
  const { services } = freshServices()
  const { element } = mountComponent(ZcPicker, services, {
    props: { hasAllObj: true, search: { type: 'order' } },
    slots: { footer: () => '分销' },
  })
  expect(element.textContent).toBe('分销')
  // The list arrives after mounting, and the bar must appear without a new mount.
  services.warehouse.setPolicyList(pools)
  await nextTick()
  // The `s` flag lets the dots match line breaks between the parts; the footer stays last.
  expect(element.textContent).toMatch(/全部.*搜索.*分销/s)
})
