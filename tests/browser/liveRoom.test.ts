/*
 * Runs the live room in a browser, partly with two phones at once, where what one does must show
 * on the other. The tests reach the room through enter, or open it directly where nobody is logged
 * in yet or the socket is under watch. Steps that set off a join are started together with the
 * wait for it. Chat lines are counted in the log, so a doubled line is noticed as well as a
 * missing one.
 */
import type { WebSocketRoute } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { type App, expect, openPhone, test } from './app'
import { chooseWay, priced } from './buying'
import { press, reads, sentTo, tap, typePassword } from './hands'
import { logInByCode } from './loggingIn'
import { joining } from './watching'

const [ANCHOR, VIEWER] = [6004, 6002]
const ROOM = '/pages_sub/live/index?roomId=60040&companyId=6000'

/**
 * A string, because it runs in the page. It replaces the camera with a canvas and an audio
 * destination that nothing feeds, which yields one video and one audio track. In a page without
 * mediaDevices it does nothing instead of failing.
 */
const PRETEND_CAMERA = `if (navigator.mediaDevices) navigator.mediaDevices.getUserMedia = async () =>
  new MediaStream([
    ...document.createElement('canvas').captureStream().getTracks(),
    ...new AudioContext().createMediaStreamDestination().stream.getTracks(),
  ])`

const linesWith = ({ page }: App, text: string) => page.getByRole('log').getByText(text)

/**
 * Starts to listen for the join before it opens the address, since a join during the loading would
 * otherwise go by unheard.
 */
async function enter(app: App, address: string, user: number) {
  const joined = joining(app)
  await app.open(address, { company: 'live', user })
  await joined
}

async function say(app: App, opener: string, text: string) {
  await press(app, opener)
  await app.page.getByLabel('聊天内容').fill(text)
  await press(app, '发送')
}

/** A browser may refuse to start the sound by itself. */
const seePlaying = ({ page }: App) =>
  page.waitForFunction(
    `(document.querySelector('.room-play')?.click(), document.querySelector('video')?.currentTime > 0)`,
  )

/**
 * The cookies are copied before the second phone opens an address of the app, so its first request
 * there already carries them. Its context is closed when the test ends, also after a failure.
 */
async function phoneBeside(app: App) {
  const phone = await openPhone()
  await phone.context.addCookies(await app.page.context().cookies())
  onTestFinished(() => phone.context.close())
  return phone
}

test('an anchor and a viewer share a room until its summary', async ({ app: viewer }) => {
  const anchor = await phoneBeside(viewer)
  await enter(anchor, '/pages_sub/live/index', ANCHOR)
  await tap(anchor, '推流成功')
  await enter(viewer, ROOM, VIEWER)
  await seePlaying(viewer)

  // The tags must arrive as plain text: were they taken as markup, the log would show only 有优惠吗
  // and the search for the whole text would find nothing.
  await say(viewer, '和主播聊点什么？', '<b>有优惠吗</b>')
  await say(anchor, '发言', '马上发券')
  await linesWith(viewer, '马上发券').waitFor()
  await press(viewer, '点赞')
  await anchor.page.locator('.heart').first().waitFor({ state: 'attached' })
  for (const phone of [anchor, viewer])
    for (const text of ['<b>有优惠吗</b>', '马上发券'])
      await expect.poll(() => linesWith(phone, text).count()).toBe(1)

  const badge = viewer.page.locator('.bag + small')
  const shelved = async () => Number(await badge.innerText())
  // An empty badge reads as 0, so the count is taken only once it is above that. From 3, say, one
  // pushed product must lead to exactly 4.
  await expect.poll(shelved).toBeGreaterThan(0)
  const count = await shelved()
  await press(anchor, '商品')
  await anchor.page.getByRole('button', { name: /^推送/ }).last().click()
  await viewer.page.locator('.pushed').waitFor()
  await expect.poll(shelved).toBe(count + 1)

  await linesWith(anchor, '有优惠吗').click()
  await press(anchor, '禁言')
  await reads(viewer, '您已被禁言')

  await anchor.page.getByRole('dialog').waitFor({ state: 'hidden' })
  await anchor.page.goBack()
  await press(anchor, '关闭直播')
  await reads(anchor, '直播时长')
  await reads(anchor, '带来')
  await reads(viewer, '主播已经结束直播，请返回直播列表页')
  for (const { page } of [anchor, viewer]) await expect.poll(() => page.locator('video').count()).toBe(0)
  expect(anchor.errors).toEqual([])
})

test('an anchor who loses the network and leaves gives camera and microphone back', async ({ app }) => {
  // Reads a global that is set further down, once the video has its stream. The global keeps the
  // stream within reach after the video element is gone; a full reload of the page would lose it.
  const tracks = () => app.page.evaluate(`camera.getTracks().map((track) => track.readyState)`)
  await app.page.addInitScript(PRETEND_CAMERA)
  await enter(app, '/pages_sub/live/index', ANCHOR)
  await tap(app, '推流成功')
  await app.page.waitForFunction(`window.camera = document.querySelector('video').srcObject`)
  // The fault outlasts the offline spell: the reload is pressed with the network back and this
  // path still failing, and both tracks must survive it.
  await app.setFaults({ path: '/api/live/detail', kind: 'refuse' })
  await app.page.context().setOffline(true)
  await reads(app, '网络状况不佳，请移至网络好的地段去直播')
  await app.page.context().setOffline(false)
  await press(app, '重新加载')
  expect(await tracks()).toEqual(['live', 'live'])
  await press(app, '返回列表')
  await expect.poll(tracks).toEqual(['ended', 'ended'])
})

test('an order from the shelf names the room, and back leads to the room', async ({ app }) => {
  await enter(app, ROOM, 6001)
  await press(app, '商品')
  await app.page.getByText('去购买').first().click()
  await Promise.all([joining(app), tap(app, '返回直播')])

  await press(app, '商品')
  await app.page.getByText('去购买').first().click()
  await app.page.locator('button', { hasText: /立即购买|自购/ }).click()
  for (const spec of ['樱花香', '件'])
    await app.page.getByRole('dialog').getByText(spec, { exact: true }).click()
  await press(app, '立即下单')
  await priced(app)
  await tap(app, '提交订单')
  await chooseWay(app, '余额支付')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
  expect(await sentTo(app, '/api/order/create')).toMatchObject([{ scene: '1', foreign_id: 1 }])
})

test('a cut socket joins again once, and no line is doubled', async ({ app }) => {
  const sockets: WebSocketRoute[] = []
  const heard: string[] = []
  // The route has to stand before the page opens its socket. A handler on the server's side ends
  // the automatic forwarding from there, so each frame must be sent on by hand; frames from the
  // page still pass by themselves.
  await app.page.routeWebSocket(/\/ws\?/, (socket) => {
    sockets.push(socket)
    socket.connectToServer().onMessage((frame) => {
      heard.push(String(frame))
      socket.send(frame)
    })
  })
  const joins = () => heard.filter((frame) => frame.includes('"eventType":17')).length
  await app.page.clock.install()
  await app.open(ROOM, { company: 'live', user: VIEWER })
  await expect.poll(joins).toBe(1)
  await sockets[0]?.close()
  // The wait to join again begins only once the page has heard of the cut.
  await expect.poll(() => app.page.clock.runFor(2000).then(() => sockets.length)).toBe(2)
  await expect.poll(joins).toBe(2)

  const other = await phoneBeside(app)
  await enter(other, ROOM, 6005)
  await say(other, '和主播聊点什么？', '还在吗')
  await linesWith(app, '还在吗').waitFor()
  // Twenty more seconds give a needless third connection or a second copy of the line the time to
  // show up.
  await app.page.clock.runFor(20_000)
  expect([sockets.length, await linesWith(app, '还在吗').count()]).toEqual([2, 1])
})

test('a visitor watches a playback, drags it to its end and plays it anew', async ({ app }) => {
  await app.open('/pages_sub/live/index?roomId=60040&companyId=6000&liveId=13', {
    company: 'live',
    user: 'none',
  })
  await seePlaying(app)
  await app.page.getByLabel('播放进度').fill('100')
  await press(app, '播放')
  // Playing anew means running in the first half: of 60 seconds, below 30. An unknown duration is
  // NaN, which fails the comparison and keeps the wait going.
  await app.page.waitForFunction(
    `(({ paused, currentTime, duration }) => !paused && currentTime < duration / 2)(document.querySelector('video'))`,
  )
})

test('a visitor who logs in to chat is back in the room', async ({ app }) => {
  await app.open(ROOM, { company: 'live', user: 'none' })
  await press(app, '和主播聊点什么？')
  await Promise.all([joining(app), logInByCode(app.page)])
  await say(app, '和主播聊点什么？', '刚登录')
  await linesWith(app, '林晓晴：刚登录').waitFor()
})
