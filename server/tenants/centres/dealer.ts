/*
 * Lays out the personal centre of the dealer tenant: a head with the wallet card, then blocks for
 * pending reviews, orders, stock, scanning, money, team and policies. The helpers from parts turn
 * short entries into positioned elements, and centre() joins head and blocks into the settings
 * that the tenant spreads into its own. Everything is computed while the module loads, so an icon
 * name that glyph() doesn't know stops the import with an error. The numbers shown aren't held
 * here: elements and menu entries name an address or a profile path to read them from.
 */
import type { PeltoLayout } from '@/common/api/layout'
import { glyph } from './glyph'
import {
  amount,
  area,
  card,
  centre,
  ink,
  lengthOf,
  menu,
  orderLists,
  orders,
  ownShop,
  person,
  pill,
  row,
  service,
} from './parts'

const blue = '#2f6fed'
const pool = '/api/policy/bank/allaccount'
/**
 * The wallet's page. It isn't the '/pages/me/account' that the head opens.
 */
const account = '/pages_sub/account/index'
/**
 * The wallet card, its third figure and the entry 政策账户 share this address, so they lead to the
 * same page.
 */
const pools = `${account}?name=policy`
const active = '/pages_third/active'

/**
 * The blue card spans 296 to 616, within the height of 636. The tap area follows the amount so
 * that it lies over it; it ends at x 494, short of the button at 546, and at y 460, above the row
 * at 496, so the card, the button and the figures keep separate links. In the row, value is spread
 * last, which is why the size 26 of the pool's name replaces the row's 32.
 */
const head: PeltoLayout = {
  height: 636,
  bgc: 'linear-gradient(180deg, #cfe0ff 0%, #e6effe 45%, #f5f5fa 100%)',
  color: ink,
  url: '/pages/me/account',
  position: [
    ...person(blue),
    card(296, 320, { bgc: 'linear-gradient(120deg, #2f6fed, #5b93ff)' }),
    ...amount('可用货款(元)', 328, '#d7e4ff', { api: pool, pn: 'amtAvailable' }),
    area(24, 296, 470, 164, pools),
    pill('去充值', 362, blue, '/pages_sub/account/recharge?name=policy&type=10'),
    ...row({
      top: 496,
      size: 32,
      color: '#ffffff',
      nameColor: '#d7e4ff',
      figures: [
        {
          name: '账户余额(元)',
          url: account,
          value: { parent: 'userInfo', pn: 'account.amt_balance', isMoney: 1 },
        },
        {
          name: '其中可提现(元)',
          url: '/pages_sub/account/record',
          value: { parent: 'userInfo', pn: 'account.amt_available', isMoney: 1 },
        },
        {
          name: '当前货款池',
          url: pools,
          value: { parent: 'policy', pn: 'policyName', maxlength: 7, size: 26 },
        },
      ],
    }),
  ],
}

/**
 * menu() passes its list on untouched, so its icons must already be characters from glyph();
 * service() calls glyph() itself and must get names, as a character would make it throw. An icon
 * may appear once among the blocks, or centres.test.ts fails. The height of a service card follows
 * from its entries: 13 in four columns make 4 rows, 84 + 4 × 148 + 12 = 688. The level 2 of 省代权益
 * is the number that the tenant's agent records pair with 省级代理.
 */
export const dealerCentre = centre(head, [
  menu(
    '待我处理',
    [
      {
        name: '成员审核',
        icon: glyph('user-check'),
        url: '/pages_sub/agent/audit_list',
        ...lengthOf('/api/agent/audit_list?state=to_handle'),
      },
      {
        name: '提现审核',
        icon: glyph('bank-card'),
        url: '/pages_sub/account/record?type=1',
        ...lengthOf('/api/bank/cash_out/list?type=1&state=0'),
      },
      {
        name: '财务审核',
        icon: glyph('coins'),
        url: '/pages_third/account/apply_list?whose=next',
        ...lengthOf('/api/apply/audit/reviewer/list?type=0&state=0'),
      },
      {
        name: '成员订单',
        icon: glyph('files'),
        url: '/pages/me/order_list?w=next&t=to_confirm',
        ...lengthOf('/api/policy/order/reserve/list?orderType=to_confirm'),
      },
    ],
    { isV: 0, col: 4 },
  ),
  orders('提货订单'),
  service(
    '云仓与进货',
    [
      { name: '我要进货', icon: 'cart', url: '/pages/goods/index' },
      { name: '我的云仓', icon: 'cloud', url: '/pages/warehouse/index' },
      { name: '移仓', icon: 'exchange', url: '/pages_sub/warehouse/choose_sub' },
      { name: '盘点', icon: 'task', url: '/pages_sub/goods/inventory_record' },
      { name: '扫码发货', icon: 'scan', url: '/pages_four/pda/index' },
    ],
    { color: blue },
  ),
  service('扫码与防伪', [
    { name: '出货扫码', icon: 'barcode', url: '/pages_sub/fake/selfWilledScan' },
    { name: '分销扫码', icon: 'share', url: '/pages_sub/fake/scanSearch' },
    { name: '退货扫码', icon: 'reply', url: '/pages_sub/fake/selfWilledScan?apply=1' },
    { name: '防伪查询', icon: 'shield', url: 'scan://' },
  ]),
  service('资金与帐号', [
    { name: '我的钱包', icon: 'wallet', url: account },
    { name: '政策账户', icon: 'bank', url: pools },
    { name: '流水明细', icon: 'receipt', url: '/pages_sub/account/flow_detail' },
    { name: '电子签约', icon: 'write', url: '/pages_sub/account/employed_certification' },
    { name: '财务申请', icon: 'upload', url: '/pages_third/account/apply_list' },
    { name: '子帐号', icon: 'id-card', url: '/pages_sub/account/sub_account' },
  ]),
  ownShop(...orderLists('seller&tc=0'), {
    name: '仓库管理',
    icon: 'warehouse',
    url: '/pages_third/warehouse/manage',
  }),
  service('团队与服务', [
    { name: '我的团队', icon: 'users', url: '/pages/warehouse/team' },
    { name: '邀请代理', icon: 'user-add', url: '/pages_sub/agent/invite' },
    { name: '提现申请', icon: 'hand-coin', url: '/pages_sub/account/record' },
    { name: '授权证书', icon: 'medal', url: '/pages_sub/agent/book' },
    { name: '证书查询', icon: 'search', url: '/pages_sub/agent/book?type=1' },
    { name: '开通代理', icon: 'briefcase', url: '/pages_sub/agent/agent_new' },
    { name: '申请升级', icon: 'crown', url: '/pages_sub/agent/upgrade_apply' },
    { name: '邀请消费者', icon: 'gift', url: '/pages_sub/agent/invite_consumer' },
    { name: '开通会员', icon: 'real-name', url: '/pages_sub/agent/open_consumer' },
    { name: '店铺排行', icon: 'rank', url: '/pages_sub/agent/sales_ranking' },
    { name: '价格表', icon: 'tag', url: '/pages_sub/goods/price' },
    { name: '收货地址', icon: 'location', url: '/pages/me/address_list' },
    { name: '联系客服', icon: 'headset', url: '/pages_plugins/kefu/qiyu' },
  ]),
  service('政策活动', [
    { name: '回款政策', icon: 'target', url: `${active}/index?id=601` },
    { name: '年终卡位', icon: 'trophy', url: `${active}/index?id=602` },
    { name: '活动列表', icon: 'megaphone', url: `${active}/list` },
  ]),
  service(
    '省代权益',
    [
      { name: '开店名额', icon: 'building', url: `${active}/open?id=6011&aid=601` },
      { name: '会议报销', icon: 'calendar', url: `${active}/bao_choose?id=601` },
      { name: '制作喜报', icon: 'image', url: `${active}/post?id=602&make=1` },
      { name: '卡位喜报', icon: 'star', url: `${active}/post?id=602` },
      { name: '回款喜报', icon: 'fire', url: `${active}/postShow?kcid=601` },
    ],
    { audience: { level: [2] } },
  ),
  service('更多订单', orderLists('transfer', 'other')),
])
