/*
 * Checks how records reach the screen: `toCards` for the list, `toDetailCards` and `detailText`
 * for the detail. The first two tests share one form, which `definition` builds anew on each call,
 * so neither can disturb the other. The last one feeds in single widgets and needs no form.
 */
import { expect, it } from 'vitest'
import type { FormDefinition } from '@/common/api/form'
import { toCards } from './cards'
import { detailText, toDetailCards } from './detail'
import type { Widget } from './widgets'

const line = (...widgets: Widget[]) => ({ widgets })

/**
 * The layout names `unknown`, which isn't among the fields, and has one group inside another; the
 * detail test needs both.
 */
const definition = (): FormDefinition => ({
  fields: [
    { key: 'name' },
    { key: 'sum', unit: '元' },
    { key: 'rest', unit: '元' },
    { key: 'secret', hidden: true },
    { key: 'span' },
  ],
  layout: {
    widgets: [
      { type: 'text', field: 'name' },
      { type: 'blank' },
      { type: 'text', field: 'unknown' },
      {
        type: 'group',
        title: '金额',
        widgets: [
          line({ type: 'number', field: 'sum' }, { type: 'blank' }),
          { type: 'group', title: '其他', widgets: [line({ type: 'number', field: 'rest' })] },
          line({ type: 'relation', field: 'secret' }, { type: 'dateRange', field: 'span' }),
        ],
      },
    ],
  },
})

it('heads a card with its title, and leaves hidden fields and ranges out', () => {
  const keys = ['sum', 'secret', 'span', 'name', 'rest']
  const fieldData = { name: '甲', sum: 0, secret: 'x', span: 'y', photos: ['a.png', 'b.png'], note: '备注' }
  const set = {
    titleKey: 'name',
    formTitle: keys.map((key) => ({ key })),
    formData: [{ recordId: '9', fieldData }],
  }
  // `gone` has no column in `formTitle`, so it must vanish. `photos` and `note` have none either,
  // yet still give the picture and the summary.
  const view = { id: 1, fieldsToShow: [...keys, 'gone'], imageKey: 'photos', summaryKey: 'note' }
  expect(toCards(set, { formId: 1, definition: definition(), view })).toMatchObject([
    {
      recordId: '9',
      title: { text: '甲', picture: 'a.png', summary: '备注' },
      rows: [
        { key: 'sum', text: '0元' },
        { key: 'rest', text: '' },
      ],
    },
  ])
})

it('joins nested groups into one card of the detail, hidden fields included', () => {
  const cards = toDetailCards(definition(), 1).map(({ title, item }) => [
    title,
    item.map(({ field, layout }) => `${field ?? 'blank'}:${layout}`),
  ])
  // The inner group gives no card of its own: `rest` follows `sum` under the outer title, and
  // `unknown` is left out.
  expect(cards).toEqual([
    [undefined, ['name:0', 'blank:0']],
    ['金额', ['sum:0', 'rest:0', 'secret:1', 'span:0']],
  ])
})

const options = [
  { name: '甲', value: 'a' },
  { name: '乙', value: 'b' },
]

// A 0 keeps its unit while an empty value gets none, and `z`, which has no option, is shown as it
// is.
it.each<[Widget, string]>([
  [{ type: 'number', value: 0, unit: '件' }, '0件'],
  [{ type: 'number', value: '', unit: '件' }, ''],
  [{ type: 'check', value: ['b', 'z', 'a'], multiply: true, options }, '乙, z, 甲'],
  [{ type: 'switch', value: 'open', options: [] }, ''],
  [{ type: 'select', value: options }, '甲, 乙'],
  [{ type: 'text', value: false }, ''],
])('the detail shows %j', (widget, text) => {
  expect(detailText(widget)).toBe(text)
})
