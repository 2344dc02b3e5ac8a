import { type Area, endpoint, number, optional } from '../endpoint'

export const home: Area = {
  'GET /api/app/config/template': endpoint({
    login: 'optional',
    params: { templateId: optional(number()) },
    answer: ({ tenant }) => tenant.config,
  }),
  'GET /api/home/conf': endpoint({
    login: 'optional',
    params: { shop_id: optional(number()), onlyshop: optional(number()) },
    answer: ({ tenant }) => ({ shop: tenant.shop }),
  }),
}
