/*
 * Lists the form pages of the admin company: records, layouts, details and the cascader.
 */
import type { Addresses } from '.'

/**
 * A record's id is the form's id followed by 01, so form 1001 opens record 100101. The cascader
 * takes its settings as encoded JSON, and the last one, a lone brace, cannot be parsed.
 */
const pages = [
  ...['id=1001', 'id=1001&vid=2', 'id=1002&eid=1', 'id=1003&vid=9', 'id=%E4'].map((query) => `list?${query}`),
  ...[1001, 1002, 1003].flatMap((formId) => [
    `layout?formId=${formId}`,
    `detail?formId=${formId}&recordId=${formId}01`,
  ]),
  'layout?formId=1003&recordId=100301',
  'detail?formId=1001',
  ...['{"formId":1001,"field":"trade"}', '{"where":"SYSTEM","layerRelationId":"trades"}', '{'].map(
    (query) => `cascader?obj=${encodeURIComponent(query)}`,
  ),
  'relation',
  'attach',
]

export const addresses: Addresses = pages.map((page) => ({
  address: `/pages_third/form/${page}`,
  company: 'admin',
}))
