/*
 * Checks which changes to a record alter its mark. Each case replaces some top-level values of
 * `held` and compares the mark with that of the unchanged record.
 */
import { expect, it } from 'vitest'
import type { FormField } from '@/common/api/form'
import { recordMark } from './recordMark'

const fields: FormField[] = [
  { key: 'note' },
  { key: 'photo', type: 'PHOTO' },
  { key: 'papers' },
  { key: 'customer' },
  { key: 'lines', subTableConfigDto: { fields: [{ key: 'amount' }, { key: 'tax', useExpression: true }] } },
  { key: 'total', summaryConfig: { fieldKey: 'lines' } },
  { key: 'phone', otherTable: { associateKey: 'customer', associateField: 'phone' } },
  { key: 'due', useExpression: true, expressionConfig: { id: 1 } },
  { key: 'price', useExpression: true, expressionConfig: { id: 2, onlyUpdateAtAdded: true } },
]

const held = {
  note: '出差',
  photo: ['https://a.cn/t1/7/a.png?sign=1'],
  papers: [{ fileName: '发票', ext: '.pdf', url: 'https://a.cn/b.pdf?sign=1', metaSign: '1' }],
  customer: { titleKey: 'name', formData: [{ recordId: 7, fieldData: { name: '甲' } }] },
  lines: [{ amount: 240, tax: 2 }],
  price: 10,
}

// Files count by folder and name, so '7/a.png' stays the same under another signature while
// '8/a.png' does not. A related record counts by its id, not its title. `tax`, `total`, `phone`
// and `due` are worked out and ignored, but `price` is only worked out on adding, so 12 instead of
// 10 is a change.
it.each([
  [{}, true],
  [{ photo: ['https://a.cn/t2/7/a.png?sign=2'] }, true],
  [{ papers: [{ ...held.papers[0], url: 'https://a.cn/b.pdf?sign=2', metaSign: '2' }] }, true],
  [{ customer: { titleKey: 'name', formData: [{ recordId: 7, fieldData: { name: '乙' } }] } }, true],
  [{ lines: [{ amount: 240, tax: 3 }], total: 1, phone: '1', due: 1 }, true],
  [{ note: '' }, false],
  [{ photo: ['https://a.cn/t1/8/a.png?sign=1'] }, false],
  [{ papers: [] }, false],
  [{ customer: [{ recordId: 8, title: '甲' }] }, false],
  [{ lines: [{ amount: 4000, tax: 2 }] }, false],
  [{ price: 12 }, false],
])('a record with %j is the same one: %s', (changed, isSame) => {
  const mark = (values: object) => recordMark({ fields }, { ...held, ...values })
  expect(mark(changed) === mark({})).toBe(isSame)
})
