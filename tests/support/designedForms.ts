/*
 * Builds form definitions from small helpers: some make fields joined with their widgets, others
 * make linkage rules and the conditions that filter them. `formOf` then parts fields from widgets
 * and attaches the rules. Everything is tied together by key, so a key has to be spelled alike in
 * the sample, in `referenceKeys` and in the rules that read or change it. `LINE` serves twice, as
 * the body of one form and as the sub-table of another.
 */
import type { LinkageCondition, LinkageRule, RecordSet } from '@/common/api/form'
import { formOf, type Sample, sample } from './forms'

// Forms as companies design them.

const [SHOW, HIDE, FREE, LOCK, ERROR] = [1, 2, 3, 4, 6] as const
/**
 * Takes a single key, so an answer that affects two controls needs two rules, as `used` does in
 * QUESTIONS.
 */
const rule = (type: number, key: string, ...filters: LinkageCondition[]): LinkageRule => ({
  ruleItems: [{ type, controls: [{ key }] }],
  filters,
})
/**
 * Carries a message in place of controls, so it belongs to the form as a whole and not to one
 * field.
 */
const limit = (message: string, ...filters: LinkageCondition[]): LinkageRule => ({
  ruleItems: [{ type: ERROR, message }],
  filters,
})
const above = (key: string, value: number): LinkageCondition => ({ key, dataType: 6, filterType: 13, value })
const below = (key: string, value: number): LinkageCondition => ({ key, dataType: 6, filterType: 15, value })
/**
 * Puts its operands in the list `values`, even a single one, whereas the numeric conditions use
 * `value`. QUESTIONS spreads the result and overrides `filterType`, which keeps key and values but
 * changes the comparison.
 */
const is = (key: string, ...values: string[]): LinkageCondition => ({
  key,
  dataType: 2,
  filterType: 3,
  values,
})

const number = (key: string, name: string, more: Partial<Sample> = {}) =>
  sample('number', key, { name, type: 'NUMBER', ...more })
/**
 * Required unless `more` says otherwise, since `more` is spread last.
 */
const text = (key: string, name: string, more: Partial<Sample> = {}) =>
  sample('text', key, { name, required: true, ...more })
/**
 * Name and value of an option are the same word, so a rule can name the label: `is('kind', '病假')`
 * holds the value of the second option of LEAVE.
 */
const choice = (key: string, ...names: string[]) =>
  sample('check', key, { type: 'OPTION', options: names.map((name) => ({ name, value: name })) })
/**
 * Can't be typed into; the order of the keys is kept, so `product('amount', 'price', 'count')`
 * refers to price, then count.
 */
const product = (key: string, ...referenceKeys: string[]) =>
  number(key, '金额', {
    editable: false,
    useExpression: true,
    expressionConfig: { id: 'product', referenceKeys },
  })

/**
 * The price puts the threshold of ORDER within reach: 12.5 × 400 is exactly 5000, and 401 pieces
 * come to 5012.5.
 */
const GOODS: RecordSet = {
  titleKey: 'name',
  formTitle: [
    { key: 'name', name: '商品', type: 'text' },
    { key: 'price', name: '单价', type: 'number' },
  ],
  formData: [{ recordId: '9', fieldData: { name: '香薰', price: 12.5 } }],
}

/**
 * A chain: `price` names `goods` and its column `price`, and `amount` refers to `price` and
 * `count`. `formOf` copies only the top level of a sample, so both forms share nested objects such
 * as GOODS; a test that changes one changes it for both.
 */
const LINE = [
  sample('relation', 'goods', {
    type: 'ASSOCIATION_FORM',
    defaultValue: GOODS,
    associateConfig: { formId: 2, fieldsToShow: { name: {}, price: {} } },
  }),
  sample('otherTable', 'price', {
    required: true,
    otherTable: { associateKey: 'goods', associateField: 'price' },
  }),
  number('count', '数量', { required: true }),
  product('amount', 'price', 'count'),
]

/** A large order has to be explained. */
export const ORDER = formOf(
  [...LINE, text('reason', '大单说明', { hidden: true })],
  [rule(SHOW, 'reason', above('amount', 5000))],
)

/**
 * The lines hold a whole form of their own, and the summaries reach into it by `relationFieldKey`.
 * `deposit` builds on `total`, itself derived from the lines. The two rules overlap: a total of
 * 12000 lies above 5000 and above 10000.
 */
export const ORDER_OF_LINES = formOf(
  [
    sample('subTable', 'lines', {
      type: 'SUB_TABLE',
      subTableConfigDto: { formId: 9, ...formOf(LINE) },
    }),
    sample('summary', 'total', {
      showThousandFlag: true,
      restrains: { scale: 2 },
      summaryConfig: {
        fieldKey: 'lines',
        relationFieldKey: 'amount',
        summaryType: 1,
        unit: '¥',
        unitType: 1,
      },
    }),
    sample('summary', 'dearest', {
      summaryConfig: { fieldKey: 'lines', relationFieldKey: 'price', summaryType: 3, unit: '元/件' },
    }),
    text('reason', '大单说明', { hidden: true }),
    number('rate', '定金比例', { defaultValue: 0.5 }),
    product('deposit', 'total', 'rate'),
  ],
  [rule(SHOW, 'reason', above('total', 5000)), limit('单笔不超过1万元', above('total', 10_000))],
)

/** Several rules read its days. */
export const LEAVE = formOf(
  [
    choice('kind', '年假', '病假'),
    number('days', '天数', { required: true }),
    text('proof', '病假证明', { editable: false }),
  ],
  [
    limit('最多15天', above('days', 15)),
    limit('请假不足半天', below('days', 0.5)),
    limit('年假最多10天', is('kind', '年假'), above('days', 10)),
    rule(FREE, 'proof', is('kind', '病假'), above('days', 3)),
  ],
)

/** Each question depends on the answer before it. */
export const QUESTIONS = formOf(
  [
    choice('used', '用过', '没有'),
    choice('channel', '门店', '其他渠道'),
    text('which', '渠道名称'),
    text('contact', '联系方式'),
  ],
  [
    rule(HIDE, 'channel', is('used', '没有')),
    rule(HIDE, 'which', { ...is('channel', '其他渠道'), filterType: 4 }),
    rule(LOCK, 'contact', is('used', '没有')),
  ],
)

/**
 * The conditions on `guest` and `receipts` have no operand; they consist of key, data type and
 * filter type alone.
 */
export const CLAIM = formOf(
  [
    choice('kind', '交通', '招待'),
    number('amount', '金额', { required: true, restrains: { limit: true, min: 0.01, scale: 2 } }),
    sample('relation', 'guest', { type: 'ASSOCIATION_FORM', associateConfig: { formId: 2 } }),
    sample('image', 'receipts'),
  ],
  [
    limit('招待须关联客户', is('kind', '招待'), { key: 'guest', dataType: 29, filterType: 7 }),
    limit('200元以上须附票据', above('amount', 200), { key: 'receipts', dataType: 14, filterType: 7 }),
  ],
)
