/*
 * Mounts the application page against small simulated servers and checks what reaches the create
 * request, and how often. Time is faked: answers and timers only move on while `pass` runs, so a
 * test decides whether the user acts before or after an answer. The first tests bring their own
 * server; most later ones share that of `openClaim`, whose `line` switches failures on and off
 * between two submits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AfterSaleChoice } from '@/common/api/afterSale'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { type } from '../../../tests/support/lossyLine'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices, type SentRequest } from '../../../tests/support/services'
import Apply from './order_apply.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Fills the form through the detail request, so that the tests needn't enter a reason or a phone.
 */
const EARLIER = { id: 3, orderId: 7, reason: '其他原因', address: { phone: '13800138001' } }

test('a refund asks for the amount of the count that it names, however soon it is sent', async () => {
  /** 10 yuan a piece, of at most three; the server takes its time. */
  async function preview({ params }: SentRequest) {
    const [choice] = (params.itemList ?? []) as AfterSaleChoice[]
    // The first preview carries no choice and proposes all 3 pieces; later ones echo the count
    // asked for.
    const previewNum = choice?.submitNum ?? 3
    await new Promise((resolve) => setTimeout(resolve, 500))
    return { data: [{ orderItemId: 5, maxNum: 3, previewNum, totalPrice: previewNum * 1000 }] }
  }
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/after-sale/detail': { data: EARLIER },
      '/api/after-sale/preview': preview,
      '/api/after-sale/list': {},
      '/api/after-sale/create': {},
    },
  })
  mountComponent(Apply, services, { url: '/pages_sub/order/order_apply?id=7&sid=3&type=return' })
  await pass(1000)
  await tapText('减少')
  // Tapped while the preview for 2 pieces still has its 500 ms to go. The amount on hand is then
  // that of 3 pieces, 3000, and sending it would ask for too much; expected are 2 × 1000.
  await tapText('提交申请')
  await pass(1000)
  expect(sentTo('/api/after-sale/create')).toMatchObject([
    { amtRefund: 2000, itemList: [{ orderItemId: 5, submitNum: 2 }] },
  ])
})

test('a claim that the phone had dropped while its user took a photo is as it was', async () => {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/user/address/default/info': { data: { addr_id: 4, phone: '13900139001' } },
      '/api/after-sale/detail': { data: EARLIER },
      '/api/after-sale/preview': ({ params }) => {
        const [choice] = (params.itemList ?? []) as AfterSaleChoice[]
        const previewNum = choice?.submitNum ?? 3
        return { data: [{ orderItemId: 5, maxNum: 3, previewNum, totalPrice: previewNum * 1000 }] }
      },
      '/api/after-sale/list': {},
      '/api/after-sale/create': {},
    },
  })
  const url = '/pages_sub/order/order_apply?id=7&sid=3&type=returned'
  const open = () => mountComponent(Apply, services, { url })
  open()
  await pass(1000)
  // Differs from the phones of both the earlier application and the default address, so the final
  // check shows which source has won.
  await type('联系方式', '13700137001')
  await tapText('减少')
  await pass(1000)
  // And once more, before the address had come.
  vi.spyOn(services.store, 'getAddress').mockRejectedValueOnce({ msg: '网络异常' })
  for (let time = 0; time < 2; time++) {
    open()
    await pass(1000)
  }
  await tapText('提交申请')
  await pass(1000)
  expect(sentTo('/api/after-sale/create')).toMatchObject([
    { phone: '13700137001', itemList: [{ submitNum: 2 }] },
  ])
})

test('a refused claim is filed again once, though the phone drops the page before it has come, and once sent', async () => {
  const claim = { ...EARLIER, type: 'returned', state: 'review_refused' }
  const line = { isCut: false }
  // Gives a function, so that `isCut` is read at each request and not when the answers are set up.
  const answer =
    <T>(data: T) =>
    () =>
      line.isCut ? new HttpFailure('network') : { data }
  const { services, feedback, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/user/address/default/info': { data: { addr_id: 4, phone: '13900139001' } },
      '/api/after-sale/detail': answer(claim),
      '/api/after-sale/preview': answer([{ orderItemId: 5, maxNum: 1, previewNum: 1 }]),
      '/api/after-sale/list': answer([claim]),
      '/api/after-sale/create'() {
        // `claim` is also what the list returns. A refused claim that is filed again keeps its id,
        // so this state is the only sign that the lost request has arrived.
        Object.assign(claim, { state: 'reviewing' })
        line.isCut = true
        return new HttpFailure('timeout')
      },
    },
  })
  async function open(isCut = false) {
    // Removes the page of the last visit, or its buttons would still be there to be tapped.
    document.body.replaceChildren()
    line.isCut = isCut
    const url = '/pages_sub/order/order_apply?sid=3&type=returned&launchType=again'
    mountComponent(Apply, services, { url })
    await pass(1000)
  }
  // With the network cut, no lines arrive. The draft kept from this visit is thus empty, and the
  // next visit must still load the earlier application.
  await open(true)
  for (const told of ['网络超时', '申请成功']) {
    await open()
    await tapText('提交申请')
    await pass(1000)
    expect(feedback.toast.mock.lastCall?.[0]).toBe(told)
  }
  // The URL names no order, so the 7 can only come from the earlier application, as does the
  // phone. One entry after two submits means that the second try found the claim instead of
  // posting it.
  expect(sentTo('/api/after-sale/create')).toMatchObject([
    { orderId: 7, afterSaleId: '3', phone: '13800138001' },
  ])
})

/** Two pieces were bought, and both can be claimed. `fate`: of the next claim. */
async function openClaim() {
  // An older claim of the same order and type. It has to be told apart from a new one by its id,
  // having been listed before the first try.
  const claims = [{ id: 1, orderId: 7, type: 'returned', state: 'completed' }]
  const line = {
    fate: 'done' as 'done' | 'lost' | 'dropped' | 'refused',
    /** The network goes with the answer. */
    breaks: false,
    isCut: false,
    isListRefused: false,
    left: 2,
  }
  const answer = <T>(data: () => T) => (line.isCut ? new HttpFailure('network') : { data: data() })
  const { services, sentTo, feedback, pages } = freshServices({
    token: 'token',
    answers: {
      '/api/after-sale/detail': { data: EARLIER },
      '/api/after-sale/preview': ({ params }) =>
        answer(() => {
          const [choice] = (params.itemList ?? []) as AfterSaleChoice[]
          const previewNum = Math.min(choice?.submitNum ?? 1, line.left)
          return [{ orderItemId: 5, maxNum: line.left, previewNum, totalPrice: 2990 * previewNum }]
        }),
      '/api/after-sale/list': () =>
        line.isListRefused ? { code: 400, msg: '缺少参数' } : answer(() => [...claims]),
      '/api/after-sale/create'() {
        // Returns before anything is changed: the request never got to the server. A lost one, in
        // contrast, is recorded below, and only its answer is missing.
        if (line.fate === 'dropped') return new HttpFailure('network')
        if (line.fate === 'refused') return { code: 1, msg: '超出可售后数量' }
        // New claims go to the front, so `claims[0]` is the latest; the first one filed gets id 2.
        claims.unshift({ id: claims.length + 1, orderId: 7, type: 'returned', state: 'reviewing' })
        line.left--
        // Cut only once the claim is recorded, so that looking for it in the list fails as well.
        line.isCut = line.breaks
        return line.fate === 'done' ? {} : new HttpFailure('timeout')
      },
    },
  })
  let visit = 0
  // A new id makes a new visit, while `comeBack` passes the current one again, as a reload of the
  // same page does.
  async function open(id = ++visit) {
    document.body.replaceChildren()
    const url = '/pages_sub/order/order_apply?id=7&sid=3&type=returned&launchType=multi'
    mountComponent(Apply, services, { url, id })
    await pass(1000)
  }
  async function submit() {
    await tapText('提交申请')
    await pass(1000)
    // The count runs over the whole test and includes requests that failed. A success with an
    // unchanged count therefore means that the claim was found, not sent again.
    return [feedback.toast.mock.lastCall?.[0], sentTo('/api/after-sale/create').length]
  }
  await open()
  return { line, claims, feedback, pages, open, comeBack: () => open(visit), submit }
}

test('a claim whose answer is lost is found, but an older one is not taken for one that never left', async () => {
  const { line, submit } = await openClaim()
  line.fate = 'dropped'
  expect(await submit()).toEqual(['网络异常', 1])
  // After the dropped request the list holds only claim 1, known from before, so a second request
  // is due. That one records claim 2, which is new and is taken for the lost one: 2 requests, 1
  // new claim.
  line.fate = 'lost'
  expect(await submit()).toEqual(['申请成功', 2])
})

test('a claim that is refused, as others were faster, asks for what is left', async () => {
  const { line, submit } = await openClaim()
  await tapText('增加')
  await pass(1000)
  // 2 × 2990 is 59.80 yuan. After the refusal 1 piece is left, the preview lowers the count to it,
  // and 29.90 remain.
  expect(document.body.textContent).toContain('最多可退¥59.80')
  Object.assign(line, { fate: 'refused', left: 1 })
  expect(await submit()).toEqual(['超出可售后数量', 1])
  expect(document.body.textContent).toContain('最多可退¥29.90')
})

test('a claim whose answer is lost with the network is found at the next try', async () => {
  const { line, submit } = await openClaim()
  Object.assign(line, { fate: 'lost', breaks: true })
  expect(await submit()).toEqual(['网络超时', 1])
  // With the network back, the list shows claim 2, and the second submit ends well without another
  // request.
  line.isCut = false
  expect(await submit()).toEqual(['申请成功', 1])
})

test('a claim whose answer is lost is the same one after a reload', async () => {
  const { line, comeBack, submit } = await openClaim()
  Object.assign(line, { fate: 'lost', breaks: true })
  await submit()
  line.isCut = false
  await comeBack()
  expect(await submit()).toEqual(['申请成功', 1])
})

test('who comes back after a lost answer learns that the claim stands, and may file a like one', async () => {
  const { line, feedback, open, submit } = await openClaim()
  Object.assign(line, { fate: 'lost', breaks: true })
  await submit()
  Object.assign(line, { fate: 'done', breaks: false, isCut: false })
  await open()
  // Nothing was sent or toasted by this submit: the toast is still that of the first visit and the
  // count stays 1. The dialog tells of the earlier claim, and only the next submit files another.
  expect(await submit()).toEqual(['网络超时', 1])
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('上一次提交已成功')
  expect(await submit()).toEqual(['申请成功', 2])
})

test('who claims a second piece after a lost answer learns that the first claim stands', async () => {
  const { line, feedback, submit } = await openClaim()
  // Leaves 2 pieces after the lost claim has taken one. With the usual 2 only 1 would be left, and
  // the count could not be raised to differ from the first claim.
  line.left = 3
  Object.assign(line, { fate: 'lost', breaks: true })
  await submit()
  Object.assign(line, { fate: 'done', breaks: false, isCut: false })
  await tapText('增加')
  await pass(1000)
  expect(await submit()).toEqual(['网络超时', 1])
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('之后的修改没有保存')
  expect(await submit()).toEqual(['申请成功', 2])
})

test('who has withdrawn a claim whose answer was lost may file it again', async () => {
  const { line, claims, open, submit } = await openClaim()
  Object.assign(line, { fate: 'lost', breaks: true })
  await submit()
  Object.assign(line, { fate: 'done', breaks: false, isCut: false })
  // The front entry is the claim whose answer was lost, not the older completed one.
  Object.assign(claims[0] ?? {}, { state: 'canceled' })
  await open()
  expect(await submit()).toEqual(['申请成功', 2])
})

test('a reason that the new state of the goods does not offer is chosen again', async () => {
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/after-sale/detail': { data: { ...EARLIER, goodsState: 1, reason: '快递/物流一直未送到' } },
      '/api/after-sale/preview': { data: [{ orderItemId: 5, maxNum: 1, previewNum: 1 }] },
    },
  })
  const url = '/pages_sub/order/order_apply?id=7&sid=3&type=refund'
  const { page } = mountComponent(Apply, services, { url })
  await pass(1000)
  // The test has no `expect`: the texts to be tapped are its checks. This one shows that the
  // earlier reason was taken over, the last one that it is gone.
  await tapText('退款原因 快递/物流一直未送到')
  await tapText('取消')
  await tapText('货物状态 未收到货')
  const wheel = page.overlay.querySelector('.wheel-column') as HTMLElement
  // Moves the wheel from 未收到货 to the next entry, 已收到货. The event is sent by hand, and the pause
  // lets the wheel take its new place before it is confirmed.
  wheel.scrollTop = 40
  wheel.dispatchEvent(new Event('scroll'))
  await pass(200)
  await tapText('确定')
  await tapText('货物状态 已收到货')
  await tapText('取消')
  await tapText('退款原因 请选择')
})

test('a list of claims that refuses keeps nobody from filing one', async () => {
  const { line, submit } = await openClaim()
  // Unlike with a cut network, the server does answer here, so no claim is in doubt and one
  // request suffices.
  line.isListRefused = true
  expect(await submit()).toEqual(['申请成功', 1])
})
