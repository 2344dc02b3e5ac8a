/*
 * Drives the shipping page through scanning, sending the waybill and binding the codes, with the
 * stress on what happens when an answer is late or lost. Simple cases use canned answers. The
 * binding cases use openShop, which puts a development server behind a network that can be cut at
 * a chosen request, and then ask that server which codes it holds. Waybill and binding are
 * separate requests, so an order can be shipped while its codes are still unbound. Fake timers
 * make the waits immediate.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { settleHeldCodes } from '@/areas/code/heldCodes'
import { POST, POST_JSON } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import { platform } from '@/platform'
import { type Http, HttpFailure } from '@/platform/http'
import { createDevServer } from '../../../tests/support/devServer'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Scan from './scan.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const TO_SHIP = 2
const SHIPPED = 3

test('a waybill number that was typed is still there when the phone has dropped the page', async () => {
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/order/detail': { data: { order_id: 7, order_state: TO_SHIP, items: [] } },
      '/api/logistics/company/list': { data: [] },
    },
  })
  // Mounts a new page on the same services each time, so whatever the second one shows can't come
  // from the first component's own state.
  async function openField() {
    const { element } = mountComponent(Scan, services, { url: '/pages_sub/fake/scan?id=7' })
    await pass(100)
    // expect.unreachable throws, so the caller gets a real field or the test fails.
    return element.querySelector<HTMLInputElement>('[placeholder=请输入物流单号]') ?? expect.unreachable()
  }
  const field = await openField()
  field.value = 'SF1234567'
  field.dispatchEvent(new Event('input'))
  await pass()
  expect((await openField()).value).toBe('SF1234567')
})

test('each piece that is scanned in a row counts, also before the order has come, and no waybill is one', async () => {
  const items = [{ id: 1, spec_id: 5, num: 3, delivery_need_scan: 1 as const }]
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/order/detail': () =>
        new Promise((resolve) =>
          setTimeout(resolve, 300, { data: { order_id: 7, order_state: TO_SHIP, items } }),
        ),
      '/api/logistics/company/list': { data: [] },
      '/api/securityCode/scan': ({ params }) => ({
        data: { sn: String(params.codeValue), codeId: 4, specId: 5, scanCount: 1 },
      }),
      '/api/securityCode/subSn/get': { data: { snList: [] } },
    },
  })
  // Delivers a scan as an app event, without a tap on the page's own button.
  const shoot = (text: string) => platform.events.emit('getScanUrl', text)
  mountComponent(Scan, services, { url: '/pages_sub/fake/scan?id=7' })
  await pass(100)
  // Has to be held until the order is there: the expected check below already carries the spec
  // from its items.
  shoot('P1N1')
  await pass(500)
  // Shot without a pause in between, so the second arrives while the first is still being handled.
  for (const code of ['P1N2', 'P1N3']) shoot(code)
  await pass(500)
  await tapText('确认发货')
  // Scanning was ended by 确认发货, so this text must not be checked as a code. The expected list of
  // exactly three checks proves it.
  shoot('SF1234567')
  await pass(500)
  expect(sentTo('/api/securityCode/scan')).toMatchObject([
    { codeValue: 'P1N1', orderGoods: [{ specId: 5 }] },
    { codeValue: 'P1N2' },
    { codeValue: 'P1N3' },
  ])
})

test('a waybill number that is corrected after a lost answer is not said to be kept', async () => {
  const order = { order_id: 7, order_state: TO_SHIP, items: [], logistics: { no: '' } }
  let isCut = false
  const { services, sentTo, feedback } = freshServices({
    token: 'token',
    answers: {
      '/api/order/detail': () => (isCut ? new HttpFailure('network') : { data: { ...order } }),
      '/api/logistics/company/list': { data: [{ name: '顺丰速运', code: 'SF' }] },
      '/api/order/waybill/input'({ params }) {
        // The server records the shipment and then the answer fails. From here the order can't be
        // read either, so the page can't learn that it went through.
        Object.assign(order, { order_state: SHIPPED, logistics: { no: params.number } })
        isCut = true
        return new HttpFailure('timeout')
      },
    },
  })
  const { element } = mountComponent(Scan, services, { url: '/pages_sub/fake/scan?id=7' })
  await pass(100)
  await tapText('请选择物流公司')
  await tapText('确定')
  async function ship(number: string) {
    const field = element.querySelector<HTMLInputElement>('[placeholder=请输入物流单号]')
    Object.assign(field ?? {}, { value: number })
    field?.dispatchEvent(new Event('input'))
    await tapText('确定发货')
    await tapText('发货')
    await pass(1000)
  }
  await ship('SF1234567')
  expect(feedback.toast.mock.lastCall?.[0]).toBe('网络超时')
  // The order can be read again and shows the first number, while the field now holds a corrected
  // one.
  isCut = false
  await ship('SF1234568')
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('之后的修改没有保存')
  // The second attempt must find the recorded shipment and not send the waybill again.
  expect(sentTo('/api/order/waybill/input')).toMatchObject([{ number: 'SF1234567' }])
})

test('whoever is refused as the rest of an order has left meanwhile sees that', async () => {
  const order = { order_id: 7, order_state: SHIPPED, items: [], deliverable: 1 as 0 | 1 }
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/order/detail': () => ({ data: { ...order } }),
      '/api/logistics/company/list': { data: [] },
      '/api/order/waybill/input'() {
        // Changed before the refusal is returned, so the next reading of the order shows that
        // nothing is left to deliver.
        order.deliverable = 0
        return { code: 1, msg: '没有可发的商品' }
      },
    },
  })
  const { element } = mountComponent(Scan, services, { url: '/pages_sub/fake/scan?id=7' })
  await pass(100)
  for (const button of ['自行配送', '确定发货', '发货']) await tapText(button)
  await pass(1000)
  expect(element.textContent).toContain('该订单已发货')
})

/**
 * A dropped request never reaches the server; a lost one is carried out there, but its answer
 * doesn't come back. The page sees the same timeout in both cases.
 */
type Fate = 'dropped' | 'lost'

const BIND = '/api/securityCode/dstribution/logistics'
const RECORD = '/api/securityCode/delivery/record/detail'
const WAYBILL = '/api/order/waybill/input'
/** The order has one piece of the spec 200030 and two of 200000. */
const ORDER = 200071
/**
 * Either set fills the order. They share two codes and differ in the last, so the books tell which
 * parcel was bound, and a mixture would show up as four codes.
 */
const [OWN, OTHERS] = [
  ['P200030N1', 'P200000N1', 'P200000N2'],
  ['P200030N1', 'P200000N1', 'P200000N3'],
]

/** The seller's phone, with the development server behind it. */
async function openShop() {
  const server = createDevServer()
  const network = { isGone: false, goesAt: '', fate: 'dropped' as Fate }
  async function request(asked: Parameters<Http['request']>[0]) {
    // True for the request at which the network is to go.
    const goes = new URL(asked.url).pathname === network.goesAt
    // With 'lost' the request still reaches the server; with 'dropped' it doesn't, nor does
    // anything after the cut.
    const arrives = !network.isGone && !(goes && network.fate === 'dropped')
    const answer = arrives ? await server.request(asked) : undefined
    // Stays set, so all later requests fail too until restore is called.
    network.isGone ||= goes
    // The second condition covers 'lost': the server has answered, but the answer is withheld.
    if (!answer || goes) throw new HttpFailure('timeout')
    return answer
  }
  const { services, feedback, scanner } = freshServices({
    token: 'dev-login',
    config: { header_platform: 'velmora-dealer' },
    modules: { http: { ...server, request } },
  })
  const { $ajax } = services
  const open = async () => {
    const page = mountComponent(Scan, services, { url: `/pages_sub/fake/scan?id=${ORDER}` })
    await pass(500)
    return page
  }
  async function scan(codes: string[]) {
    for (const code of codes) {
      // Queued before the tap, because the tap is what asks the scanner for a result.
      scanner.scan.mockResolvedValueOnce(code)
      await tapText('扫码出货')
      await pass(500)
    }
    await tapText('确认发货')
  }
  return {
    services,
    /** The network goes with the next request to a path, before or after that is done. */
    cut: (goesAt: string, fate: Fate) => Object.assign(network, { goesAt, fate }),
    // The path is cleared as well, or the next request to it would cut the network again.
    restore: () => Object.assign(network, { goesAt: '', isGone: false }),
    open,
    scan,
    told: () => feedback.toast.mock.lastCall?.[0],
    async ship() {
      await tapText('确定发货')
      await tapText('发货')
      await pass(1000)
    },
    /** Which of all codes the books hold under the order. */
    async bound() {
      // Asks through the same network, so after a cut restore has to come first.
      const held: string[] = []
      for (const codeValue of new Set([...OWN, ...OTHERS])) {
        const { data } = await $ajax(RECORD, { codeValue }).promise()
        if (data?.circulation?.length) held.push(codeValue)
      }
      // Sorted, so that comparisons don't depend on the order of binding.
      return held.toSorted()
    },
    // Ships the order with OTHERS by direct requests, past the page: check the codes for their
    // ids, send the waybill, then bind.
    async shipElsewhere() {
      const codeId: Id[] = []
      for (const codeValue of OTHERS) {
        const check = { codeValue, scannedSnList: [], logisticsType: 'out' as const }
        const { data } = await $ajax('/api/securityCode/scan', check, POST_JSON).promise()
        codeId.push(data?.codeId ?? '')
      }
      const waybill = { logistics_type: 'offlineDelivery', codeIds: codeId, scan: 1 } as const
      await $ajax(WAYBILL, { order_id: ORDER, ...waybill }, POST).promise()
      const binding = { isTransfer: 0 as const, compatible: [{ specId: '', codeId }] }
      await $ajax(BIND, { orderId: ORDER, ...binding }, POST_JSON).promise()
    },
  }
}

test.each(['dropped', 'lost'] as const)(
  'what is scanned again after a binding that was %s is what the books hold',
  async (fate) => {
    const { services, cut, restore, open, scan, ship, told, bound } = await openShop()
    await open()
    await scan(OTHERS)
    await tapText('自行配送')
    // The waybill still gets through; the cut comes with the binding after it.
    cut(BIND, fate)
    await ship()
    expect(told()).toBe('网络超时')
    restore()
    await tapText('重新扫码')
    await pass(500)
    // A binding that reached the server takes a second tap on 重新扫码 before the codes are scanned
    // again.
    if (fate === 'lost') await tapText('重新扫码')
    await pass(500)
    // The app is left and shown again.
    await settleHeldCodes(services)
    // After 'dropped' the codes never got in; after 'lost' this shows that they have been
    // released.
    expect(await bound()).toEqual([])
    await scan(OWN)
    // The waybill is already recorded, so one tap is enough and 发货 isn't asked again.
    await tapText('确定发货')
    await pass(1000)
    expect([told(), await bound()]).toEqual(['发货成功', OWN.toSorted()])
  },
)

test('a parcel whose codes are scanned after a reload can be scanned again, too', async () => {
  const { cut, restore, open, scan, ship, bound } = await openShop()
  const { unmount } = await open()
  await scan(OTHERS)
  await tapText('自行配送')
  // The first binding never arrives. The second, sent by a page built anew, does arrive but its
  // answer is lost, so OTHERS have to be released before OWN can take their place.
  cut(BIND, 'dropped')
  await ship()
  restore()
  await tapText('重新扫码')
  await pass(500)
  unmount()
  await open()
  await scan(OTHERS)
  cut(BIND, 'lost')
  await tapText('确定发货')
  await pass(1000)
  restore()
  for (const button of ['重新扫码', '重新扫码']) {
    await tapText(button)
    await pass(500)
  }
  await scan(OWN)
  await tapText('确定发货')
  await pass(1000)
  expect(await bound()).toEqual(OWN.toSorted())
})

// The order says that it is bound, but not with which codes. A record that comes back empty
// settles the matter; a failed request for it leaves the binding unconfirmed.
test.each([
  ['may not trace codes is told that the order has them', { data: null }, '该订单已发货'],
  ['gets no answer about the codes either is told nothing', new HttpFailure('timeout'), '防伪码尚未确认绑定'],
])('after a lost binding, a seller who %s', async (_, record, shown) => {
  const items = [{ id: 1, spec_id: 5, num: 1, delivery_need_scan: 1 as const }]
  const order = { order_id: 7, order_no: 'A7', order_state: SHIPPED, items, is_binded: 0 as 0 | 1 }
  const { services, scanner } = freshServices({
    token: 'token',
    answers: {
      '/api/order/detail': () => ({ data: { ...order } }),
      '/api/logistics/company/list': { data: [] },
      '/api/securityCode/scan': { data: { sn: 'S1', codeId: 4, specId: 5, scanCount: 1 } },
      '/api/securityCode/subSn/get': { data: { snList: [] } },
      [RECORD]: record,
      [BIND]() {
        // Set before the failure, so the order reads as bound although the page heard only a
        // timeout.
        order.is_binded = 1
        return new HttpFailure('timeout')
      },
    },
  })
  const { element } = mountComponent(Scan, services, { url: '/pages_sub/fake/scan?id=7' })
  await pass(100)
  scanner.scan.mockResolvedValue('P1N1')
  for (const button of ['扫码出货', '确认发货', '确定发货']) {
    await tapText(button)
    await pass(500)
  }
  expect(element.textContent).toContain(shown)
})

test("a colleague's shipment is not taken for one's own", async () => {
  const { cut, restore, open, scan, ship, shipElsewhere, told, bound } = await openShop()
  await open()
  await scan(OWN)
  await tapText('自行配送')
  // Nothing of one's own shipment reaches the server, so what it holds afterwards is the
  // colleague's.
  cut(WAYBILL, 'dropped')
  await ship()
  restore()
  await shipElsewhere()
  // Two of the three codes agree with the colleague's, which must not be enough to take that
  // shipment for one's own.
  await ship()
  expect([told(), await bound()]).toEqual(['该订单已绑定防伪码', OTHERS.toSorted()])
})

// In both cases the waybill is recorded and the codes are not bound: after the first, the binding
// can't get out because the network is gone.
test.each([
  [WAYBILL, 'lost'],
  [BIND, 'dropped'],
] as const)('a page that is built anew after %s was %s binds what was scanned', async (path, fate) => {
  const { cut, restore, open, scan, ship, bound } = await openShop()
  const { unmount } = await open()
  await scan(OWN)
  await tapText('自行配送')
  cut(path, fate)
  await ship()
  // Unmounted while the network is still gone, so that the old page can't finish the binding
  // itself.
  unmount()
  restore()
  const { element } = await open()
  // Nothing is scanned or tapped on the new page, so the codes it binds must have been kept
  // outside the component.
  expect([element.textContent?.includes('该订单已发货'), await bound()]).toEqual([true, OWN.toSorted()])
})
