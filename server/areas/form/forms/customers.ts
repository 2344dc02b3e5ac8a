/*
 * Declares the customer form as data: its fields and their layout, a locking rule, three views and
 * the buttons. The parts refer to fields by key, in views, rules, summaries and the maps of
 * scanned papers, so renaming a field means changing its key in all of them. Visits are not stored
 * here but found through the customer field of the visit form. The samples summary then adds up
 * over them: visits with 2 and 3 samples show 5, and a customer without visits shows nothing.
 */
import { TO_VISITS, TRADES } from './columns'
import {
  adds,
  BLANK,
  CUSTOMERS,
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
 * The letters are what records store, and the names are for display. The default level and the
 * second view depend on the letters, so changing one would cut off records already kept.
 */
const LEVELS = options({ a: '重点客户', b: '普通客户', c: '潜在客户' })

export const customers: Form = {
  formId: CUSTOMERS,
  name: '客户档案',
  titleKey: 'name',
  ...layOut(
    field('autoNumber', 'code', '客户编号', { prefix: 'KH' }),
    field('text', 'name', '客户名称', {
      required: true,
      restrains: { limit: true, min: 2, max: 30 },
      widget: { placeholder: '与营业执照一致', copy: true },
    }),
    field('select', 'level', '客户等级', { required: true, options: LEVELS, defaultValue: 'c' }),
    field('cascader', 'trade', '所属行业', {
      ...TRADES,
      layerRelationConfig: { allPath: true, anyLevel: true },
    }),
    field('switch', 'isActive', '合作中', { options: YES_OR_NO, defaultValue: 'open' }),
    field('number', 'credit', '授信额度', { ...YUAN, widget: { desc: '只有合作中的客户可以调整授信额度' } }),
    group(
      '联系方式',
      field('text', 'contact', '联系人', { required: true }),
      field('text', 'phone', '联系电话', {
        restrains: { pattern: '^1\\d{10}$', tip: '请输入11位手机号码' },
        widget: { copy: true },
      }),
      field('area', 'area', '所在地区'),
      field('text', 'address', '详细地址', { widget: { text: 'multiline' } }),
      field('image', 'photos', '门头照片', { restrains: { limit: true, min: 0, max: 3 } }),
    ),
    group(
      '证照信息',
      field('ocr', 'license', '营业执照', {
        widget: { subType: 'license', fieldMap: { name: 'name', regNum: 'creditCode', address: 'address' } },
      }),
      field('text', 'creditCode', '信用代码', {
        alias: '可扫码',
        widget: { method: ['input', 'scan'], copy: true },
      }),
      BLANK,
      group(
        '法人',
        field('ocr', 'idFace', '身份证人像面', {
          widget: { subType: 'idCardFace', fieldMap: { name: 'owner' } },
        }),
        field('ocr', 'idBack', '身份证国徽面', {
          widget: { subType: 'idCardBack', fieldMap: { endDate: 'idExpires' } },
        }),
        field('text', 'owner', '法人姓名'),
        field('date', 'idExpires', '证件有效期'),
      ),
    ),
    field('text', 'intro', '客户简介', { widget: { text: 'rich' } }),
    field('autoRelation', 'visits', '拜访记录', {
      multiply: true,
      backKey: 'customer',
      associateConfig: TO_VISITS,
      widget: { showType: 'table' },
    }),
    field('summary', 'samples', '累计样品', {
      summaryConfig: { fieldKey: 'visits', relationFieldKey: 'samples', summaryType: 1, unit: '件' },
    }),
  ),
  rules: [rule(RULE.lock, ['credit'], { key: 'isActive', dataType: 2, filterType: 3, values: ['close'] })],
  views: [
    {
      id: 1,
      viewName: '全部客户',
      fieldsToShow: ['name', 'level', 'trade', 'contact', 'area', 'credit'],
      fieldsToShift: ['contact', 'level', 'trade', 'area', 'credit'],
      imageKey: 'photos',
      summaryKey: 'address',
    },
    {
      id: 2,
      viewName: '重点客户',
      fieldsToShow: ['name', 'contact', 'phone', 'license', 'samples', 'intro'],
      fieldsToShift: ['contact', 'phone'],
      imageKey: 'photos',
      // Tests the stored letter, not the name shown.
      lists: ({ level }) => level === 'a',
    },
    {
      id: 3,
      viewName: '已停止合作',
      fieldsToShow: ['name', 'code', 'contact', 'phone'],
      // Anything but "open" counts, so a customer whose isActive was left empty is listed here
      // along with the closed ones.
      lists: ({ isActive }) => isActive !== 'open',
    },
  ],
  buttons: [
    { id: 11, name: '新增拜访', ...adds('visits'), addresses: [1, 2] },
    { id: 12, name: '调整等级', ...fills({ level: true, credit: false }), addresses: [1, 2] },
    {
      id: 13,
      name: '停止合作',
      clickType: 2,
      confirm: {
        confirmMsg: '停止合作后不能再作为介绍人，确定停止吗？',
        sureName: '停止',
        cancelName: '再想想',
      },
      buttonActions: [{ inputs: [] }],
      addresses: [2],
      // Having a condition, this button is offered on single records and not for the form as a
      // whole. It is tested again when triggered, so a second press on a customer already closed
      // is refused.
      when: ({ isActive }) => isActive === 'open',
      // Names just the field that changes, since the trigger lays this over the other values.
      // Afterwards the customer shows up in the third view.
      act: () => ({ isActive: 'close' }),
    },
  ],
}
