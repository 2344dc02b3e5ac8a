import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pageAddress } from '@/common/method/url'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent, mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Cascader from './cascader.vue'
import { type LayerQuery, pathText, useLayerChooser } from './utils/choosers'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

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
  const query = { formId: 1, field: 'trade', ...settings }
  const chosen: string[] = []
  mountSetup(fresh.services, useLayerChooser).made(query, (path) => chosen.push(pathText(path)))
  mountComponent(Cascader, fresh.services, {
    url: pageAddress('/pages_third/form/cascader', { obj: JSON.stringify(query) }),
  })
  await pass()
  for (const text of taps) await tapText(text)
  return { ...fresh, chosen }
}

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
  expect(pages.navigateBack).not.toHaveBeenCalled()
  await pass(1500)
  expect(pages.navigateBack).toHaveBeenCalledOnce()
  expect(chosen).toEqual([])
})

it('gives a choice to the field that asked last, and the next to one that waits below', () => {
  const { services, events } = freshServices({ token: 'token' })
  const [below, above] = [vi.fn(), vi.fn()]
  for (const take of [below, above]) mountSetup(services, useLayerChooser).made({}, take)
  for (const value of [1, 2, 3]) events.emit('cascaderData', {}, [{ label: '', value }])
  expect(above.mock.calls).toEqual([[[{ label: '', value: 1 }]]])
  expect(below.mock.calls).toEqual([[[{ label: '', value: 2 }]]])
})
