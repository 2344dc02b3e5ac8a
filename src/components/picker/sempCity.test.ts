/*
 * Checks the lookup of regions by name on a small tree, then the mounted picker that loads such a
 * tree from `/api/regions`. The mounted tests go through the exposed `show` and `updateCity` and
 * tap rows in the page's overlay.
 */
import { expect, it, vi } from 'vitest'
import type { RegionNode } from '@/common/api/common'
import type { Deferred } from '@/common/deferred'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { findRegions, type RegionNames } from './regions'
import SempCity from './sempCity.vue'

const county = (d: number, l: string) => ({ d, l })
const tree: RegionNode[] = [
  { d: 1, l: '北京市', c: [{ d: 2, l: '北京市', c: [county(3, '东城区'), county(4, '朝阳区')] }] },
  {
    d: 5,
    l: '浙江省',
    c: [
      { d: 6, l: '杭州市', c: [county(7, '上城区'), county(8, '西湖区')] },
      { d: 9, l: '宁波市', c: [county(10, '海曙区'), county(11, '江北区')] },
    ],
  },
]

// Once one level has no match, the names below it are ignored too: with an unknown city the county
// becomes 上城区, although 西湖区 exists in the city that is fallen back to.
it.each([
  [{}, '北京市 北京市 东城区'],
  [{ province: '浙江省', city: '宁波市', county: '江北区' }, '浙江省 宁波市 江北区'],
  [{ province: '浙江省', city: '无此市', county: '西湖区' }, '浙江省 杭州市 上城区'],
  [{ province: '无此省', city: '北京市', county: '朝阳区' }, '北京市 北京市 东城区'],
])('opens %o on %s', (current, names) => {
  expect(Object.values(findRegions(tree, current).names).join(' ')).toBe(names)
})

it('loads the regions once, but asks again after a failure or an empty answer', async () => {
  // The replies are used up in order, so the calls below must keep theirs: two for `updateCity`,
  // the third for the first `show`, and the tree for whatever follows.
  const answers = { '/api/regions': vi.fn() }
  answers['/api/regions']
    .mockReturnValueOnce({ code: 1, msg: '繁忙' })
    .mockReturnValueOnce({ code: 0, data: null })
    .mockReturnValueOnce(new HttpFailure('network'))
    .mockReturnValue({ code: 0, data: tree })
  const { services, sent, feedback } = freshServices({ answers })
  const { exposed, page } = mountComponent<{
    show(current: Partial<RegionNames>): Deferred<RegionNames>
    updateCity(): Promise<RegionNode[]>
  }>(SempCity, services)

  await expect(exposed.updateCity()).rejects.toBeUndefined()
  await expect(exposed.updateCity()).rejects.toBeUndefined()
  // `updateCity` leaves a failure to its caller; `show` is what reports one with a toast.
  expect(feedback.toast).not.toHaveBeenCalled()

  exposed.show({})
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('地区加载失败'))

  const chosen = vi.fn()
  exposed.show({ province: '浙江省' }).done(chosen)
  const tap = (name: string) =>
    vi.waitFor(() => {
      // Throwing while the row is missing makes `vi.waitFor` try again until the list has been
      // rendered.
      const row = [...page.overlay.querySelectorAll('li')].findLast((li) => li.textContent?.trim() === name)
      if (!row) throw new Error(`No ${name}`)
      row.click()
    })
  await tap('宁波市')
  // A city alone doesn't settle the choice; the county does.
  expect(chosen).not.toHaveBeenCalled()
  await tap('江北区')
  expect(chosen).toHaveBeenCalledWith({ province: '浙江省', city: '宁波市', county: '江北区' })
  expect(await exposed.updateCity()).toEqual(tree)
  // Three unsuccessful requests and one that brought the tree: the last `updateCity` was answered
  // without a fifth.
  expect(sent).toHaveLength(4)
})

it('opens on three names as on a record of them', async () => {
  const { services } = freshServices({ answers: { '/api/regions': { data: tree } } })
  const { exposed, page } = mountComponent<InstanceType<typeof SempCity>>(SempCity, services)
  exposed.show('浙江省', '宁波市', '江北区')
  await vi.waitFor(() => expect(page.overlay.textContent).toContain('浙江省宁波市江北区'))
})
