/*
 * Stock of a shop for office and household goods, as data for `buildCatalogue`. None of its
 * samples has an activity or a promotion, so both lists of its schedule stay empty.
 */
import type { Catalogue } from './build'

/**
 * The chair's nine specs run through the 配置 options within each colour, which is why three prices
 * suffice: spec 4 is 灰色;带头枕 at 799 yuan, and it is out of stock.
 */
export const home: Catalogue = {
  shelves: {
    '办公用品 pencil': [
      ['按动中性笔 0.5mm', 'pen', 19.9, ['12支 黑色', '12支 蓝色']],
      ['硬面商务笔记本', 'notebook', [32, 39], ['A5', 'B5']],
      ['长尾夹 混装', 'box.blue.linked-paperclips', 9.9, ['60只']],
      ['A4复印纸 70克', 'box.white.page-facing-up', 24, ['500张'], 'units'],
      ['不锈钢剪刀', 'scissors', 15, ['中号'], 'soldOut'],
    ],
    '数码配件 laptop': [
      ['头戴式降噪耳机', 'headphone', 399, ['曜石黑', '云雾白']],
      ['无线静音鼠标', 'computer-mouse', 69, ['石墨灰', '樱花粉']],
      ['机械键盘 87键', 'keyboard', 289, ['青轴', '茶轴']],
    ],
    '家居好物 potted-plant': [
      ['桌面绿植 含陶瓷盆', 'potted-plant', [49, 79], ['小号', '中号']],
      ['护眼台灯 三档调光', 'box.white.light-bulb', 159, ['标准款']],
      ['可折叠收纳篮', 'basket', [25, 69], ['单只', '3只装']],
      [
        '人体工学椅',
        'seat',
        [699, 799, 869],
        { 颜色: ['黑色', '灰色', '蓝色'], 配置: ['标准', '带头枕', '带脚托'] },
        'properties',
      ],
    ],
    '到店服务 ticket': [
      ['电子礼品卡 门店通用', 'card.red.wrapped-gift', [100, 200], ['标准卡', '加值卡'], 'virtual'],
      ['手作体验次卡', 'card.violet.artist-palette', 398, ['季卡'], 'card'],
    ],
  },
}
