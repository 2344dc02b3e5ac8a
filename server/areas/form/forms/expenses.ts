/*
 * Declares the expense claim form: its fields and layout, the rules that show or free fields, the
 * formulas, the views and the buttons. Amounts flow from the lines into total, from days into
 * allowance, and from both into payable. A claim starts as draft and is submitted as waiting, then
 * the verdict makes it passed or refused. A refused claim can be submitted again, while a passed
 * one is closed. Rules, formulas, views and buttons refer to fields by key, so renaming a key
 * means changing it in all these places.
 */
import type { FieldData } from '@/common/api/form'
import { TO_CUSTOMERS, TO_VISITS } from './columns'
import {
  EXPENSES,
  type Form,
  field,
  fills,
  group,
  layOut,
  options,
  RULE,
  rule,
  YES_OR_NO,
  YUAN,
} from './parts'

/**
 * Attachment limits are in bytes: 5 * MEGABYTE is 5,242,880. The upload endpoint in objects.ts
 * compares maxSize with the length of the content.
 */
const MEGABYTE = 1024 * 1024
/**
 * Yuan for one day. The formula and the widget's description both read it, so they change
 * together.
 */
const DAILY_ALLOWANCE = 80
/** A longer trip has to be explained. */
const USUAL_DAYS = 7
/** So does a larger claim. */
const USUAL_TOTAL = 5000

/**
 * The form of one row in the claim's lines field. The summary adds up amount by its key, so that
 * key must stay equal to relationFieldKey in total.
 */
const lines: Form = {
  formId: 1004,
  name: '费用明细',
  titleKey: 'kind',
  ...layOut(
    field('select', 'kind', '费用类型', {
      required: true,
      options: options({ fare: '交通', hotel: '住宿', meal: '餐饮', gift: '礼品' }),
    }),
    field('number', 'amount', '金额', { ...YUAN, required: true }),
    field('date', 'spentOn', '日期'),
    field('area', 'place', '地点'),
    field('cascader', 'payer', '承担部门', { layerRelationId: 'departments' }),
    field('relation', 'guest', '招待客户', { associateConfig: TO_CUSTOMERS }),
    field('image', 'receipt', '票据'),
    field('text', 'voucher', '凭证号', { hidden: true }),
  ),
}

/**
 * Builds a test on the state, so that the waiting view and the approval button pick the same
 * records.
 */
const isIn =
  (wanted: string) =>
  ({ state }: FieldData) =>
    state === wanted

/**
 * The keys under expressions must equal the ids in the expressionConfig entries, since that is how
 * a formula is found for its field or rule.
 */
export const expenses: Form = {
  formId: EXPENSES,
  name: '费用报销',
  titleKey: 'subject',
  popUpConfig: { state: true, title: '报销须知', tips: '请在费用发生后30天内提交，并上传发票。' },
  ...layOut(
    field('autoNumber', 'code', '报销单号', { prefix: 'BX' }),
    field('text', 'subject', '报销事由', { required: true }),
    field('cascader', 'department', '所在部门', {
      formSource: 'CUSTOM',
      layerRelationId: 'departments',
      layerRelationConfig: { allPath: true },
    }),
    field('select', 'tags', '费用用途', {
      multiply: true,
      options: options({ trip: '差旅', fair: '展会', host: '招待', office: '办公' }),
    }),
    field('relation', 'customer', '相关客户', { associateConfig: TO_CUSTOMERS }),
    field('relation', 'visits', '相关拜访', {
      multiply: true,
      associateConfig: { ...TO_VISITS, relateRequest: true, relateFields: [{ key: 'customer', type: 1 }] },
      // Without a customer array, every visit is offered. With one, the title of the visit's
      // customer must equal the name of a chosen one, so an empty array offers none.
      offers: (visit, { customer }) =>
        !Array.isArray(customer) ||
        customer.some((one) => one?.name === (visit.customer as FieldData[])[0]?.title),
      widget: { showType: 'table', buttonName: '选择拜访' },
    }),
    group(
      '费用',
      field('subTable', 'lines', '费用明细', { required: true, subForm: lines }),
      field('summary', 'total', '明细合计', {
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
      field('number', 'days', '出差天数', {
        unit: '天',
        restrains: { limit: true, min: 0, max: 60, scale: 0 },
      }),
      field('number', 'allowance', '出差补贴', {
        ...YUAN,
        editable: false,
        useExpression: true,
        expressionConfig: { id: 'allowance', referenceKeys: ['days'] },
        widget: { desc: `每天${DAILY_ALLOWANCE}元` },
      }),
      field('number', 'payable', '应付合计', {
        ...YUAN,
        editable: false,
        useExpression: true,
        expressionConfig: { id: 'payable', referenceKeys: ['total', 'allowance'] },
      }),
      field('text', 'grounds', '大额说明', { hidden: true, required: true }),
      field('text', 'excuse', '超期说明', { hidden: true }),
      field('switch', 'hasLoan', '有借款待还', { options: YES_OR_NO }),
      field('number', 'loan', '待还借款', { ...YUAN, editable: false }),
    ),
    group(
      '凭证',
      field('attachments', 'invoices', '发票', {
        attachmentsConfig: { maxNum: 5, maxSize: 5 * MEGABYTE, maxAllSize: 20 * MEGABYTE },
      }),
      field('attachments', 'papers', '其他材料'),
    ),
    group(
      '审批',
      field('flowSelect', 'state', '状态', {
        options: options({ draft: '草稿', waiting: '待审批', passed: '已通过', refused: '已驳回' }),
        defaultValue: 'draft',
        editable: false,
        isLocked: true,
      }),
      field('check', 'verdict', '审批结论', {
        hidden: true,
        options: options({ passed: '通过', refused: '驳回' }),
      }),
      field('text', 'opinion', '审批意见', { editable: false, widget: { text: 'multiline' } }),
    ),
  ),
  rules: [
    rule(RULE.free, ['loan'], { key: 'hasLoan', dataType: 2, filterType: 3, values: ['open'] }),
    rule(RULE.show, ['grounds'], { key: 'total', dataType: 6, filterType: 13, value: USUAL_TOTAL }),
    { ...rule(RULE.show, ['excuse']), expressionConfig: { id: 'isLong', referenceKeys: ['days'] } },
    { ...rule(RULE.hide, ['papers'], { key: 'subject', dataType: 2, filterType: 7 }), disabled: true },
  ],
  expressions: {
    // Missing or unreadable days count as 0 instead of giving NaN. 5 days give 5 * 80 = 400.
    allowance: ({ days }) => (Number(days) || 0) * DAILY_ALLOWANCE,
    // Number comes first because + would join strings: '1794.5' and 400 must give 2194.5. The
    // allowance is itself a formula's result, so it has to be worked out before this one.
    payable: ({ total, allowance }) => (Number(total) || 0) + (Number(allowance) || 0),
    // Decides the rule that shows excuse. 7 days are still usual and 8 are long; undefined days
    // become NaN, which compares as false.
    isLong: ({ days }) => Number(days) > USUAL_DAYS,
  },
  // Gives false while the claim is open. Otherwise findOpenRecord in records.ts refuses edits and
  // removals with this message.
  closed: ({ state }) => state === 'passed' && '已通过的报销单不能修改或删除',
  views: [
    {
      id: 1,
      viewName: '全部',
      fieldsToShow: ['subject', 'state', 'department', 'tags', 'total', 'loan', 'invoices'],
      fieldsToShift: ['state', 'department', 'tags'],
      summaryKey: 'code',
    },
    {
      id: 2,
      viewName: '待审批',
      fieldsToShow: ['subject', 'customer', 'total', 'allowance'],
      lists: isIn('waiting'),
    },
  ],
  buttons: [
    {
      id: 31,
      name: '提交审批',
      clickType: 2,
      buttonActions: [{ inputs: ['subject'] }],
      confirm: { confirmMsg: '确定提交审批吗？' },
      // A refused claim may be corrected and submitted again, so it counts like a draft.
      when: ({ state }) => state === 'draft' || state === 'refused',
      act: () => ({ state: 'waiting' }),
    },
    {
      id: 32,
      name: '审批',
      ...fills({ verdict: true, opinion: false }),
      buttonActions: [{ inputs: ['verdict'] }],
      when: isIn('waiting'),
      // The verdict is copied straight into the state, so the option values of verdict must also
      // be options of state.
      act: ({ verdict }) => ({ state: verdict }),
    },
    {
      id: 33,
      name: '归还借款',
      clickType: 5,
      // The changes made by a payment set hasLoan to 'close' and loan to 0, so this test fails
      // afterwards and the same loan isn't paid twice.
      when: ({ hasLoan, loan }) => hasLoan === 'open' && Number(loan) > 0,
      pays: { key: 'loan', changes: { hasLoan: 'close', loan: 0 } },
    },
  ],
}
