/*
 * Builds the staff workbench as page 501 of a company's decorated pages. The page function runs
 * with the setting of the moment and returns a list of blocks: a search bar, a card with two task
 * counts, titled grids of entries and a goods list. The blocks come from the shared helpers; only
 * the goods list reads the tenant.
 */
import { STAFF } from '../centres/admin'
import { card, row } from '../centres/parts'
import { chosen, entries, head, messages, type Pages, search } from './parts'

const TASKS = '/pages_third/task/index'
/**
 * Both counts come from one endpoint and open the same page; pn tells which number of the answer
 * is meant.
 */
const tasks = (name: string, pn: string) => ({
  name,
  url: TASKS,
  value: { api: '/api/mot/task/statistics', pn },
})

export const adminPages: Pages = {
  // A grid gets its title by spreading head over the block from entries; the two share no keys.
  // STAFF is spread last, so its keys win over both. The 152 stands in the block's height and in
  // its card, so change them together. With a companyId of 500, chosen would ask for goods 5003,
  // 5005, 5006 and 5007.
  501: ({ tenant }) => ({
    name: '工作台',
    configContent: {
      flow: [
        search([{ type: 'addr' }, { type: 'search' }, messages]),
        {
          type: 'pelto',
          content: {
            height: 152,
            mt: 16,
            position: [
              card(0, 152, { radius: 16 }),
              ...row({
                top: 24,
                size: 44,
                color: '#3b4a6b',
                figures: [tasks('我的任务', 'total'), tasks('已完成', 'completed')],
              }),
            ],
          },
        },
        {
          ...entries(
            4,
            ['客户', 'contacts-book-2-fill', 'blue', '/pages/me/relation/index'],
            ['新增客户', 'user-add-fill', 'green', '/pages_four/custom/add'],
            ['群管理', 'chat-smile-2-fill', 'teal', '/pages_third/groupManagement/index'],
            ['日程', 'calendar-check-fill', 'amber', '/pages_third/task/calendar'],
          ),
          ...head('客户经营'),
        },
        {
          ...entries(
            4,
            ['客户档案', 'folder-user-fill', 'navy', '/pages_third/form/list?id=1001'],
            ['拜访记录', 'map-pin-user-fill', 'blue', '/pages_third/form/list?id=1002'],
            ['待跟进', 'time-fill', 'amber', '/pages_third/form/list?id=1002&eid=1'],
            ['费用报销', 'money-cny-box-fill', 'green', '/pages_third/form/list?id=1003'],
          ),
          ...head('办公表单'),
        },
        {
          ...entries(
            4,
            ['开单收款', 'bill-fill', 'red', '/pages_third/pos/index'],
            ['扫码核销', 'qr-scan-2-line', 'blue', 'scan://'],
            ['门店数据', 'bar-chart-box-fill', 'teal', '/pages_third/shop/overview'],
            ['导购管理', 'team-fill', 'pink', '/pages_third/shop/shoppers_list'],
          ),
          ...head('门店管理'),
          ...STAFF,
        },
        {
          ...entries(
            4,
            ['商品管理', 'store-2-fill', 'amber', '/pages_sub/goods/manage_list?t=all'],
            ['盘点', 'task-fill', 'violet', '/pages_sub/goods/inventory_record'],
            ['资金管理', 'wallet-3-fill', 'green', '/pages_third/funds/index'],
            ['仓库管理', 'archive-2-fill', 'navy', '/pages_third/warehouse/manage'],
          ),
          ...head('我的店铺'),
          identity: ['seller'],
        },
        { type: 'goods', ...head('员工内购'), col: 2, query: chosen(tenant, 3, 5, 6, 7) },
      ],
    },
  }),
}
