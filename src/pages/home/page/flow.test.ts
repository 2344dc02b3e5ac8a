/*
 * Checks who sees a block, when it is loaded and which answers it keeps. Most cases go through
 * `openFlow`, which fills a flow with blocks and returns it with the list of requests sent, so
 * that a test can compare what was asked with what is shown. Where the order of answers matters,
 * `slow` holds them back until the test releases them by index. Blocks are changed through
 * `replace`, and loading is usually started by `handleRequest`.
 */
import { describe, expect, it, vi } from 'vitest'
import type { CompanyType } from '@/common/api/home'
import type { PageBlock } from '@/common/api/home/decoration'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { mountSetup } from '../../../../tests/support/mount'
import { type Answers, freshServices, type SentRequest } from '../../../../tests/support/services'
import { getFilter } from './audience'
import type { Block } from './block'
import { useFlow } from './flow'
import { joinPieces } from './goodsBlock'

/**
 * Purpose and shop are set before the flow is made, and the shop's 9 is what later shows up as
 * `shop_id` in the requests. Nothing is loaded by this helper itself. `goodsAt` joins the pieces
 * of a split goods block, so its ids are those of the whole block in the order shown.
 */
function openFlow(blocks: PageBlock[], answers: Answers = {}, purpose: CompanyType = 'social_mall') {
  const { services, sent } = freshServices({ answers, token: 't' })
  services.store.homeConfig = { app: { purpose } }
  services.store.shop = { shop_id: 9 }
  const flow = mountSetup(services, useFlow).made
  flow.replace(blocks)
  const goodsAt = (position: number) => {
    const block = flow.flowConfig[position]
    if (block?.type === 'seckill') return block.list?.map(({ goods_id }) => goods_id)
    return block?.type === 'goods' && joinPieces(block, flow.flowConfig).map(({ goods_id }) => goods_id)
  }
  return { flow, sent, services, goodsAt }
}

/** A server that answers each request when the test says so. */
function slow<Data>() {
  // An index here is the place of a request in the order in which they reached this server,
  // whatever block sent it.
  const waiting: ((answer: { data: Data }) => void)[] = []
  return {
    reply: () => new Promise<{ data: Data }>((resolve) => waiting.push(resolve)),
    async answer(index: number, data: Data) {
      // The request may not have gone out yet when the test wants to answer it.
      await vi.waitFor(() => expect(waiting[index]).toBeDefined())
      waiting[index]?.({ data })
      // Lets the flow take in the answer before the test looks at the result.
      await new Promise((resolve) => setTimeout(resolve))
    },
  }
}

const count = (length: number) => Array.from({ length }, (_, index) => index + 1)
const rows = (...ids: number[]) => ids.map((goods_id) => ({ goods_id }))
/**
 * The request carries the ids as one string, so `11,12` is turned back into the numbers 11 and 12.
 */
const idsOf = ({ params }: SentRequest) => String(params.goodsIds).split(',').map(Number)
/**
 * Answers exactly the goods asked for, under `goodsId`, while `goodsAt` reads `goods_id`: the
 * goods block has to bring the two together.
 */
const echo = (request: SentRequest) => ({ data: idsOf(request).map((goodsId) => ({ goodsId })) })
const chosen = (more: Partial<PageBlock<'goods'>>): PageBlock => ({
  type: 'goods',
  query: { condition: 'ids', ids: count(35) },
  ...more,
})
const ofCategory: PageBlock<'goods'> = { type: 'goods', query: { condition: 'cat_id', cat_id: 4 } }
const strip: PageBlock = { type: 'multi_category', list: [{ id: 1 }, { id: 2, def: 1 }] }
const fillers = (length: number): PageBlock[] => count(length).map(() => ({ type: 'banner' }))

// The id `'4'` matches the category 4, as the types of ids may differ. Category 0 counts as given
// and so refuses id 5, while a viewer without a category is not refused. An empty level list
// leaves the decision to the identity.
it.each([
  [{ level: [2, 3], identity: ['seller'] }, { level: 3 }, true],
  [{ level: [2, 3], identity: ['seller'] }, { level: 1, identity: 'seller' }, false],
  [{ level: [], identity: ['seller'] }, { level: 1, identity: 'seller' }, true],
  [{ identity: ['seller'] }, { level: 0 }, false],
  [{ id: '4' }, { level: 0, categoryId: 4 }, true],
  [{ id: 5 }, { level: 0, categoryId: 0 }, false],
  [{ id: 5 }, { level: 0 }, true],
])('shows %j to %j: %s', (audience, viewer, isShown) => {
  expect(getFilter([audience], viewer).length > 0).toBe(isShown)
})

// Both values are counted from now, so a negative one has passed. A start still ahead hides the
// block, except where the end comes before it, as with 60 and 30. A missing end sets no limit, but
// doesn't show a block before its start.
it.each([
  [60, 3600, false],
  [-10, 3600, true],
  [undefined, -5, false],
  [5, null, false],
  [60, 30, true],
  [undefined, undefined, true],
])('a block timed from %s to %s stays: %s', (startCountDown, endCountDown, stays) => {
  const { flow } = openFlow([{ type: 'banner', isTimingOn: 1, startCountDown, endCountDown }])
  expect(flow.visible.length > 0).toBe(stays)
})

it('shows ten blocks more at each bottom, and loads only those, one at a time', async () => {
  const server = slow<never[]>()
  // Goods blocks stand at positions 0, 1 and 24. The first ten blocks need two requests, the step
  // to twenty needs none, and the last step to 25 brings the third.
  const { flow, sent } = openFlow([ofCategory, ofCategory, ...fillers(22), ofCategory], {
    '/api/goods/list': server.reply,
  })
  const loading = flow.handleRequest()
  // A second request sent before the first is answered would make the length 2 and fail here.
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  await server.answer(0, [])
  await server.answer(1, [])
  await loading
  const reach = () => {
    flow.reachBottom()
    return [flow.visible.length, flow.hasMore]
  }
  expect([reach(), sent.length]).toEqual([[20, true], 2])
  expect(reach()).toEqual([25, false])
  await vi.waitFor(() => expect(sent).toHaveLength(3))
})

it('sticks each bar below those before it', () => {
  const { flow } = openFlow([{ type: 'search' }, { type: 'search', isSticky: 0 }, { type: 'search' }, strip])
  // The second search bar isn't sticky and takes no room. The first and third add 53 each, which
  // puts the strip at 106.
  expect([...flow.stickyTops.values()]).toEqual([0, 53, 106])
})

describe('goods blocks', () => {
  // Two columns with `show_all` split 35 goods into batches of ten, the other `show_all` cases ask
  // for them at once with a `num` of 100, and without `show_all` only the default of eight is
  // asked for.
  it.each([
    [{ col: 2, show_all: 1 }, [10, 10, 10, 5], '10'],
    [{ col: 3, show_all: 1 }, [35], '100'],
    [{ show_all: 1 }, [35], '100'],
    [{ col: 2 }, [8], '8'],
  ] as const)('ask for 35 chosen goods with %j in batches of %j', async (more, batches, num) => {
    const { flow, sent, goodsAt } = openFlow([chosen(more)], { '/api/goods/config/list': echo })
    await flow.handleRequest()
    expect(sent.map((request) => idsOf(request).length)).toEqual(batches)
    expect(sent[0]?.params.num).toBe(num)
    // The pieces must be joined in the order of the ids asked for, without gaps or repeats.
    expect(goodsAt(0)).toEqual(sent.flatMap(idsOf))
  })

  it('neither double nor lose goods when a reload half fails', async () => {
    // No batch starts with 0, so the first load succeeds as a whole and gives the later failures
    // something to fall back on.
    let failing = 0
    const blocks = [chosen({ col: 2, show_all: 1 })]
    const { flow, goodsAt } = openFlow(blocks, {
      '/api/goods/config/list': (request) => (idsOf(request)[0] === failing ? { code: 1 } : echo(request)),
    })
    await flow.handleRequest()
    // The loop assigns the outer variable that the answers read. The batches start at 1, 11, 21
    // and 31, so the first one fails in one round and the second in the next.
    for (failing of [1, 11]) {
      flow.replace(blocks)
      // Two loadings run at once, to show that overlapping calls don't append the same goods
      // twice.
      await Promise.all([flow.handleRequest(), flow.handleRequest()])
      expect(goodsAt(0)).toEqual(count(35))
    }
  })

  it("ask a dealer's pool and stock, and find out whether a category has more", async () => {
    const answers = { '/api/sell/goods/list': { data: rows(1), page: { total: 7 } } }
    const { flow, sent, services } = openFlow(
      [
        { ...ofCategory, num: 6 },
        { ...ofCategory, num: 7 },
      ],
      answers,
      'dealer',
    )
    // The flow isn't told to load here: setting the policy is enough to start it.
    services.warehouse.setPolicy({ policyId: 501 })
    // The total is 7, so a block of six has more and a block of seven doesn't.
    await vi.waitFor(() => expect(flow.visible.map(({ has_more }) => has_more)).toEqual([true, false]))
    expect(sent[0]).toMatchObject({
      params: { is_shows: '0,1', shop_id: '9', cat_id: '4', stock_type: 'local', num: '6', page: '1' },
      headers: { 'x-policy': '501' },
    })

    services.warehouse.setPolicy({ policyId: 502 })
    // The first two requests belong to policy 501. A new policy makes both blocks ask again.
    await vi.waitFor(() =>
      expect(sent.map(({ headers }) => headers['x-policy']).slice(2)).toEqual(['502', '502']),
    )
  })

  it('are not asked again after a failure, until the page is reloaded', async () => {
    const { flow, sent } = openFlow([ofCategory])
    await flow.handleRequest()
    await flow.handleRequest()
    expect(sent).toHaveLength(1)
  })
})

describe('another category', () => {
  it('comes once there is a network', async () => {
    let isOnline = false
    const { flow, goodsAt } = openFlow([strip, ofCategory], {
      '/api/goods/list': () => (isOnline ? { data: rows(1) } : new HttpFailure('network')),
    })
    await flow.changeCategory({ id: 1 })
    expect(platform.feedback.toast).toHaveBeenCalledWith('网络异常')
    isOnline = true
    // Calls each listener registered for network changes, as the platform would when the
    // connection returns.
    for (const [tell] of vi.mocked(platform.device.onNetworkChange).mock.calls) tell('wifi')
    await vi.waitFor(() => expect(goodsAt(1)).toEqual([1]))
  })

  it('keeps two goods until its own come, and no late answer of an earlier one', async () => {
    const server = slow<{ goods_id: number }[]>()
    const { flow, goodsAt } = openFlow([strip, ofCategory], { '/api/goods/list': server.reply })
    flow.handleRequest()
    await server.answer(0, rows(1, 2, 3))
    flow.changeCategory({ id: 1 })
    // Two of the three former goods stay on screen while the new category loads.
    expect(goodsAt(1)).toEqual([1, 2])
    // Lets the request for category 1 go out before category 2 is chosen, so that there is an
    // earlier answer to come late.
    await new Promise((resolve) => setTimeout(resolve))
    flow.changeCategory({ id: 2 })
    // Index 2 is the request for category 2. It is answered before index 1, whose goods must then
    // be dropped.
    await server.answer(2, rows(8))
    await server.answer(1, rows(7))
    expect(goodsAt(1)).toEqual([8])
  })

  // Thirty blocks are shown before the change. It folds them back to the tens that still hold the
  // block after the strip: a strip at 0 needs ten, but at 9 the next block has index 10 and needs
  // twenty.
  it.each([
    [0, 10],
    [9, 20],
    [10, 20],
  ])('with the strip at %s shows %s blocks', (position, shown) => {
    const { flow } = openFlow([...fillers(position), strip, ...fillers(30)])
    flow.reachBottom()
    flow.reachBottom()
    flow.changeCategory({ id: 1 })
    expect(flow.visible).toHaveLength(shown)
  })
})

// The same user with another identity counts as a change, and so does signing out.
it.each([
  [{ info: { user_id: 1 } }, true],
  [{ info: { user_id: 2 } }, false],
  [{ info: { user_id: 1 }, identity: 'seller' }, false],
  [null, false],
] as const)('a feed that was loaded for user 1 is as good for %j: %s', (userInfo, isLoaded) => {
  const { flow, services } = openFlow([{ type: 'unity' }])
  // The user is set before the blocks are marked, because a change of user can take the mark away.
  services.store.userInfo = { info: { user_id: 1 } } as never
  for (const block of flow.visible) block._hasload = true
  services.store.userInfo = userInfo as never
  expect(flow.visible[0]?._hasload).toBe(isLoaded)
})

const hub = (...types: ('community' | 'dynamics')[]): PageBlock[] => [
  { type: 'unity', tabs: types.map((type) => ({ type })) },
]

// The first row is the case that goes on, and each other row changes one thing in it: the tabs,
// the shop or the renewal in place. 9 is the shop that `openFlow` sets.
it.each<[string, PageBlock[], boolean, number, boolean]>([
  ['its page is renewed in place', hub('community'), true, 9, true],
  ['it has other tabs by now', hub('dynamics'), true, 9, false],
  ['its user has moved to another shop', hub('community'), true, 5, false],
  ['its page is pulled down', hub('community'), false, 9, false],
])('knows whether a feed goes on where it was read: %s', (_, blocks, inPlace, shop_id, goesOn) => {
  const { flow, services } = openFlow(hub('community'))
  for (const block of flow.visible) block._hasload = true
  services.store.shop = { shop_id }
  flow.replace(blocks, inPlace)
  expect(flow.visible[0]?._hasload).toBe(goesOn)
})

it('a flash sale opens on the running slot, and shows the goods of the slot tapped last', async () => {
  const server = slow<{ goods_id: number }[]>()
  const { flow, sent, goodsAt } = openFlow([{ type: 'seckill', canSelectGoods: 1, ids: [3, 4] }], {
    '/api/seckill/time': { data: [{ id: 5 }, { id: 7, present: true }] },
    '/api/seckill/goods': server.reply,
  })
  flow.handleRequest()
  await server.answer(0, rows(70))
  // Slot 7 opens although 5 comes first, because 7 is `present`.
  expect(sent[1]?.params).toMatchObject({ id: '7', goodsId: '3,4', shop_id: '9' })
  // Index 0 was the opening load, so these taps are requests 1 and 2. The later tap is answered
  // first, and the late goods of slot 7 must not replace the 50.
  flow.changeSeckillGoods(0, 7)
  flow.changeSeckillGoods(0, 5)
  await server.answer(2, rows(50))
  await server.answer(1, rows(70))
  expect(goodsAt(0)).toEqual([50])
})

it.each([
  [0, []],
  [1, ['/api/user/agent/summary', '/api/agent/user/stat']],
])('the figures of an agent with activated %s come from %j', async (activated, paths) => {
  const { flow, sent, services } = openFlow([], {}, 'dealer')
  services.warehouse.setAgent({ activated })
  // The blocks are put in after the agent is set, as `prepare` gives them a `list` only for an
  // activated agent.
  flow.replace([{ type: 'team_data' }, { type: 'performance' }])
  await flow.handleRequest()
  expect(sent.map(({ path }) => path)).toEqual(paths)
})

it('an agent whose record comes late finds the cards of their figures, and none that the server doesn’t have', async () => {
  const answers = { '/api/user/agent/summary': { data: null }, '/api/agent/user/stat': { data: {} } }
  const { flow, sent, services } = openFlow(
    [{ type: 'team_data' }, { type: 'performance' }],
    answers,
    'dealer',
  )
  const cards = () => flow.visible.map((block) => 'list' in block && !!block.list)
  await flow.handleRequest()
  // Without an agent the cards have no `list`, and loading sends nothing for them.
  expect([cards(), sent.length]).toEqual([[false, false], 0])
  services.warehouse.setAgent({ activated: 1 })
  for (const _ of [1, 2]) await flow.loadMissing()
  // Null takes the first card away, while an empty object is enough to keep the second. Both calls
  // of `loadMissing` together send two requests.
  expect([cards(), sent.length]).toEqual([[false, true], 2])
})

it('figures that take the place of others aren’t taken for loaded', async () => {
  const answers = { '/api/user/agent/summary': { data: {} }, '/api/agent/user/stat': { data: {} } }
  const { flow, services } = openFlow([], answers, 'dealer')
  services.warehouse.setAgent({ activated: 1 })
  flow.replace([{ type: 'team_data' }, { type: 'performance' }])
  await flow.handleRequest()
  flow.replace([{ type: 'performance' }, { type: 'performance' }])
  // At position 0 the type has changed, so the new card starts unloaded. At position 1 type and
  // position are the same, and the time of its load is kept.
  expect(flow.visible.map(({ _since }) => _since > 0)).toEqual([false, true])
})

it('a newly chosen period shows no figures of another one, and outlasts a reload', async () => {
  const { flow, sent, services } = openFlow([], { '/api/agent/user/stat': { data: {} } }, 'dealer')
  services.warehouse.setAgent({ activated: 1 })
  const card = () => flow.visible.find((block) => block.type === 'performance')
  const load = () => {
    flow.replace([{ type: 'performance' }])
    return flow.handleRequest()
  }
  await load()
  expect(card()?._since).toBeGreaterThan(0)
  flow.getNewStat('recent_30', card() as Block<'performance'>)
  // Checked before the answer can arrive: the old figures stop counting as loaded at once.
  expect(card()).toMatchObject({ period: 'recent_30', _since: 0 })
  await load()
  // The default `fix_1` asks for day 1. The choice asks for 30, and so does the reload, because
  // `prepare` takes the period over from the block before.
  expect(sent.map(({ params }) => params.day)).toEqual(['1', '30', '30'])
})

it('asks a path for the badges of all blocks once, and anew when the page is shown again', async () => {
  const { flow, sent } = openFlow(count(25).map(() => ({ type: 'lnk', list: [{}] })))
  const refreshAll = () => {
    // Ten blocks are visible at first and twenty after the bottom is reached, and all of them ask
    // for the same path.
    for (const block of flow.visible)
      flow.refresh(block, { getPnData: (ask) => void ask('/api/user/profile') })
    return new Promise((resolve) => setTimeout(resolve))
  }
  flow.handleRequest()
  await refreshAll()
  flow.reachBottom()
  await refreshAll()
  expect(sent).toHaveLength(1)
  // A new loading of the page forgets the shared answer, so the same twenty blocks cause one more
  // request.
  flow.handleRequest()
  await refreshAll()
  expect(sent).toHaveLength(2)
})
