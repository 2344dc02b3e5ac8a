/*
 * Keeps four lists of goods as short rows and expands them into categories, full goods and stock.
 * Categories and goods come from the same list and agree through the category's position; the
 * stock is made from finished goods and keyed by the ids of their specs. Nothing is random, so the
 * same rows and first id give the same data each time.
 */
import { square } from '../media'
import type { Goods } from '../model/goods'
import type { Category } from './tenant'

/** A goods in short: its name, its icon, the price in yuan of its first spec, and the names of its specs. */
type Row = [name: string, icon: string, price: number, specs: string[]]

/** Goods by category; a category is written as its name, a blank and its icon. */
export type Catalogue = Record<string, Row[]>

/**
 * Order matters in these lists, because ids come from positions: a row put in the middle moves the
 * ids of all goods after it, and a new category moves those of the categories after it too.
 */
export const food: Catalogue = {
  '新鲜水果 red-apple': [
    ['烟台红富士苹果 脆甜多汁 产地直发', 'red-apple', 39.9, ['5斤装', '10斤装']],
    ['海南贵妃芒果 树上自然熟', 'mango', 45.8, ['3斤装', '5斤装']],
    ['丹东99草莓 顺丰冷链', 'strawberry', 68, ['300g×2盒', '300g×4盒']],
    ['巨峰葡萄 现摘现发', 'grapes', 32.9, ['3斤装']],
    ['赣南脐橙 皮薄汁多', 'tangerine', 29.9, ['5斤装', '9斤装']],
  ],
  '粮油干货 rice-ball': [
    ['五常稻花香大米 当季新米 真空包装', 'cooked-rice', 89, ['5kg', '10kg']],
    ['古法压榨花生油', 'peanuts', 128, ['2.5L', '5L']],
    ['云南野生菌菇汤料包', 'brown-mushroom', 36.5, ['80g×3包', '80g×6包']],
    ['椴树蜜 东北黑蜂 农家自产', 'honey-pot', 58, ['500g', '500g×2瓶']],
  ],
  '茶饮咖啡 teapot': [
    ['安溪铁观音 清香型 小泡装', 'teapot', 158, ['250g', '500g礼盒']],
    ['云南小粒咖啡 中度烘焙', 'hot-beverage', 49.9, ['227g 咖啡豆', '227g 咖啡粉']],
    ['冷泡果茶 四种口味', 'bubble-tea', 39, ['12条装']],
  ],
  '休闲零食 cookie': [
    ['手工蔓越莓曲奇 无添加', 'cookie', 26.8, ['200g', '400g']],
    ['每日坚果 独立小包', 'chestnut', 99, ['25g×30包']],
    ['黑巧克力 72%可可', 'chocolate-bar', 35, ['100g', '100g×3盒']],
    ['苏式鲜肉月饼 现烤现发', 'moon-cake', 42, ['6枚装', '12枚装']],
  ],
}

/**
 * A row prices its first spec only: the three shades of the lipstick at 139 come out at 13900,
 * 25715 and 37530.
 */
export const care: Catalogue = {
  '面部护理 lotion-bottle': [
    ['氨基酸洁面乳 温和不紧绷', 'lotion-bottle', 79, ['120g', '120g×2支']],
    ['玻尿酸补水面膜', 'droplet', 129, ['10片装', '30片装']],
    ['玫瑰精油舒缓喷雾', 'rose', 98, ['150ml']],
  ],
  '彩妆 lipstick': [
    ['丝绒哑光口红', 'lipstick', 139, ['豆沙红', '正红', '枫叶棕']],
    ['持久指甲油套装', 'nail-polish', 45, ['6色装']],
  ],
  '家庭清洁 bubbles': [
    ['浓缩洗衣凝珠 8倍洁净', 'bubbles', 59.9, ['52颗', '104颗']],
    ['植物皂液 婴儿可用', 'soap', 36, ['1kg', '2kg×2瓶']],
    ['厨房油污清洁巾', 'sponge', 19.9, ['80片×3包']],
    ['四层加厚抽纸', 'roll-of-paper', 49.9, ['24包整箱', '48包整箱']],
  ],
  '口腔护理 toothbrush': [
    ['软毛护龈牙刷', 'toothbrush', 29.9, ['4支装', '8支装']],
    ['益生菌漱口水', 'test-tube', 39, ['500ml']],
  ],
}

/**
 * Category ids start again in each list, so 面包 is 100 here just as 新鲜水果 is in food. They are
 * unique only within one list.
 */
export const bakery: Catalogue = {
  '面包 bread': [
    ['北海道牛乳吐司 当日现烤', 'bread', 22, ['450g']],
    ['法式可颂', 'croissant', 12.8, ['单只', '4只装']],
    ['全麦贝果 无糖无油', 'bagel', 39, ['6只装', '12只装']],
  ],
  '蛋糕 birthday-cake': [
    ['鲜果生日蛋糕 可写祝福', 'birthday-cake', 198, ['6英寸', '8英寸', '10英寸']],
    ['草莓奶油小方', 'shortcake', 28, ['单块', '4块装']],
    ['杯子蛋糕', 'cupcake', 56, ['6只装']],
  ],
  '伴手礼 wrapped-gift': [
    ['铁盒黄油曲奇礼盒', 'cookie', 88, ['380g']],
    ['流心奶黄月饼礼盒', 'moon-cake', 168, ['8枚装']],
    ['手工水果糖罐', 'candy', 35, ['200g']],
  ],
}

export const home: Catalogue = {
  '办公用品 pencil': [
    ['按动中性笔 0.5mm', 'pen', 19.9, ['12支 黑色', '12支 蓝色']],
    ['硬面商务笔记本', 'notebook-with-decorative-cover', 32, ['A5', 'B5']],
    ['长尾夹 混装', 'paperclip', 9.9, ['60只']],
  ],
  '数码配件 laptop': [
    ['头戴式降噪耳机', 'headphone', 399, ['曜石黑', '云雾白']],
    ['无线静音鼠标', 'computer-mouse', 69, ['石墨灰', '樱花粉']],
    ['机械键盘 87键', 'keyboard', 289, ['青轴', '茶轴']],
  ],
  '家居好物 potted-plant': [
    ['桌面绿植 含陶瓷盆', 'potted-plant', 49, ['小号', '中号']],
    ['护眼台灯 三档调光', 'light-bulb', 159, ['标准款']],
    ['可折叠收纳篮', 'basket', 25, ['单只', '3只装']],
  ],
}

/**
 * Each title yields two entries, a top category and a child named 全部 with the same count and icon:
 * the second title gives 200 and 201.
 */
export function buildCategories(catalogue: Catalogue): Category[] {
  return Object.entries(catalogue).flatMap(([title, rows], index) => {
    // The title is cut at its blanks, so the name itself must hold none, or a part of it would be
    // taken for the icon.
    const [name = '', icon = ''] = title.split(' ')
    const top = (index + 1) * 100
    return [
      { cat_id: top, cat_name: name, parent_id: 0, num: rows.length, icon: square(icon) },
      { cat_id: top + 1, cat_name: '全部', parent_id: top, num: rows.length, icon: square(icon) },
    ]
  })
}

/** The goods of a shop, their ids counted from `first`. */
export function buildGoods(catalogue: Catalogue, shopId: number, first: number): Goods[] {
  // The category id must follow the same formula as `top` in buildCategories. Goods point to the
  // top category, not to its child.
  const rows = Object.values(catalogue).flatMap((list, index) =>
    list.map((row) => ({ row, categoryId: (index + 1) * 100 })),
  )
  return rows.map(({ row: [name, icon, yuan, specs], categoryId }, index) => {
    const id = first + index
    // The summary takes the name up to its first blank. Freight is 600 below 39 yuan and 0 from
    // exactly 39 on. The number sold is scattered by the id but steady, from 36 to 9035: id 3001
    // gives 4919 + 36 = 4955.
    return {
      id,
      shopId,
      categoryId,
      name,
      summary: `${name.split(' ')[0]}，品质保证，七天无理由退换。`,
      pictures: [0, 1, 2].map((view) => square(icon, view)),
      detailPictures: [3, 4].map((view) => square(icon, view)),
      freight: yuan < 39 ? 600 : 0,
      isOnSale: true,
      soldBefore: ((id * 7919) % 9000) + 36,
      specs: specs.map((spec, place) => {
        // In hundredths of a yuan. Each further spec adds 85% of the first price: 68 yuan gives
        // 6800, then 12580. Rounding removes the remains of floating-point sums.
        const price = Math.round(yuan * 100 * (1 + place * 0.85))
        // Goods 3001 has specs 30010, 30011 and so on, which leaves room for ten before they meet
        // those of goods 3002. The original price is a quarter more, rounded to whole yuan: 12580
        // gives 15725, then 15700.
        return {
          id: id * 10 + place,
          name: spec,
          price,
          originPrice: Math.round((price * 1.25) / 100) * 100,
          profit: Math.round(price * 0.08),
          picture: square(icon, place),
        }
      }),
    }
  })
}

/**
 * Between 20 and 399 for each spec, so none starts sold out: spec 30010 gets 20 + 70 = 90.
 */
export const buildStock = (goods: Goods[]): Record<number, number> =>
  Object.fromEntries(goods.flatMap(({ specs }) => specs.map(({ id }) => [id, 20 + ((id * 31) % 380)])))
