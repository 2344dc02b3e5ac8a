/*
 * Fills a newly opened world with after-sale requests in various states. For each story it plants
 * an order, files a request on it and takes the listed steps, each at its own time in the past.
 * Filing and steps run through the same operations as real requests, so a story whose steps don't
 * fit the rules is refused while the world opens.
 */
import { square } from '../../media'
import { ago, DAY, HOUR, MINUTE } from '../../model/clock'
import { findGoods } from '../../model/goods'
import type { Order } from '../../model/orders'
import { worldOpened } from '../../model/signal'
import { postStock } from '../../model/stock'
import type { Place } from '../../world'
import { plantOrder } from '../order/seeds'
import type { Seed } from '../order/seeds/seed'
import { fileAfterSale, worthOfClaims } from './filing'
import type { Application } from './requests'
import { type StepName, sendBack, takeStep } from './steps'

interface Story {
  type: Application['type']
  steps?: (StepName | 'sendBack')[]
  isByMerchant?: boolean
  order?: Partial<Seed>
}

/**
 * Leads a return or an exchange to the point where the buyer's parcel is on its way back.
 */
const SENT = ['approve', 'sendBack'] as const

/** The main user's. Each has an order of its own, whose number and id it shares. */
const STORIES: Record<number, Story> = {
  85: { type: 'refund' },
  86: { type: 'refund', steps: ['refuse'] },
  87: { type: 'refund', steps: ['approve'] },
  88: { type: 'refund', steps: ['approve', 'payBack'] },
  89: { type: 'refund', steps: ['cancel'] },
  90: { type: 'returned', isByMerchant: true, order: { notes: { handedOn: 'transfer' } } },
  91: { type: 'returned', steps: ['approve'] },
  92: { type: 'returned', steps: [...SENT] },
  93: { type: 'returned', steps: [...SENT, 'inspect'] },
  94: { type: 'returned', steps: [...SENT, 'reject'] },
  95: { type: 'returned', steps: [...SENT, 'accept', 'payBack'] },
  96: { type: 'exchange', steps: ['approve'] },
  97: { type: 'exchange', steps: [...SENT, 'accept'] },
  98: { type: 'exchange', steps: [...SENT, 'accept', 'confirm'] },
}

const COMPLAINTS = {
  refund: { reason: '少件/漏发/破损', describe: '外箱压坏了，里面有一件破损，麻烦处理一下。' },
  returned: { reason: '商品与描述不符合', describe: '实物和详情页的图片差别比较大。' },
  exchange: { reason: '商家发错货物', describe: '收到的规格不对，请帮忙换一下。' },
}

function file(place: Place, order: Order, { type, isByMerchant }: Story) {
  const isExchange = type === 'exchange'
  const claims = order.lines.slice(-1).map(({ id, goodsId, specId: bought, from }) => {
    // Takes the last spec of the goods as the one wanted in exchange, or the bought one if the
    // goods have none.
    const specId = findGoods(place, goodsId).specs.at(-1)?.id ?? bought
    // Puts the one piece into the seller's stock that sendExchange later takes out.
    if (isExchange) postStock(place, { to: from, specId, count: 1, reason: '采购入库' })
    return { lineId: id, count: 1, exchange: isExchange ? { specId, count: 1 } : undefined }
  })
  // An exchange without an address is refused by check, and it asks for no money.
  const { address } = order.delivery
  return fileAfterSale(place, order, {
    id: order.id,
    type,
    claims,
    isByMerchant,
    isReceived: true,
    ...COMPLAINTS[type],
    phone: address?.phone ?? '',
    pictures: [square('package'), square('receipt', 1)],
    ...(isExchange ? { address, amount: 0 } : { amount: worthOfClaims(order, claims) }),
  })
}

worldOpened.listen((place) => {
  for (const [key, story] of Object.entries(STORIES)) {
    const { steps = [] } = story
    // Story 92 has two steps: it is filed 18 hours and 7 minutes ago, approved 9 hours and 7
    // minutes ago and sent back 7 minutes ago. Story 87 is approved 2 minutes ago, within the 10
    // minutes that refunding lasts.
    const number = Number(key)
    // The last step was a few minutes ago, and each of the others some hours before the next.
    const ageAt = (step: number) => (steps.length - step) * 9 * HOUR + (number - 85) * MINUTE
    // Well before the oldest filing, which lies 36 hours and 10 minutes back.
    const order = ago(place, 14 * DAY, () =>
      plantOrder(place, { state: 'completed', ...story.order }, number),
    )
    const sale = ago(place, ageAt(0), () => file(place, order, story))
    for (const [at, step] of steps.entries())
      ago(place, ageAt(at + 1), () => {
        // Sending back needs a parcel, so it is no entry of STEPS and can't go through takeStep.
        if (step === 'sendBack') sendBack(place, sale, { carrier: '中通快递', no: `7310${sale.id * 7919}` })
        else takeStep(place, sale, step)
      })
  }
})
