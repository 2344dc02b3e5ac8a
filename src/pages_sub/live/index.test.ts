/*
 * Mounts the live room with fake views, sockets and server answers, and checks what it shows,
 * sends and opens. Nearly every test starts with `enter`, which puts the fakes in place, mounts
 * the page and returns handles on them. Timers are faked, so a test moves through delays with
 * `pass`, and what it expects often depends on how long it has waited. A fake socket stays silent
 * until the test calls its `onOpen`, `onError` or `onMessage`. An answer given as a function is
 * read anew at each request, which lets a test change the server's mind halfway.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { h } from 'vue'
import type { LiveRoom } from '@/common/api/live/records'
import type { LiveMessage } from '@/common/api/live/socket'
import { platform, replacePlatform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import type { SocketOptions } from '@/platform/socket'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices, type SentRequest } from '../../../tests/support/services'
import Room from './index.vue'
import { getLikeNum, playTime } from './room/figures'

/**
 * `enter` logs the user in as ME, while RECORD belongs to OTHER, so a test that changes nothing is
 * about a viewer.
 */
const [ME, OTHER] = [7, 8]
const RECORD = {
  liveId: 1,
  roomId: 12,
  companyId: 3,
  userId: OTHER,
  status: 1,
  pullUrl: 'a.flv',
  likedNum: 20,
}
/**
 * Laid over RECORD, this makes the user the room's owner. `curAnchor` alone isn't enough: with
 * OTHER as the owner the page still takes the viewer's way.
 */
const AS_ANCHOR = { userId: ME, curAnchor: true, pushUrl: 'rtmp://push' }

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Both views render a bare `video` and declare no props or events, so Vue passes the page's
 * attributes and listeners on to that element. Tests can therefore dispatch media events on it and
 * read `muted`. Commands of both views land in one array, in the order of the calls.
 */
function fakeViews(sendsLive: boolean) {
  const asked: string[] = []
  const view = (name: string, commands: string[]) => ({
    setup(_: unknown, { expose }: { expose(handle: object): void }) {
      expose(Object.fromEntries(commands.map((command) => [command, () => asked.push(`${name}.${command}`)])))
      return () => h('video')
    },
  })
  const VideoPlayer = view('player', ['play', 'pause', 'stop', 'seek'])
  const LivePusher = view('pusher', ['start', 'stop', 'resume'])
  replacePlatform({ views: { VideoPlayer, LivePusher, sendsLive } as never })
  return asked
}

/**
 * Sockets are kept in the order they were opened, so `sockets[1]` is the first replacement and the
 * length tells how often the page has tried.
 */
function fakeSockets() {
  const opened: (SocketOptions & { isClosed: boolean; sent: LiveMessage[] })[] = []
  function open(options: SocketOptions) {
    const socket = {
      ...options,
      isClosed: false,
      sent: [] as LiveMessage[],
      // A closed socket records nothing and resolves to false. On an open one `push` returns the
      // new length, at least 1, hence true.
      send: async (text: string) => !socket.isClosed && socket.sent.push(JSON.parse(text)) > 0,
      close: () => void Object.assign(socket, { isClosed: true }),
    }
    // The page gets the very object that is kept here, so a test sees its later `close` and can
    // also mark it closed by hand.
    opened.push(socket)
    return socket
  }
  replacePlatform({ loadSockets: async () => ({ open }) })
  return opened
}

interface Entry {
  record?: LiveRoom
  answers?: Answers
  query?: string
  token?: string
  stored?: Record<string, unknown>
  isDvBo?: boolean
  sendsLive?: boolean
}

async function enter({
  record,
  answers,
  query = 'roomId=12',
  token = 't',
  stored,
  isDvBo,
  sendsLive = true,
}: Entry = {}) {
  // One record serves the three detail routes. The test's own `answers` are spread after them in
  // the config, so they win for the same path.
  const answer = { data: { ...RECORD, ...record } }
  const phone = freshServices({
    token,
    stored,
    config: { isDvBo },
    answers: {
      '/api/live/detail': answer,
      '/api/live/detail/simple': answer,
      '/api/live/playback/detail': answer,
      ...answers,
    },
  })
  // An empty token leaves the user info out as well, which makes the user a visitor.
  if (token) phone.services.store.userInfo = { info: { user_id: ME, nickname: '我' } } as never
  // The fakes have to replace the platform's parts before the page is mounted, or its setup could
  // pick up the ones from before.
  const [asked, sockets] = [fakeViews(sendsLive), fakeSockets()]
  const { element, page, unmount } = mountComponent(Room, phone.services, {
    url: `/pages_sub/live/index?${query}`,
  })
  await pass()
  return {
    ...phone,
    asked,
    sockets,
    element,
    page,
    unmount,
    count: (selector: string) => element.querySelectorAll(selector).length,
    async hear(...messages: LiveMessage[]) {
      // Only the newest socket hears the messages, each wrapped in `receive` as its own frame.
      // Without a socket they are lost silently.
      for (const receive of messages) sockets.at(-1)?.onMessage(JSON.stringify({ receive }))
      await pass()
    },
    setShown(isShown: boolean) {
      // The state changes before the event goes out, so a handler that looks at `shown` finds the
      // new value.
      page.state.shown = isShown
      emit(page, isShown ? 'onShow' : 'onHide')
    },
  }
}

/**
 * Sends a chat line the way a user does. The input takes a moment to open, hence the 200 ms, and
 * it is looked up in the whole document. Setting `value` from code fires no event, so `input` is
 * dispatched by hand for the page to notice the text.
 */
async function say(text: string, opener = '和主播聊点什么') {
  await tapText(opener)
  await pass(200)
  const input = document.querySelector<HTMLInputElement>('.typing input')
  if (!input) throw new Error('The input is closed')
  input.value = text
  input.dispatchEvent(new Event('input'))
  await tapText('发送')
}

it('writes counts and times', () => {
  // Short form starts at 100000, with two decimals: 123450 / 10000 = 12.345, shown as 12.35w.
  // Times below zero count as zero, and minutes aren't carried into hours: 4500 s are 75:00.
  expect([undefined, 99999, 100000, 123450].map(getLikeNum)).toEqual(['0', '99999', '10.00w', '12.35w'])
  expect([-1, 5, 4500].map(playTime)).toEqual(['0:00', '0:05', '75:00'])
})

describe('entering', () => {
  // Each row gives the type of the first message after the socket opens, and the commands to the
  // video. The two are independent: an anchor with an encoder still announces themselves with 1,
  // but watches through the player. The visitor sends nothing at all.
  it.each([
    ['the anchor', { record: AS_ANCHOR }, 1, ['pusher.stop', 'pusher.start', 'pusher.resume']],
    ['an anchor with an encoder', { record: AS_ANCHOR, stored: { liveIsObs: 1 } }, 1, ['player.play']],
    ['an anchor whose phone sends nothing', { record: AS_ANCHOR, sendsLive: false }, 1, ['player.play']],
    ['another anchor', { record: { curAnchor: true } }, 2, ['player.play']],
    [
      'the anchor of a playback',
      { record: { ...AS_ANCHOR, videoUrl: 'v' }, query: 'pbId=5' },
      14,
      ['player.play'],
    ],
    ['a visitor', { token: '' }, undefined, ['player.play']],
  ])('gives %s their role', async (_, entry, eventType, commands) => {
    const { sockets, asked } = await enter(entry)
    sockets[0]?.onOpen()
    // The video is started by a timer, not on entry, so the commands are there only after this
    // wait.
    await pass(1200)
    expect([sockets[0]?.sent[0]?.eventType, asked]).toEqual([eventType, commands])
  })

  it.each([
    [{ code: 2, data: { pdId: 9 } }, '/pages_sub/live/index?roomId=12&companyId=3&pbId=9'],
    [{ code: 3, data: { preacquaintId: 4 } }, '/pages_sub/live/notice?id=4'],
  ])('leads on from the refusal %j', async (refusal, address) => {
    const { pages } = await enter({ answers: { '/api/live/detail': refusal } })
    expect(pages.redirectTo).toHaveBeenCalledWith(address)
  })

  it("takes the live-only build into the room's company, and to the sharer's shop there", async () => {
    // The shop route echoes the `shop_id` it was asked for and falls back to 1, so a 5 in the
    // store proves that the sharer's shop was passed on. The token `theirs` on the detail request
    // proves that the login for the company came first.
    const { sent, services } = await enter({
      isDvBo: true,
      query: 'roomId=12&companyId=3&shop_id=5',
      answers: {
        '/api/user/login_by_company': { data: { token: 'theirs' } },
        '/api/app/config/template': { data: {} },
        '/api/user/profile': { data: { info: { user_id: 9 } } },
        '/api/home/conf': ({ params }) => ({ data: { shop: { shop_id: Number(params.shop_id ?? 1) } } }),
      },
    })
    const asked = sent.find(({ path }) => path === '/api/live/detail')
    expect([asked?.headers['X-User-Token'], services.store.shop?.shop_id]).toEqual(['theirs', 5])
  })

  it('leaves no timer behind, and starts nothing after it has gone', async () => {
    const { unmount, asked, sockets } = await enter({ record: AS_ANCHOR })
    // Leaves before the delayed start of the video is due. A minute later there must be no
    // command, and the one socket must be closed.
    unmount()
    await pass(60_000)
    expect([asked, sockets.length, sockets[0]?.isClosed]).toEqual([[], 1, true])
  })

  it('prompts to follow an anchor once in a run', async () => {
    const { count, unmount, services } = await enter({ record: { userId: 99 } })
    await pass(30_000)
    expect(count('.prompt')).toBe(1)
    await pass(5000)
    expect(count('.prompt')).toBe(0)
    unmount()
    // The second room is mounted with the same services, so whatever remembers the prompt is still
    // there, and the same wait shows none.
    const { element } = mountComponent(Room, services, { url: '/pages_sub/live/index?roomId=12' })
    await pass(30_000)
    expect(element.querySelector('.prompt')).toBeNull()
  })
})

describe('the socket', () => {
  it('gives up after five failures, until the heartbeat tries again', async () => {
    const { sockets } = await enter()
    expect(sockets[0]).toMatchObject({
      url: expect.stringMatching(/\/ws\?token=t&appCode=test$/),
      headers: { 'x-platform': 'test' },
    })
    for (let at = 0; at < 5; at++) {
      // The fake's `onError` doesn't close it, so the flag is set by hand. The first four failures
      // each open another socket, which makes five; the fifth opens none. The sixth appears within
      // 10 s, and the next beat goes out over it as type 6.
      Object.assign(sockets[at] ?? {}, { isClosed: true })
      sockets[at]?.onError()
      await pass()
    }
    expect(sockets).toHaveLength(5)
    await pass(10_000)
    expect(sockets).toHaveLength(6)
    await pass(10_000)
    expect(sockets[5]?.sent).toEqual([{ content: '', eventType: 6 }])
  })

  it.each(['unmount', 'hide'])('opens nothing when its token comes after the %s', async (event) => {
    const { sockets, services, unmount, setShown } = await enter()
    let give = (_: string) => {}
    // The token is held back, so the reconnect after the error hangs between asking for it and
    // opening a socket. The page goes away in that gap, and the token that comes afterwards must
    // not bring a socket to life.
    vi.spyOn(services.store, 'getToken').mockReturnValue(new Promise((resolve) => (give = resolve)))
    sockets[0]?.onError()
    if (event === 'hide') setShown(false)
    else unmount()
    give('t')
    await pass(20_000)
    expect(sockets.map(({ isClosed }) => isClosed)).toEqual([true])
  })

  it('comes back to a viewer who was away within the first seconds, once those are over', async () => {
    const { sockets, setShown } = await enter()
    setShown(false)
    setShown(true)
    // Hiding closes the first socket. Coming back at once doesn't open another straight away:
    // there is none after 2900 ms, but one after 3600 ms.
    await pass(2900)
    expect(sockets.map(({ isClosed }) => isClosed)).toEqual([true])
    await pass(700)
    expect(sockets.map(({ isClosed }) => isClosed)).toEqual([true, false])
  })

  it('gives way to a new one in another network, as it may be dead and call itself open', async () => {
    const { sockets } = await enter()
    const changes = vi.mocked(platform.device.onNetworkChange).mock.calls
    // The first report replaces the socket. The second names the same network, so it is no change
    // and must not cost another one: two sockets in the end, not three.
    for (const type of ['cellular', 'cellular'] as const) {
      for (const [tell] of changes) tell(type)
      await pass()
    }
    expect(sockets.map(({ isClosed }) => isClosed)).toEqual([true, false])
  })

  it('says goodbye for a viewer', async () => {
    const { sockets, unmount } = await enter()
    unmount()
    // As a closed fake drops what it is sent, finding the message here also proves that it went
    // out before the socket was closed.
    expect(sockets[0]?.sent).toEqual([{ roomId: 12, eventType: 3, msgType: 0 }])
  })
})

describe('whoever comes back, or has a socket again,', () => {
  const CLOSED = { code: 2, msg: '直播已结束' }
  // Each row holds a name, the record on entry, the answer that replaces it later, and the text
  // the user must then see.
  it.each<[string, LiveRoom, object, string]>([
    ['an anchor learns that the live was closed', AS_ANCHOR, CLOSED, '直播已结束'],
    ['a viewer learns that it has ended', {}, { data: { ...RECORD, status: 2 } }, '主播已经结束直播'],
    ['a viewer is offered a coupon', {}, { data: { ...RECORD, pushedCouponIds: [5] } }, '领券'],
  ])('%s', async (_, record, later, text) => {
    // Every row runs twice: once the page is hidden and shown again, once the socket opens a
    // second time. Either must make the page read the record anew.
    for (const isBack of [true, false]) {
      let answer: object = { data: { ...RECORD, ...record } }
      const { element, sockets, setShown } = await enter({
        record,
        answers: { '/api/live/detail': () => answer },
      })
      sockets[0]?.onOpen()
      await pass(3000)
      answer = later
      // Guards the later check: the text has to come from the changed answer and not from the
      // entry.
      expect(document.body.textContent).not.toContain(text)
      if (isBack) {
        setShown(false)
        setShown(true)
      } else sockets[0]?.onOpen()
      await pass(100)
      expect(document.body.textContent).toContain(text)
      // The text is searched in the whole body, so what the first round left there would spoil the
      // check above in the second.
      element.remove()
      document.body.replaceChildren()
    }
  })

  it('reads what was said meanwhile, and keeps what is said until the record has come', async () => {
    const recorded = (...lines: string[]) => ({
      data: {
        ...RECORD,
        notice: { content: '公告' },
        chatRecords: lines.map((content) => ({ fromName: '甲', content })),
      },
    })
    const said = (content: string) => ({ eventType: 4, fromName: '甲', content }) as const
    // Two equal lines by the same person are two lines, and merging must not fold them into one.
    let answer: Promise<object> = Promise.resolve(recorded('一', '一'))
    const { element, sockets, hear } = await enter({ answers: { '/api/live/detail': () => answer } })
    await pass(3000)
    let come = (_: object) => {}
    answer = new Promise((resolve) => (come = resolve))
    // The second read is held open while 三 and 四 are heard. The record then brings 一, 二, 一, 三:
    // both 一 are known already, 二 is new, 三 was heard and recorded but shows once, and 四, which
    // the record lacks, stays last.
    sockets[0]?.onOpen()
    await hear(said('三'), said('四'))
    come(recorded('一', '二', '一', '三'))
    await pass()
    // A record that knows only 三 must neither remove a line nor add one.
    answer = Promise.resolve(recorded('三'))
    await tapText('商品')
    const lines = [...element.querySelectorAll('[role=log] .line')].map(({ textContent }) => textContent)
    expect(lines).toEqual(['公告：公告', '甲：一', '甲：一', '甲：二', '甲：三', '甲：四'])
  })
})

it.each([
  ['over a socket that is alive', 0, true, '推送成功'],
  ['after a silence, over a new one', 6000, true, '推送成功'],
  ['not at all without a network', 6000, false, '推送未成功，请稍后重试'],
])('a goods is pushed %s', async (_, silence, canOpen, told) => {
  const preGoods = [{ goodsId: 11, goodsName: '茶', shopId: 4, price: 990 }]
  const { element, sockets, feedback } = await enter({ record: { ...AS_ANCHOR, preGoods } })
  sockets[0]?.onOpen()
  await pass(silence)
  element.querySelector<HTMLElement>('[aria-label^=商品]')?.click()
  await pass()
  await tapText('推送')
  if (silence) {
    // Success may not be told while the push is still waiting for the new socket to open.
    expect(feedback.toast).not.toHaveBeenCalledWith('推送成功', expect.anything())
    if (canOpen) sockets[1]?.onOpen()
    // If the new socket never opens, the page gives up within 5 s and says that the push failed.
    await pass(canOpen ? 0 : 5000)
  }
  expect(vi.mocked(feedback.toast).mock.lastCall?.[0]).toBe(told)
  // Counts the pushes on each socket. After a silence the old one must have none, even though it
  // still calls itself open, and the new one exactly one if it opened, so nothing is pushed twice.
  const pushes = sockets.map(({ sent }) => sent.filter(({ eventType }) => eventType === 13).length)
  expect(pushes).toEqual(silence ? [0, Number(canOpen)] : [1])
})

describe('messages', () => {
  const line = (more = {}): LiveMessage => ({
    eventType: 4,
    fromId: OTHER,
    fromName: '甲',
    content: '好',
    ...more,
  })

  it("keeps the chat short, and to the room's own lines", async () => {
    const { hear, count, sockets } = await enter()
    // Broken JSON, `null` and an empty object must be passed over without an error or a line.
    for (const frame of ['{', 'null', '{}']) sockets[0]?.onMessage(frame)
    // The line for room 13 is dropped, while the room id '12' as text counts as 12. The 81 others
    // all stay; one more makes 82, and the chat is cut to 42, so 40 go at once.
    await hear(line({ roomId: 13 }), ...Array(81).fill(line({ roomId: '12' })))
    expect(count('.line')).toBe(81)
    await hear(line())
    expect(count('.line')).toBe(42)
  })

  it.each([
    [{}, undefined],
    [AS_ANCHOR, '发言'],
  ])("shows the user's own line once", async (record, opener) => {
    const { hear, count, sockets } = await enter({ record })
    await say('好', opener)
    await hear(line({ fromId: ME }))
    // No test code has opened the socket here, so no greeting was sent and the chat line is the
    // first message. The echo from the server, known by its `fromId`, adds no second line.
    expect([count('.line'), sockets[0]?.sent[0]?.content]).toEqual([1, '好'])
  })

  // The count starts at 20 and never falls: 35 raises it, with 10 hearts for 15 likes, and 15
  // changes nothing. The user's own like coming back is ignored too.
  it.each([
    [{ likedNum: 35 }, '35', 10],
    [{ likedNum: 15 }, '20', 0],
    [{ likedNum: 35, fromId: ME }, '20', 0],
  ])('takes the like %j', async (like, total, hearts) => {
    const { hear, count, element } = await enter()
    await hear({ eventType: 10, ...like })
    expect([element.querySelector('.like + small')?.textContent, count('.heart')]).toEqual([total, hearts])
  })

  it('closes the input of a user who is muted, even one that is about to open', async () => {
    const { hear, count, element } = await enter()
    await tapText('和主播聊点什么')
    // Arrives between the tap and the opening of the input, which must then stay away. The user is
    // muted twice over, and the hint for everybody comes first. The second message lifts only that
    // one, so their own mute shows.
    await hear({ eventType: 17, muteState: 'muted', globalMute: true })
    await pass(300)
    expect([count('.typing'), element.textContent]).toEqual([0, expect.stringContaining('全体禁言中')])
    await hear({ eventType: 17, globalMute: false })
    expect(element.textContent).toContain('您已被禁言')
  })

  it('leaves the anchor their word when everybody is muted', async () => {
    const { hear, sockets } = await enter({ record: AS_ANCHOR })
    await hear({ eventType: 17, globalMute: true })
    await say('好', '发言')
    expect(sockets[0]?.sent.at(-1)?.content).toBe('好')
  })

  it('shows an equal hint anew', async () => {
    const { hear, element } = await enter()
    await hear({ eventType: 11, content: '欢迎' })
    const first = element.querySelector('.tip')
    await hear({ eventType: 11, content: '欢迎' })
    // Compares the elements, not their text: an equal hint has to be a new element, not the old
    // one kept in place.
    expect(element.querySelector('.tip')).not.toBe(first)
  })

  // Type 5 ends the live for viewers and type 8 bans the anchor. In the other role each is
  // ignored, so the video stays and no dialog opens.
  it.each([
    [5, {}, '主播已经结束直播'],
    [8, AS_ANCHOR, '禁播理由'],
    [5, AS_ANCHOR, ''],
    [8, {}, ''],
  ] as const)(
    'stops the video on %i only for the role that it is meant for',
    async (eventType, record, told) => {
      const { hear, count, element } = await enter({ record })
      await hear({ eventType, content: '违规' })
      expect([count('video'), count('.modal')]).toEqual(told ? [0, 1] : [1, 0])
      expect(element.textContent).toContain(told)
    },
  )
})

describe('a shared link', () => {
  const answers = {
    '/api/app/config/template': { data: { app: { purpose: 'social_mall' } } },
    '/api/home/conf': { data: { shop: { shop_id: 3 } } },
    '/api/radar/action': {},
  }
  // Counts only reports that were sent with a token, as pairs of type and invite code.
  const visits = (sent: SentRequest[]) =>
    sent.flatMap(({ path, params, headers }) =>
      path === '/api/radar/action' && headers['X-User-Token'] ? [[params.type, params.invite_code]] : [],
    )

  it.each([
    ['viewer', {}, 'player.play', [['live_share', 'AB12']]],
    ['anchor', AS_ANCHOR, 'pusher.start', []],
  ])('knows a visitor who has logged in on the way as the %s', async (_, record, command, credited) => {
    const { services, sent, asked, setShown } = await enter({ token: '', record, answers })
    services.store.followLink({ invite_code: 'AB12' })
    await pass(3000)
    setShown(false)
    services.token.set('t')
    services.store.userInfo = { info: { user_id: ME, nickname: '我' } } as never
    // Emptied in place, since the fake views go on writing to this same array. What follows is
    // only what the return after the login has set off.
    asked.length = 0
    setShown(true)
    await pass(1500)
    expect(asked).toContain(command)
    // The viewer's visit is credited to the inviter once, after the login. An anchor who comes to
    // their own live through a link credits nobody.
    expect(visits(sent).filter(([type]) => type !== 'shop')).toEqual(credited)
  })

  it.each([
    ['the playback of a live that has ended', { code: 2, data: { pdId: 9 } }, true],
    ['no other room', { data: RECORD }, false],
  ])('is followed to %s', async (_, answer, goesOn) => {
    const { services, unmount } = await enter({ answers: { ...answers, '/api/live/detail': answer } })
    services.store.followLink({ invite_code: 'AB12' })
    unmount()
    // Read after the page has gone: the flag is true only where the refusal led on to a playback,
    // so that the link can be followed there too.
    expect(services.store.queryVal?._firstData).toBe(goesOn)
  })
})

it("plays a recording on after a login, and shows the anchor's others", async () => {
  const { services, asked, setShown } = await enter({
    token: '',
    query: 'pbId=5',
    record: { videoUrl: 'v' },
    answers: { '/api/live/home/info': { data: { playback: [{ id: 6, roomTitle: '上一场' }] } } },
  })
  await pass(3000)
  await tapText('观看')
  expect(document.body.textContent).toContain('登录后可查看回放')
  setShown(false)
  services.token.set('t')
  setShown(true)
  await pass(1500)
  // The recording starts once for the visitor and once more after the login, with no other command
  // in between.
  expect(asked).toEqual(['player.play', 'player.play'])
  expect(document.body.textContent).toContain('上一场')
})

describe('a live whose picture breaks off', () => {
  const tell = (element: Element, event: string) =>
    element.querySelector('video')?.dispatchEvent(new Event(event))

  it('says so until it is back', async () => {
    const { element } = await enter()
    tell(element, 'error')
    await pass()
    expect(element.textContent).toContain('画面加载失败')
    tell(element, 'loadedmetadata')
    await pass()
    expect(element.textContent).not.toContain('画面加载失败')
  })

  it.each([false, true])('goes on after a look at another page, also during that: %s', async (isLost) => {
    const { asked, element, setShown } = await enter()
    await pass(3000)
    asked.length = 0
    setShown(false)
    if (isLost) tell(element, 'error')
    setShown(true)
    await pass(1500)
    // An error while the page is hidden must not add a start of its own to the one on return: one
    // `play` in both cases.
    expect(asked).toEqual(['player.play'])
  })

  it.each([
    ['a visitor learns', '', true],
    ['whoever has a socket asks nothing', 't', false],
  ])('may have ended: %s', async (_, token, isAsked) => {
    let answer: object = { data: RECORD }
    const { element, sentTo } = await enter({ token, answers: { '/api/live/detail': () => answer } })
    answer = { code: 2, msg: '直播已结束' }
    // The picture seems to recover at once, yet the doubt must stay. A visitor's page asks for the
    // record again between 7 and 17 s later; with a token it leaves that to the socket, so the
    // request on entry remains the only one.
    tell(element, 'error')
    // Some servers go on showing the last seconds.
    tell(element, 'loadedmetadata')
    await pass(7000)
    expect(sentTo('/api/live/detail')).toHaveLength(1)
    await pass(10_000)
    expect(sentTo('/api/live/detail')).toHaveLength(isAsked ? 2 : 1)
    expect(document.body.textContent?.includes('主播已经结束直播')).toBe(isAsked)
  })
})

// Both have the encoder flag stored, but only the anchor's own picture is muted, so the flag
// counts only together with the role.
it.each([
  ['an anchor with an encoder', AS_ANCHOR, true],
  ['a viewer', {}, false],
])('%s hears no echo of what they say', async (_, record, isMuted) => {
  const { element } = await enter({ record, stored: { liveIsObs: 1 } })
  expect(element.querySelector('video')?.muted).toBe(isMuted)
})

it('says that it has reloaded only when it has', async () => {
  let answer: object = { code: 1, msg: '开小差了' }
  const { feedback } = await enter({ answers: { '/api/live/detail': () => answer } })
  await tapText('重新加载')
  expect(feedback.toast).not.toHaveBeenCalledWith('刷新成功')
  answer = { data: RECORD }
  await tapText('重新加载')
  expect(feedback.toast).toHaveBeenCalledWith('刷新成功')
})

// The ways are pixels to the left, added up from a start at 300: 101 ends at 199. The swipe has to
// exceed 100, so 100 does nothing, 101 clears, -100 leaves it cleared and -101 brings everything
// back. An anchor's screen isn't cleared at all.
it.each([
  [{}, [100, 101, -100, -101], [0, 1, 1, 0]],
  [AS_ANCHOR, [300], [0]],
])('clears the screen of %j after swipes of %j: %j', async (record, ways, cleared) => {
  const { element, count } = await enter({ record })
  const touch = (type: string, fingers: object) =>
    element.querySelector('.room')?.dispatchEvent(Object.assign(new Event(type), fingers))
  for (const [at, way] of ways.entries()) {
    touch('touchstart', { touches: [{ clientX: 300 }] })
    touch('touchend', { changedTouches: [{ clientX: 300 - way }] })
    await pass()
    expect(count('.room-bottom.cleared')).toBe(cleared[at])
  }
})

it('sells its goods in the shop that they belong to', async () => {
  const { hear, pages } = await enter()
  await hear({ eventType: 0, goodsId: 5, shopId: 30, goodsName: '面霜' })
  await tapText('面霜')
  await pass(300)
  // The shop is the one named by the goods, 30, and the pattern leaves open which parameters
  // follow.
  const address = expect.stringMatching(/^\/pages\/goods\/detail\?goods_id=5&shop_id=30&/)
  expect(pages.navigateTo).toHaveBeenCalledWith(address)
})

it("stays in the room when goods are bought in the company's mini program", async () => {
  const { hear, services, feedback, pages } = await enter()
  vi.spyOn(services.store, 'mine', 'get').mockReturnValue({ live: { goWrapAppId: 'wx1' } } as never)
  await hear({ eventType: 0, goodsId: 5, goodsName: '面霜' })
  await tapText('面霜')
  await pass(300)
  expect(feedback.toast).toHaveBeenCalledWith('请在小程序打开')
  expect(pages.navigateTo).not.toHaveBeenCalled()
})

it('lets the slider go after a drag that ends where it began', async () => {
  const { element, asked } = await enter({ record: { videoUrl: 'v' }, query: 'pbId=5' })
  element.querySelector('video')?.dispatchEvent(Object.assign(new Event('loadedmetadata'), { duration: 20 }))
  const slider = element.querySelector('.slider')
  // An `input` without a `change` is a drag that ends at its starting value. The release of the
  // finger must then finish it and seek, exactly once.
  slider?.dispatchEvent(new Event('input'))
  slider?.dispatchEvent(Object.assign(new Event('touchend'), { changedTouches: [] }))
  expect(asked).toEqual(['player.seek'])
})

// A link with a `pbId` is a playback even if it names a room as well, so the way back isn't marked
// as live.
it.each([
  ['roomId=12', '&live=1'],
  ['roomId=12&pbId=5', ''],
])("lets the anchor's page lead back to %s only if that is the live", async (query, more) => {
  const { pages } = await enter({ query, answers: { '/api/live/home/info': { data: {} } } })
  for (const text of ['观看', '主页']) await tapText(text)
  expect(pages.navigateTo).toHaveBeenCalledWith(`/pages_sub/live/user?id=${OTHER}${more}`)
})

it('keeps an id from the link inside its path', async () => {
  // Reading the link turns the id into `../../user`. Put into the path as it is, it would lead to
  // `/api/live/user`, so it has to be encoded again.
  const { sent } = await enter({ query: 'pbId=..%2F..%2Fuser' })
  await tapText('点赞')
  expect(sent.at(-1)?.path).toBe('/api/live/playback/liked/..%2F..%2Fuser')
})

describe('closing', () => {
  // The duration is in seconds and the amount in hundredths: 90000 s are 25 hours, shown as 01天
  // 01:00:00, and 1250 becomes 12.5.
  const STATS = { data: { duration: 90_000, amtTotal: 1250 } }

  const OVER = { code: 2, msg: '直播已结束' }
  const ON_AIR = { data: { ...RECORD, ...AS_ANCHOR } }

  // Closes the live through the page's buttons. `later` is what the server says of the live by
  // then, `stop` how it answers the request to end it. The goods panel is opened first, so that a
  // test can check that it doesn't outlast the live.
  async function close(stop: object, later: object = ON_AIR) {
    let answer: object = ON_AIR
    const entered = await enter({
      record: AS_ANCHOR,
      answers: {
        '/api/live/detail': () => answer,
        '/api/live/statistics/liveData': STATS,
        '/api/live/stop': stop,
      },
    })
    await tapText('商品')
    answer = later
    await tapText('返回')
    await tapText('关闭直播')
    return entered
  }

  // The page asks for the record before it stops anything. Only a clear answer that the live is
  // over keeps it from sending the stop; a busy or silent server doesn't. The statistics are shown
  // in all four cases.
  it.each<[string, object, number]>([
    ['over', OVER, 0],
    ['on air', ON_AIR, 1],
    ['busy', { code: 1, msg: '系统繁忙' }, 1],
    ['unreachable', new HttpFailure('timeout'), 1],
  ])('ends a live that is %s, but never the next one', async (_, later, stops) => {
    const { element, count, sentTo } = await close({}, later)
    expect(sentTo('/api/live/stop')).toHaveLength(stops)
    expect([element.textContent, count('video')]).toEqual([expect.stringMatching(/01天 01:00:00.*12\.5/), 0])
    expect(document.body.textContent).not.toContain('预售货架')
  })

  it('leaves the next live of an anchor alone, which runs on another phone by now', async () => {
    let answer: object = { data: { ...RECORD, ...AS_ANCHOR } }
    const { element, sockets, setShown, sentTo } = await enter({
      record: AS_ANCHOR,
      answers: { '/api/live/detail': () => answer, '/api/live/statistics/liveData': STATS },
    })
    sockets[0]?.onOpen()
    await pass(3000)
    answer = { code: 2, msg: '直播已结束' }
    setShown(false)
    setShown(true)
    await pass(100)
    await tapText('确定')
    expect(element.textContent).toContain('01:00:00')
    // The live was found closed on return, so confirming leads to the statistics without a stop,
    // which would hit the live on the other phone.
    expect(sentTo('/api/live/stop')).toHaveLength(0)
  })

  it.each([
    ['refused', { code: 1, msg: '系统繁忙' }],
    ['not answered', new HttpFailure('network')],
  ])('stays in a live whose end is %s, and offers to close it again', async (_, stop) => {
    const { element, count, sentTo } = await close(stop)
    // As the server hasn't confirmed the end, the video stays and the button offers another try,
    // which sends a second stop.
    expect([element.textContent, count('video')]).toEqual([expect.stringContaining('直播未能关闭'), 1])
    await tapText('重新关闭')
    expect(sentTo('/api/live/stop')).toHaveLength(2)
  })

  // The number is how often the page is left: not when the anchor stays, once when an encoder
  // carries the live on without the page.
  it.each([
    ['继续直播', {}, 0],
    ['退出后台', { liveIsObs: 1 }, 1],
  ])('lets the live go on after "%s"', async (button, stored, leavings) => {
    const { pages, sent } = await enter({ record: AS_ANCHOR, stored })
    await tapText('返回')
    await tapText(button)
    expect(pages.redirectTo).toHaveBeenCalledTimes(leavings)
    expect(sent.map(({ path }) => path)).not.toContain('/api/live/stop')
  })
})

it.each([
  ['roomId=12', 'liveId=1'],
  ['roomId=12&pbId=5', 'pbId=5'],
])('shares %s without empty values', async (query, own) => {
  const { page } = await enter({ query })
  // The clock is faked and stands still here, so `share_time` can be compared to the millisecond.
  // A playback is shared by its `pbId` in place of the `liveId`.
  expect(emit(page, 'onShareAppMessage', { from: 'menu' })?.path).toBe(
    `/pages_sub/live/index?roomId=12&companyId=3&${own}&header=test&share_time=${Date.now()}`,
  )
})
