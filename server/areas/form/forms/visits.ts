/*
 * Declares the visit record form: its fields and layout, linkage rules, a check before saving, two
 * views and the buttons. The customer relation is the hub: phone and trade are read through it,
 * and several buttons write to that customer or add records related to it. The result steers the
 * rest, as a lost visit shows the reason and hides the next date, while an open one is listed for
 * follow-up. The ban on samples for phone visits is stated twice, as a linkage rule and as
 * complaint, and the two must agree.
 */
import { TO_CUSTOMERS } from './columns'
import {
  adds,
  EXPENSES,
  errorRule,
  type Form,
  field,
  fills,
  group,
  layOut,
  options,
  RULE,
  rule,
  VISITS,
  YES_OR_NO,
} from './parts'

/**
 * Shared by two rules, so that reason appears under the same condition that hides nextAt.
 */
const IS_LOST = { key: 'result', dataType: 10, filterType: 1, values: ['lost'] }
/**
 * Used by both the error rule and complaint, so the same words appear whichever of them stops the
 * record. A single sample is already too many.
 */
const TOO_MANY_SAMPLES = '电话拜访不能赠送样品'

/**
 * A widgetType in a field's settings replaces the one that field() derives, but not the type
 * inside its widget. So visitedOn keeps the data type DATE and the widget type 'date', while its
 * own widgetType is 'dateRange'.
 */
export const visits: Form = {
  formId: VISITS,
  name: '拜访记录',
  titleKey: 'subject',
  ...layOut(
    field('text', 'subject', '拜访主题', { required: true, widget: { placeholder: '如：秋季新品推介' } }),
    field('relation', 'customer', '客户', {
      required: true,
      associateConfig: TO_CUSTOMERS,
      widget: { showType: 'select' },
    }),
    field('otherTable', 'phone', '客户电话', {
      otherTable: { associateKey: 'customer', associateField: 'phone' },
    }),
    field('otherTable', 'trade', '客户行业', {
      otherTable: { associateKey: 'customer', associateField: 'trade' },
    }),
    field('date', 'visitedOn', '拜访日期', { required: true, widgetType: 'dateRange' }),
    field('time', 'arrivedAt', '到店时间', { widgetType: 'timeRange' }),
    field('check', 'way', '拜访方式', {
      options: options({ shop: '到店', phone: '电话', video: '视频' }),
      defaultValue: 'shop',
    }),
    group(
      '拜访情况',
      field('check', 'purposes', '拜访目的', {
        multiply: true,
        options: options({ launch: '新品推介', display: '陈列检查', debt: '催收货款', service: '售后回访' }),
      }),
      field('flowSelect', 'result', '拜访结果', {
        options: options({ won: '已下单', open: '待跟进', lost: '无意向' }),
      }),
      field('text', 'reason', '无意向原因', { hidden: true, widget: { text: 'multiline' } }),
      field('datetime', 'nextAt', '下次拜访', { widgetType: 'dateTimeRange' }),
      field('number', 'intent', '合作意向', { unit: '%', widget: { method: 'slider' } }),
      field('number', 'samples', '赠送样品', {
        unit: '件',
        restrains: { limit: true, min: 0, max: 20 },
        widget: { method: 'counter' },
      }),
      field('text', 'sampleCode', '样品箱码', { widget: { method: ['scan'] } }),
      field('relation', 'referrer', '介绍人', {
        associateConfig: TO_CUSTOMERS,
        // Unlike offers, this doesn't take a customer off the list: records.ts still lists the
        // record, with allowSelect false. A visit that already has such a referrer can keep it.
        accepts: ({ isActive }) => isActive === 'open',
        widget: {
          showType: 'selectJoint',
          selectJoint: {
            jointContent: [
              { type: 2, value: 'contact' },
              { type: 1, value: ' · ' },
              { type: 2, value: 'name' },
            ],
            defaultText: '还没有客户',
          },
        },
      }),
    ),
    group(
      '现场资料',
      field('image', 'photos', '现场照片'),
      field('text', 'notes', '拜访纪要', { widget: { text: 'multiline' } }),
      field('switch', 'isRead', '主管已阅', {
        options: YES_OR_NO,
        defaultValue: 'close',
        editable: false,
        isLocked: true,
      }),
    ),
  ),
  rules: [
    rule(RULE.show, ['reason'], IS_LOST),
    rule(RULE.hide, ['nextAt'], IS_LOST),
    errorRule(
      TOO_MANY_SAMPLES,
      { key: 'way', dataType: 2, filterType: 3, values: ['phone'] },
      { key: 'samples', dataType: 6, filterType: 13, value: 0 },
    ),
  ],
  // Says the same as the error rule above, but from the values themselves. A phone visit with 1
  // sample gives the message; with 0 or no samples the result is false, because undefined turns
  // into NaN and NaN > 0 is false.
  complaint: ({ way, samples }) => way === 'phone' && Number(samples) > 0 && TOO_MANY_SAMPLES,
  views: [
    {
      id: 1,
      viewName: '全部拜访',
      fieldsToShow: ['subject', 'customer', 'visitedOn', 'way', 'purposes', 'result'],
      fieldsToShift: ['customer', 'visitedOn', 'way', 'purposes', 'result'],
      imageKey: 'photos',
      summaryKey: 'notes',
    },
    {
      id: 2,
      viewName: '待跟进',
      fieldsToShow: ['subject', 'customer', 'phone', 'arrivedAt', 'nextAt', 'intent'],
      fieldsToShift: ['customer', 'arrivedAt', 'nextAt'],
      // The first view has no such test and therefore lists visits with any result. Entrance 1
      // offers this view alone, by its id 2, so changing the id means changing entrances too.
      lists: ({ result }) => result === 'open',
    },
  ],
  entrances: { 1: [2] },
  buttons: [
    {
      id: 21,
      name: '已阅',
      clickType: 1,
      buttonActions: [{}],
      // Compares with 'open' instead of 'close', so that a visit without any value here also
      // counts as unread.
      when: ({ isRead }) => isRead !== 'open',
      // Once this is set, the condition above fails and the button no longer applies to the visit.
      act: () => ({ isRead: 'open' }),
    },
    { id: 22, name: '跟进', ...fills({ result: true, nextAt: false, notes: true }), addresses: [1, 2] },
    {
      id: 23,
      name: '去报销',
      clickType: 4,
      addresses: [1, 2],
      redirect: {
        mobile: {
          redirectUrl: '/pages_third/form/layout',
          redirectParams: [
            { paramKey: 'formId', valueType: 2, value: EXPENSES },
            { paramKey: 'auto_key', valueType: 2, value: 'subject' },
            { paramKey: 'auto_val', valueType: 1, value: 'subject' },
          ],
        },
      },
    },
    { id: 24, name: '改联系人', ...fills({ contact: true, phone: true }, 'customer'), addresses: [1, 2] },
    { id: 25, name: '再次拜访', ...adds('visits', 'customer'), addresses: [2] },
    { id: 26, name: '新建客户', ...adds('customer'), addresses: [3], addressRelationFieldKey: 'customer' },
  ],
}
