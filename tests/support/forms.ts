/*
 * Provides sample fields, records and options for form tests, and turns a list of samples into a
 * form definition.
 */
import type { FormDefinition, FormField, FormWidget, LinkageRule, RecordSet } from '@/common/api/form'

/** A field together with its widget. */
export type Sample = FormField & { widget?: FormWidget }

export const OPTIONS = [
  { name: '甲', value: 'a' },
  { name: '乙', value: 'b' },
  { name: '丙', value: 'c' },
]

/**
 * Neither record has a value for `open`. Sales of 9 and 10 order differently as numbers and as
 * text, where "10" comes before "9".
 */
export const SHOPS: RecordSet = {
  titleKey: 'name',
  formTitle: [
    { key: 'sales', name: '销量', type: 'number' },
    { key: 'name', name: '店名', type: 'text' },
    { key: 'open', name: '营业时间', type: 'timeRange' },
  ],
  formData: [
    { recordId: 'r1', fieldData: { name: '东店', sales: 9 } },
    { recordId: 'r2', fieldData: { name: '西店', sales: 10 } },
  ],
}

/**
 * The widget is merged last and on its own, so a partial one in `more` adds to the defaults and
 * doesn't replace them.
 */
export const sample = (type: string, key: string, more: Partial<Sample> = {}): Sample => ({
  key,
  name: key,
  ...more,
  widget: { type, field: key, text: 'singleline', ...more.widget },
})

/**
 * A `widget` in `more` replaces the one with `showType` altogether.
 */
export const shopsSample = (showType: FormWidget['showType'], more: Partial<Sample> = {}) =>
  sample('relation', 'shops', {
    type: 'ASSOCIATION_FORM',
    value: SHOPS,
    associateConfig: { fieldsToShow: { sales: {}, name: {}, open: {} } },
    widget: { showType },
    ...more,
  })

/**
 * Fields and widgets keep the same order, and a sample without a widget yields an empty one.
 */
export const formOf = (samples: Sample[], rules: LinkageRule[] = []): FormDefinition => ({
  name: '测试表单',
  fields: samples.map(({ widget, ...field }) => field),
  layout: { widgets: samples.map(({ widget }) => ({ ...widget })) },
  rules,
})
