/*
 * Fills a newly opened place that has forms with sample customers, visits and expenses. The order
 * of the lists matters: an entry's position gives its record id, its age and the cyclic choice of
 * many of its values. Because ids follow from positions, visits and expenses point to other
 * records by arithmetic, without a lookup. The listener at the end sends the lists through
 * addRecord and then writes in the values kept in LATER.
 */
import type { AttachmentItem, FieldData } from '@/common/api/form'
import { CLIP, paper, sheet, square } from '../../media'
import { ago, DAY, dayText, now } from '../../model/clock'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { CUSTOMERS, EXPENSES, VISITS } from './forms/parts'
import { layerPath } from './layers'
import { addRecord } from './records'
import { findForm, hasForms } from './store'

/** A seed's id is its form's, times 100, plus its place in the list, from 1. */
const seedId = (formId: number, at: number) => formId * 100 + at + 1
/**
 * Places count from 0, so link(formId, 0, 5) names the records formId * 100 + 1 and formId * 100 +
 * 6. A list must stay within 100 entries, or its ids run into those of the form numbered next.
 */
const link = (formId: number, ...places: number[]) => places.map((at) => ({ recordId: seedId(formId, at) }))
const inTurn = <T>(list: T[], at: number) => list[at % list.length]

const AREAS = [
  ['浙江省', '杭州市', '西湖区'],
  ['浙江省', '绍兴市', '越城区'],
  ['江苏省', '苏州市', '姑苏区'],
]

/**
 * Other seeds refer to shops by position: visits go to the first five, and the first expense to
 * the first one. A shop inserted above them would shift those links, so new ones belong at the
 * end.
 */
const SHOPS: [name: string, contact: string, trade: number][] = [
  ['杭州拾光家居生活馆', '沈丽华', 11],
  ['绍兴水乡人家民宿', '鲁建平', 22],
  ['苏州万家福连锁超市有限公司观前街旗舰店', '顾晓峰', 121],
  ['西溪云栖酒店', '方敏', 21],
  ['越城好邻居便利店', '王秀英', 122],
  ['苏州启明科技工会', '陆远', 3],
  ['木言家居', '何静', 11],
  ['兰亭小筑', '谢安然', 22],
  ['平江路杂货铺', '唐小满', 11],
  ['文三路惠民超市', '马国强', 121],
  ['鉴湖大酒店', '孔亮', 21],
  ['山塘街便利店', '周婷', 122],
  ['龙井山舍', '叶青', 22],
  ['咸亨商贸', '朱伟', 3],
  ['拙园生活', '文清', 11],
  ['古荡生鲜超市', '高翔', 121],
  ['东湖客栈', '陶然', 22],
]

/**
 * Built once, since nothing here depends on a place's clock. Spreading at < 3 adds nothing when it
 * is false, so the longer details go to the first three customers.
 */
const customers = SHOPS.map(([name, contact, trade], at) => ({
  name,
  contact,
  level: inTurn(['a', 'b', 'a', 'c', 'b'], at),
  trade: layerPath('trades', trade),
  isActive: at % 6 === 4 ? 'close' : 'open',
  credit: inTurn([50_000, 8000, 268_000.5, 0, ''], at),
  phone: `139057100${10 + at}`,
  area: inTurn(AREAS, at),
  address: `${inTurn(['文三路', '鲁迅中路', '观前街'], at)}${18 + at * 23}号`,
  photos:
    at % 4 === 3
      ? []
      : [square(inTurn(['department-store', 'house-with-garden', 'convenience-store'], at) ?? '', at)],
  ...(at < 3 && {
    license: [square('scroll', at)],
    creditCode: `91330106MA2H${at}K7X3Q`,
    owner: contact,
    idExpires: '2036-08-15',
    intro: '<p>合作<b>三年</b>，回款及时。</p><p>主销床品和香薰，旺季在十月。</p>',
  }),
}))

const SUBJECTS = [
  '秋季新品推介',
  '客房布草补货',
  '端架陈列检查',
  '年度合同续签',
  '上季货款对账',
  '节日团购洽谈',
]
const NOTES = ['店长对香薰系列很感兴趣，希望先铺两个单品试销。', '库存偏低，已当场补单。', '']

const visits = (place: Place) =>
  Array.from({ length: 11 }, (_, at) => {
    // Chosen first because reason and nextAt depend on it. The four intents cycle in step with the
    // four results, so won goes with 100 and lost with 0.
    const result = inTurn(['open', 'won', 'open', 'lost'], at)
    // visitedOn steps back two days per position, as the listener does for the record's age, so
    // the two must change together. nextAt counts from now instead: the visit at position 2 was 4
    // days ago and its next one is in 5 days.
    return {
      subject: inTurn(SUBJECTS, at),
      customer: link(CUSTOMERS, at % 5),
      visitedOn: dayText(now(place) - at * 2 * DAY),
      arrivedAt: `${10 + (at % 7)}:30:00`,
      way: at % 3 === 2 ? 'phone' : 'shop',
      purposes: inTurn([['launch', 'display'], ['service'], ['debt']], at),
      result,
      reason: result === 'lost' ? '已与其他品牌签了独家' : '',
      nextAt: result === 'open' ? `${dayText(now(place) + (at + 3) * DAY)} 14:00:00` : '',
      intent: inTurn([70, 100, 45, 0], at),
      samples: inTurn([3, 1, 0], at),
      referrer: at ? [] : link(CUSTOMERS, 1),
      photos: at % 3 ? [] : [square('candle', at), square('couch-and-lamp', at + 1)],
      notes: inTurn(NOTES, at),
    }
  })

function file(fileName: string, ext: string, url: string, thumbnail = ''): AttachmentItem {
  return {
    fileName,
    ext,
    url,
    thumbnail,
    sourceName: fileName + ext,
    size: 286_000,
    metaSign: `seed-${fileName}`,
  }
}

function expenses(place: Place): FieldData[] {
  const line = (kind: string, amount: number, more = {}) => ({
    kind,
    amount,
    spentOn: dayText(now(place) - 5 * DAY),
    ...more,
  })
  const department = layerPath('departments', 111)
  // Visits 0 and 5 both belong to customer 0, since visits take their customer by position % 5.
  // That agrees with the customer the first expense names.
  return [
    {
      subject: '杭州重点客户秋季走访',
      department,
      tags: ['trip', 'host'],
      customer: link(CUSTOMERS, 0),
      visits: link(VISITS, 0, 5),
      lines: [
        line('fare', 146.5, { place: AREAS[0], receipt: [square('receipt')], voucher: 'PZ-0031' }),
        line('hotel', 1280, { payer: layerPath('departments', 22).slice(-1) }),
        line('meal', 368, { guest: link(CUSTOMERS, 0) }),
      ],
      days: 3,
      hasLoan: 'open',
      loan: 200.5,
      invoices: [file('住宿发票', '.pdf', paper('住宿发票')), file('车票', '.JPG', square('ticket'))],
      papers: [
        file('门店陈列', '.mp4', CLIP, square('couch-and-lamp')),
        file('行程单', '.xls', sheet('行程单')),
        file('素材', '.bmp', square('candle')),
      ],
    },
    {
      subject: '办公用品采购',
      department: layerPath('departments', 3),
      tags: ['office'],
      lines: [line('gift', 89.9)],
      hasLoan: 'close',
    },
    {
      subject: '上海家居展布展',
      department: layerPath('departments', 22),
      tags: ['trip', 'fair'],
      lines: [line('hotel', 4860), line('fare', 292)],
      days: 9,
      grounds: '展位附近酒店均价较高',
      excuse: '含布展和撤展各两天',
      hasLoan: 'close',
      invoices: [file('展位发票', '.pdf', paper('展位发票'))],
      verdict: 'passed',
      opinion: '同意',
    },
  ]
}

/** What users can't choose: a state, and options that have been retired since. */
const LATER: Record<number, FieldData> = {
  [seedId(EXPENSES, 0)]: { state: 'waiting' },
  [seedId(EXPENSES, 1)]: { tags: ['office', '印刷'] },
  [seedId(EXPENSES, 2)]: { state: 'passed' },
}

worldOpened.listen((place) => {
  if (!hasForms(place)) return
  const seeds: [number, FieldData[]][] = [
    [CUSTOMERS, customers],
    [VISITS, visits(place)],
    [EXPENSES, expenses(place)],
  ]
  // Customers go in before the visits and expenses that link to them. Reversing each list adds its
  // oldest entry first, which suits a store kept newest first.
  for (const [formId, list] of seeds)
    for (const [at, sent] of [...list.entries()].reverse()) {
      const id = seedId(formId, at)
      const { values } = ago(place, at * 2 * DAY, () => addRecord(place, findForm(place, formId), sent, id))
      // Runs after addRecord, on the values it returned. A listed key replaces the whole value, so
      // expense 1 gets both tags from LATER; for an id not listed there, Object.assign ignores the
      // undefined.
      Object.assign(values, LATER[id])
    }
})
