/*
 * Tells a page which extra form fields to show, depending on the page's name and the purpose of
 * the tenant's app. The fields are fixed in `FIELDS`, built with the small helpers above it, and
 * read through `extendFields`, which the endpoint shares with other server code.
 */
import type { ExtendField } from '@/common/api/common'
import type { CompanyType } from '@/common/api/home'
import { type Area, endpoint, text } from '../../endpoint'
import type { Place } from '../../world'

/**
 * A field is visible and not required unless `more` says otherwise; `more` is spread last so that
 * it wins.
 */
const field = (
  fieldName: string,
  frontFieldName: string,
  frontType: string,
  more?: Partial<ExtendField>,
) => ({
  fieldName,
  frontFieldName,
  frontType,
  visible: true,
  required: 0 as const,
  ...more,
})
const options = (...names: string[]) => ({ ranges: names.map((name) => ({ name })) })

/**
 * Copies the fields, so the originals stay without a category.
 */
const inGroup = (category: string, ...fields: ExtendField[]) => fields.map((one) => ({ ...one, category }))

const NEW_CUSTOMER = [
  ...inGroup(
    '基本信息',
    field('nickname', '姓名', 'string', { required: 1 }),
    field('phone', '手机号', 'phone', { required: 1 }),
    field('gender', '性别', 'option', options('男', '女', '保密')),
    field('birthday', '生日', 'date'),
  ),
  ...inGroup(
    '其它信息',
    field('province', '省', 'region'),
    field('city', '市', 'region'),
    field('county', '区', 'region'),
    field('email', '邮箱', 'email'),
    field('job', '职业', 'string'),
  ),
]

/** The fields that companies have added, by page. */
const FIELDS: Record<string, Partial<Record<CompanyType, ExtendField[]>>> = {
  create_customer: { admin: NEW_CUSTOMER, agent: NEW_CUSTOMER },
  transfer_order: {
    dealer: [
      field('dock', '卸货地点', 'string'),
      field('wantedOn', '期望送达', 'date'),
      field('costCentre', '成本中心', 'string', { visible: false }),
    ],
  },
  order_info: {
    agent: [field('greeting', '随单贺卡', 'option', options('生日快乐', '节日快乐', '感谢有你'))],
    admin: [
      field('use', '采购用途', 'option', { required: 1, ...options('自用', '员工福利', '客户礼赠') }),
      field('wantedOn', '期望送达', 'date'),
      field('callAt', '回访时间', 'date_time'),
      field('project', '项目编号', 'string'),
      field('costCentre', '成本中心', 'string', { visible: false }),
    ],
  },
}

/**
 * An unlisted page or purpose gives an empty list: `transfer_order` has three fields for 'dealer'
 * and none for 'agent'. Callers get the shared array itself, so they must not change it.
 */
export const extendFields = ({ tenant }: Place, pageName: string): ExtendField[] =>
  FIELDS[pageName]?.[tenant.config.app?.purpose ?? 'social_mall'] ?? []

export const endpoints: Area = {
  'GET /api/page/extends/fields': endpoint({
    params: { pageName: text() },
    answer: (call) => extendFields(call, call.params.pageName),
  }),
}
