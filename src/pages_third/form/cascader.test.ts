/*
 * Follows a choice among nested levels from the field that asks to the text it gets back. The
 * helper asks as a field would, mounts the page at the address this led to, stacks it above the
 * asking page and taps through it, so no test hands the settings to the page itself. The last test
 * leaves the page out and hands choices over directly, to show which asker receives them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { LayerPathItem } from '@/common/api/form'
import { chooseAbove, pass, tapText } from '../../../tests/support/hands'
import { mountComponent, mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Cascader from './cascader.vue'
import { type Asker, type LayerQuery, pathText, useLayerChooser } from './utils/choosers'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * 零售 leads on to a level with 商超, while 团购 has nothing below it, so both ways of ending a choice
 * can be tapped.
 */
const TOP = [
  { id: 1, name: '零售', childrenIds: [11] },
  { id: 2, name: '团购', childrenIds: [] },
]

async function choose(settings: LayerQuery, taps: string[]) {
  const fresh = freshServices({
    token: 'token',
    answers: {
      '/api/form/:formId/field/:field/layer': ({ params }) => ({
        data: params.pid ? [{ id: 11, name: '商超', childrenIds: [] }] : TOP,
      }),
      '/api/layer-relation/:layerRelationId/layer': { code: 404, msg: '层级数据不存在' },
    },
  })
  const chosen: string[] = []
  const take = (path: LayerPathItem[]) => chosen.push(pathText(path))
  const opener = mountSetup(fresh.services, () => useLayerChooser({ has: () => true, take }))
  opener.made('trade', { formId: 1, field: 'trade', ...settings })
  await pass()
  const url = fresh.pages.navigateTo.mock.lastCall?.[0]
  const { page } = mountComponent(Cascader, fresh.services, { url, id: 2 })
  // The asking page has to lie below the chooser, as it would after a real navigation, because the
  // choice is handed back to it.
  Object.assign(fresh.pages, { entries: [opener.page, page] })
  await pass()
  for (const text of taps) await tapText(text)
  return { ...fresh, chosen }
}

// With allPath, 零售 then 商超 gives 零售-商超, and without it just 商超. One tap on 零售 chooses nothing
// unless anyLevel is set.
it.each([
  [{ allPath: true }, ['零售'], []],
  [{ allPath: true }, ['零售', '商超', '商超'], ['零售-商超']],
  [{}, ['零售', '商超'], ['商超']],
  [{ anyLevel: true }, ['零售'], ['零售']],
  [{ showType: 2, allPath: true }, ['零售的下一层', '商超'], ['零售-商超']],
  [{ allPath: true }, ['零售', '返回上一层', '团购'], ['团购']],
])('with %j, tapping %j chooses %j', async (settings, taps, expected) => {
  const { chosen, pages } = await choose(settings, taps)
  expect(chosen).toEqual(expected)
  expect(pages.navigateBack).toHaveBeenCalledTimes(expected.length)
})

it('goes back without a choice when a level fails', async () => {
  const { chosen, pages } = await choose({ where: 'SYSTEM', layerRelationId: 9 }, [])
  // The failure is told first and the page leaves later, so going back must not have happened yet.
  expect(pages.navigateBack).not.toHaveBeenCalled()
  await pass(1500)
  expect(pages.navigateBack).toHaveBeenCalledOnce()
  expect(chosen).toEqual([])
})

it('gives a choice only to the field that has asked, also once its page has come anew', () => {
  const { services } = freshServices({ token: 'token' })
  const taken: string[] = []
  const build = (...fields: string[]) =>
    mountSetup(services, () => {
      for (const field of fields)
        useLayerChooser({
          has: (name) => name === field,
          take: (path) => taken.push(`${field}：${pathText(path)}`),
        })
    })
  const { page } = build('trade', 'city')
  const choose = (label: string, asker: Asker) =>
    chooseAbove('cascaderData', { asker }, [{ label, value: label }])

  // The field name fits but page 3 is not the asking page, so nothing is taken.
  choose('另一页', { page: 3, field: 'trade' })
  choose('零售', { page: page.id, field: 'trade' })
  expect(taken).toEqual(['trade：零售'])

  page.state.awake = false
  choose('团购', { page: page.id, field: 'trade' })
  // The choice waits while its page is asleep. The city field must not take it, the first trade
  // field does, and the second finds nothing left.
  for (const field of ['city', 'trade', 'trade']) build(field)
  expect(taken).toEqual(['trade：零售', 'trade：团购'])
})
