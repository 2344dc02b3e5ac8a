/*
 * Checks which entries `toFilter` turns into conditions, and the shape that each takes.
 */
import { expect, it } from 'vitest'
import { toFilter } from './chooserFilter'

it('filters by filled fields and whole ranges only', () => {
  const filter = toFilter([
    { field: { key: 'credit', type: 'number', dataType: 'NUMBER' }, entry: { text: '12' } },
    { field: { key: 'name', type: 'text' }, entry: { text: '' } },
    { field: { key: 'level', type: 'select' }, entry: { text: '无', value: 0 } },
    { field: { key: 'day', type: 'dateRange' }, entry: { start: '2026-01-01' } },
    { field: { key: 'hour', type: 'timeRange' }, entry: { start: '08:00', end: '09:30' } },
  ])
  // The empty `name` and the `day` without an end are gone. `level` stays, since 0 counts as
  // filled, and sends its `value` instead of its text.
  expect(filter.queryConditions).toEqual([
    { fieldKey: 'credit', dataType: 'NUMBER', filterType: 11, values: '12' },
    { fieldKey: 'level', filterType: 11, values: 0 },
    { fieldKey: 'hour', filterType: 7, values: '08:00,09:30' },
  ])
})
