/*
 * Plays the people who scan codes: dealers shipping an order or selling from stock, a buyer
 * checking a code, and a worker with a handheld. Codes come in by three ways: scan from the shared
 * helpers, shoot for the handheld, and holdUp, which puts a picture before a made-up camera so
 * that the real decoder has to read it. holds then waits for the number of codes listed, which
 * keeps each step behind the one before.
 */
import { encodeQR } from 'qr'
import { drawBarcode } from '@/components/media/barcode'
import { expect, test } from './app'
import { fill, loseAnswers, press, reads, sentTo, shoot, tap } from './hands'
import type { App } from './phone'
import { scan } from './selling'

/** The order has one piece of the spec 200030 and two of 200000. */
const ORDER = 200071
const dealer = { company: 'dealer', user: 'main' } as const

/**
 * Holds a picture into the frame of the camera when it opens next; after that there is no camera. Browsers take no
 * finer picture than they are asked for.
 */
const holdUp = ({ page }: App, address = '') =>
  page.evaluate(async (address) => {
    // This function runs in the page and sees nothing of the test's scope, so the address is
    // handed over as an argument. The picture is decoded in advance, ready for the first frame.
    const picture = Object.assign(new Image(), { src: address })
    await picture.decode()
    // Replaced in the current page only, so it has to be done after open; a page loaded anew has
    // its own camera again.
    navigator.mediaDevices.getUserMedia = async (how) => {
      navigator.mediaDevices.getUserMedia = () => Promise.reject()
      // video may also be missing or just true; neither has a width or height, and the canvas
      // falls back to 640 × 480.
      const { width, height } = (how?.video ?? {}) as Record<string, ConstrainULongRange | undefined>
      const canvas = document.createElement('canvas')
      Object.assign(canvas, { width: width?.ideal ?? 640, height: height?.ideal ?? 480 })
      // At a width of 640 the picture is a square of 192, placed from 192 to 384 across and at the
      // top edge.
      const side = canvas.width * 0.3
      const pen = canvas.getContext('2d')
      // Painted again and again, as a captured canvas gives new frames only when it is drawn on.
      setInterval(() => {
        if (!pen) return
        pen.fillStyle = 'white'
        pen.fillRect(0, 0, canvas.width, canvas.height)
        pen.drawImage(picture, side, 0, side, side)
      }, 50)
      return canvas.captureStream()
    }
  }, address)

const holds = ({ page }: App, count: number) =>
  expect.poll(() => page.locator('.code-table .code').count()).toBe(count)

test('an order is shipped by scanning, without an answer too; what failed is all that is tried again', async ({
  app,
}) => {
  await app.open(`/pages_sub/fake/scan?id=${ORDER}`, dealer)
  // The code can't be looked up, so it must not get into the list; the first holds below still
  // counts one.
  await app.setFaults({ path: '/api/securityCode/subSn/get', kind: 'refuse', code: 1, msg: '子码查询失败' })
  await scan(app, '扫码出货', 'B200000N1')
  await reads(app, '子码查询失败')
  // Takes the place of the earlier fault: looking up works again, while binding the codes now
  // fails.
  await app.setFaults({
    path: '/api/securityCode/dstribution/logistics',
    kind: 'refuse',
    code: 1,
    msg: '绑定失败',
  })
  await scan(app, '扫码出货', 'B200000N1')
  await holds(app, 1)
  await scan(app, '扫码出货', 'B200000N1')
  await reads(app, '二维码不能重复扫')
  // One code doesn't cover the three pieces of the order yet.
  await press(app, '确认发货')
  await reads(app, '产品数量不足，请继续扫码')
  // The code sits in a link and ends in an encoded blank; both have to be stripped off.
  await scan(app, '扫码出货', 'https://x.cn/security-code?sn=P200030N1%20')
  await holds(app, 2)
  await press(app, '确认发货')

  await holdUp(app, drawBarcode('SF1401584362249'))
  await press(app, '扫码')
  await expect
    .poll(() => app.page.getByRole('textbox', { name: '快递单号' }).inputValue())
    .toBe('SF1401584362249')
  await tap(app, '请选择物流公司')
  await press(app, '确定')
  // The waybill's answer is lost on the way, so the page can't tell from it whether the order was
  // shipped.
  await loseAnswers(app, '/api/order/waybill/input')
  await press(app, '确定发货')
  await press(app, '发货')
  await reads(app, '防伪码尚未确认绑定')
  await app.setFaults()
  await press(app, '重新扫码')
  // Only the codes are asked for again, as the parcel number has already gone through.
  for (const code of ['B200000N1', 'P200030N1']) await scan(app, '扫码出货', code)
  await holds(app, 2)
  await press(app, '确认发货')
  await press(app, '确定发货')
  await reads(app, '发货成功')

  // 确定发货 was pressed in both rounds, but the waybill went out once.
  expect(await sentTo(app, '/api/order/waybill/input')).toMatchObject([
    { number: 'SF1401584362249', code: 'SF' },
  ])
  // The second request to bind, with both specs of the order in it.
  expect((await sentTo(app, '/api/securityCode/dstribution/logistics'))[1]).toMatchObject({
    compatible: [{ specId: '200000' }, { specId: '200030' }],
  })
  // This code was never scanned above, yet it now shows the order it was sold with.
  await app.open('/pages_sub/fake/index?inner=1&sn=P200000N11')
  await reads(app, '经销-订单')
  await reads(app, '未收货')
})

test('a true code is confirmed, a false one is not', async ({ app }) => {
  for (const [sn, key, verdict] of [
    ['P200010N1', '6688', '您的防伪码为「澄光日化」官方出品码'],
    ['P200010N2', '1234', '该产品不是正品'],
  ] as const) {
    await app.open(`/pages_sub/fake/index?sn=${sn}`, dealer)
    // Anything but four digits is turned down by its form, before there is a verdict.
    await fill(app, '防伪密钥', 'x')
    await press(app, '防伪查询')
    await reads(app, '防伪密钥为4位数字')
    await fill(app, '防伪密钥', key)
    await press(app, '防伪查询')
    await reads(app, verdict)
  }
})

test('the camera reads a picture with our own WebAssembly, and the code is sold within the stock', async ({
  app,
}) => {
  const { page } = app
  const fetched: string[] = []
  // Listens from before the page opens, so that a decoder fetched too early would be caught too.
  page.on(
    'request',
    (request) => request.url().endsWith('.wasm') && fetched.push(new URL(request.url()).origin),
  )
  await app.open('/pages_sub/fake/selfWilledScan', dealer)
  await holdUp(app, encodeQR('https://x.cn/app/s?c=B200010N1', 'data-url', { border: 4, scale: 8 }))
  expect(fetched).toEqual([])
  await press(app, '销售扫码')
  await holds(app, 1)
  // One file, fetched only when the scanner opened, and from the app's own origin.
  expect(fetched).toEqual([new URL(page.url()).origin])

  await scan(app, '继续扫码', 'B200010N2')
  await reads(app, '库存不足')
  // A click needs exactly one match, so this also shows that the code beyond the stock wasn't
  // listed.
  await page.getByRole('button', { name: '删除' }).click()
  // With the list empty again, the button is back to its first name.
  await scan(app, '销售扫码', 'B200010N1')
  await holds(app, 1)
  await press(app, '完成扫码')
  await reads(app, '请填写购买人姓名')
  await fill(app, '购买人', '李雷')
  await press(app, '完成扫码')
  await press(app, '确定')
  await reads(app, '出货扫码成功')
  await tap(app, '出货记录')
  await reads(app, '李雷')
})

test('an agent is chosen, and the scanner opens by itself', async ({ app }) => {
  await app.open('/pages_sub/fake/scanSearch', dealer)
  await press(app, '选择代理')
  // Nothing is pressed to open the scanner; its field is simply there once the agent is chosen.
  await fill(app, '手动输入编码', 'P200010N1')
  await app.page.keyboard.press('Enter')
  await press(app, '完成扫码')
  await press(app, '确定')
  await reads(app, '分销扫码成功')
})

test('the handheld finds an order, covers it and ships it, also while a field has the focus', async ({
  app,
}) => {
  const { page } = app
  const lookUps = () => sentTo(app, '/api/logistics/transform/orderId')
  await app.open('/pages_four/pda/index', dealer)
  // The shot has to replace this text. Were it added on, the look-up checked below would carry
  // both.
  await fill(app, '快递单号', 'left over')
  await shoot(app, 'SF1401584362249')
  await reads(app, '待发货')
  await shoot(app, 'SF1401584354330')
  await press(app, '扫码发货')
  await reads(app, '已扫总数')
  // The handheld's page refuses a code with a blank at its end, and the next holds shows that it
  // wasn't listed.
  await shoot(app, 'P200030N1 ')
  await reads(app, '二维码错误')
  await shoot(app, 'P200030N1')
  await holds(app, 1)
  await shoot(app, 'B200000N1')
  await holds(app, 2)
  await press(app, '确认发货')

  await reads(app, '顺丰速运')
  // With the focus in the field, the shot has to end up there as a whole number, without being
  // taken for a code.
  await page.getByRole('textbox', { name: '快递订单' }).focus()
  await shoot(app, 'SF7777')
  await press(app, '确认发货')
  await press(app, '确认')
  await press(app, '继续扫码')
  // One look-up in all: the second parcel number, shot while the order was already shown, didn't
  // start another.
  expect(await lookUps()).toEqual([{ logisticsNo: 'SF1401584362249' }])
  expect(await sentTo(app, '/api/logistics/deliver/confirm')).toMatchObject([{ logisticsNo: 'SF7777' }])
  // Each check sends along what is already listed, so the second one carries the first code.
  expect((await sentTo(app, '/api/logistics/scanning/spec/check'))[1]).toMatchObject({
    scannedSnList: ['P200030N1'],
  })

  // The order's page must be gone first, or it could still take the next shot.
  await page.locator('[data-route="pages_four/pda/order"]').waitFor({ state: 'detached' })
  // A key that types nothing must not end up in the number that follows.
  await page.keyboard.press('Shift')
  await shoot(app, 'SF1401584354330')
  await press(app, '确认订单')
  await press(app, '确认')
  await reads(app, '待发货')
})
