/*
 * Mounts the relation chooser against faked services and checks which record ids it hands back.
 * Each test goes through one helper, which stores the chooser's input, answers its requests and
 * collects what the passingRelationData event carries. The tests then tap texts on the page and
 * compare the collected ids, including their order.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Relation from './relation.vue'
import type { RelationChooserInput } from './utils/choosers'

beforeEach(() => {
  vi.useFakeTimers()
})
// Puts the real clock back so that the faked one does not outlast its test.
afterEach(() => {
  vi.useRealTimers()
})

/** Page 1 has the records 11 and 12, page 2 has 21 and 22. */
async function open(given: Partial<RelationChooserInput>) {
  const aConfig = { fieldsToShow: { name: {} } }
  // A search is answered with the ids of page 2 whatever page is asked for, so any keyword yields
  // 21 and 22.
  const fresh = freshServices({
    token: 'token',
    stored: {
      relation_data: { showType: 'select', oriFormId: 2, fieldRelateKey: 'customer', aConfig, ...given },
    },
    answers: {
      '/api/form/:formId': { data: {} },
      '/api/form/Relate/record/list': ({ params: { page, keyWords } }) => ({
        page: { total: 16 },
        data: {
          titleKey: 'name',
          formTitle: [{ key: 'name' }],
          formData: [1, 2]
            .map((at) => `${keyWords ? 2 : page}${at}`)
            .map((recordId) => ({
              recordId,
              fieldData: { name: `店${recordId}` },
            })),
        },
      }),
      '/api/form/:formId/custom-button': {
        data: [
          { id: 1, name: '新建', addressRelationFieldKey: 'customer' },
          { id: 2, name: '别的字段', addressRelationFieldKey: 'other' },
          { id: 3, name: '只在列表', addresses: [1], addressRelationFieldKey: 'customer' },
        ],
      },
    },
  })
  const chosen: unknown[] = []
  // Ids from the second argument go in ahead of those from the rows, so the order in `chosen`
  // shows how a record came back. Holding 12 and 22 and ticking 11 gives 22 first, as page 2 was
  // not loaded, then 11 and 12.
  fresh.events.on('passingRelationData', (rows, unlisted) =>
    chosen.push(...unlisted, ...rows.map(([title]) => title?.recordId)),
  )
  const mounted = mountComponent(Relation, fresh.services)
  await pass()
  return { ...fresh, ...mounted, chosen }
}

it.each([
  [{ recordIds: '22' }, ['加载下一页'], ['22']],
  [{ recordIds: '22' }, ['店11', '加载下一页'], ['11']],
  [{ recordIds: '22' }, [], ['22']],
  [{ recordIds: '12,22', multiply: true }, ['店11'], ['22', '11', '12']],
  [{ recordIds: '12,22', multiply: true }, ['店12', '店11', '加载下一页'], ['11', '22']],
  [{ recordIds: '12,22', multiply: true }, ['重置'], []],
])('holding %j, tapping %j chooses %j', async (given, taps, expected) => {
  // Confirming twice must still emit and navigate back once; after a reset neither happens.
  const { chosen, pages } = await open(given)
  for (const text of [...taps, '确认', '确认']) await tapText(text)
  expect(chosen).toEqual(expected)
  expect(pages.navigateBack).toHaveBeenCalledTimes(expected.length ? 1 : 0)
})

it('keeps what was ticked before a search', async () => {
  const { chosen, element } = await open({ recordIds: '12', multiply: true })
  await tapText('店11')
  const search = element.querySelector('input') as HTMLInputElement
  search.value = '店2'
  search.dispatchEvent(new Event('input'))
  await pass()
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await pass()
  for (const text of ['店22', '确认']) await tapText(text)
  expect(chosen).toEqual(['11', '12', '22'])
})

it('offers only the buttons that are placed on the chooser of this field', async () => {
  // Button 2 names another field and button 3 has addresses of [1], so only button 1 joins reset
  // and confirm.
  const { element } = await open({})
  const texts = [...element.querySelectorAll('.bottom-bar button')].map((button) =>
    button.textContent?.trim(),
  )
  expect(texts).toEqual(['重置', '确认', '新建'])
})
