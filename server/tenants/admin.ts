import { buildTenant } from './build'
import { home } from './catalogue'
import { adminCentre } from './centres/admin'
import { adminPages } from './pages/admin'

/** The working tool of a brand's own staff. */
export const admin = buildTenant({
  code: 'velmora-admin',
  first: 5000,
  brand: '远山办公',
  emblem: 'briefcase',
  purpose: 'admin',
  color: '3b4a6b',
  tabs: [
    ['page_501', '工作台', 'dashboard-line'],
    ['leida', '雷达', 'radar-line'],
    ['kefu', '客户', 'contacts-book-line'],
    ['message', '消息'],
    ['me', '我的'],
  ],
  pages: adminPages,
  catalogue: home,
  people: { 0: { identity: 'seller' } },
  mine: {
    login: { onlyPass: 1 },
    agent: { mutipleShop: 1 },
    message: { names: { 5: '客户服务' } },
    ...adminCentre,
  },
})
