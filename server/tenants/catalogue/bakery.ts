/*
 * Stock of a bakery as plain data, which `buildCatalogue` turns into categories, goods, specs and
 * stock. The order carries meaning: shelves become categories 100, 200 and 300, and rows without a
 * sample name are numbered in turn, so a row put between them shifts the ids of the plain ones
 * after it. A sample name gives a row a fixed id instead, so it may stand only once here.
 */
import type { Catalogue } from './build'

/**
 * `fresh` must repeat the shelf names up to the blank. The chiffon cake has 3 tastes by 3 sizes,
 * sizes changing fastest, so its three prices begin anew with each taste: spec 4 is 抹茶;8英寸 at 188
 * yuan, the one that gets no stock. The `gift` and `gift2` rows feed the gifts of `present` and
 * the offers of `swap`.
 */
export const bakery: Catalogue = {
  fresh: ['面包', '蛋糕'],
  shelves: {
    '面包 bread': [
      ['北海道牛乳吐司 当日现烤', 'bread', 22, ['450g']],
      ['法式可颂', 'croissant', [12.8, 48], ['单只', '4只装']],
      ['草莓奶酪贝果 现抹现卖', '3*bagel', [39, 75], ['6只装', '12只装']],
      ['法式长棍 石炉烘烤', 'baguette-bread', [18, 49], ['单根', '3根装'], 'seckill'],
      ['碱水结 德式风味', '2*pretzel', 15, ['2只装'], 'newUser'],
      ['火腿芝士三明治', 'sandwich', 19, ['单份'], 'soldOut'],
      ['比利时华夫饼', '3*waffle', [32, 59], ['4片装', '8片装'], 'rebate'],
      ['玫瑰奶酪贝果 秋季限定', '3*bagel', [42, 79], ['6只装', '12只装'], 'arrival'],
      ['舒芙蕾松饼', 'pancakes', 36, ['双层'], 'rebate2'],
      ['鲜牛乳 每日配送', 'carton.white.glass-of-milk', 9, ['全脂', '低脂'], 'units'],
    ],
    '蛋糕 birthday-cake': [
      ['鲜果生日蛋糕 可写祝福', 'birthday-cake', [198, 298, 398], ['6英寸', '8英寸', '10英寸']],
      ['草莓奶油小方', 'shortcake', [28, 108], ['单块', '4块装']],
      ['杯子蛋糕', '4*cupcake', 56, ['6只装']],
      [
        '云朵戚风蛋糕 动物奶油',
        'birthday-cake.cream',
        [138, 188, 258],
        { 口味: ['原味', '抹茶', '巧克力'], 尺寸: ['6英寸', '8英寸', '10英寸'] },
        'properties',
      ],
      ['焦糖布丁 六杯分享装', '2*custard', 48, ['6杯装'], 'group'],
      ['苹果肉桂派', 'pie', [58, 88], ['6英寸', '8英寸'], 'period'],
      ['巴斯克芝士蛋糕 每日限量', 'box.gold.cheese-wedge', 88, ['6英寸'], 'limited'],
      ['缤纷甜甜圈', '4*doughnut', 66, ['6只装'], 'swap'],
    ],
    '伴手礼 wrapped-gift': [
      ['铁盒黄油曲奇礼盒', 'tub.blue.cookie', 88, ['380g']],
      ['流心奶黄月饼礼盒', 'box.red.moon-cake', 168, ['8枚装']],
      ['手工水果糖罐', 'jar.pink.candy', 35, ['200g']],
      ['生巧克力礼盒', 'box.brown.chocolate-bar', [108, 199], ['16粒', '32粒'], 'present'],
      ['新年团圆糕点礼盒', 'box.red.red-envelope', 228, ['12枚装'], 'preSale'],
      ['蝴蝶酥铁盒 老上海风味', 'tub.red.pretzel', 68, ['360g'], 'arrival2'],
      ['下午茶双人次卡', 'card.brown.teacup-without-handle', 299, ['季卡'], 'card'],
      ['电子蛋糕券', 'card.pink.shortcake', 100, ['标准券'], 'virtual'],
      ['品牌保温袋', 'tote.cream.croissant', 19, ['米白', '焦糖'], 'gift'],
      ['生日蜡烛套装', '3*candle', 9, ['金色'], 'gift2'],
    ],
  },
}
