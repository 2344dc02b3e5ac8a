/*
 * Checks the reporting service from the outside: records go in through $report, and the requests
 * that reach the tracking endpoint are read back from the stubbed services. The clock is fake, so
 * time stamps and dwell times are exact and nothing is sent until a test moves the timers. Most
 * cases start from a tenant that collects given areas and end by posting the queue. The last one
 * looks at the elements handed to the viewport observer instead.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import type { CompanyType } from '../api/home'

const ENDPOINT = '/api/v1.0/tracking/endpoint'
const PROFILE = '/api/user/profile'

beforeEach(() => {
  // The expected time strings and the year in the session id follow from this start.
  vi.useFakeTimers({ now: new Date('2024-03-05T10:00+08:00') })
})
afterEach(() => {
  vi.useRealTimers()
})

/** Services of a tenant that collects the given areas. */
function collecting(
  areas: string[],
  { purpose = 'agent' as CompanyType, ...fresh }: FreshOptions & { purpose?: CompanyType } = {},
) {
  // The spread comes last, so a test can replace the empty answer of the endpoint.
  const phone = freshServices({ ...fresh, answers: { [ENDPOINT]: {}, ...fresh.answers } })
  const { store, $report } = phone.services
  // The first two entries must not count, one being switched off and the other meant for another
  // term. With no areas given, the tenant therefore collects nothing, although both name
  // 'radar.*'.
  const moduleControl = [
    { on: false, config: { term: 'client', moduleKey: 'radar.*' } },
    { on: true, config: { term: 'console', moduleKey: 'radar.*' } },
    ...areas.map((area) => ({ on: true, config: { term: 'client', moduleKey: `radar.${area}` } })),
  ]
  store.homeConfig = { templateId: 3, app: { purpose }, config: { moduleControl } }
  store.shop = { shop_id: 5, name: '旗舰店', company: { company_id: 9 } }
  // Returns the bodies of all batches sent so far, not just of the newest one.
  async function post() {
    $report('post')
    await vi.advanceTimersByTimeAsync(0)
    return phone.sent.filter(({ path }) => path === ENDPOINT).map(({ params }) => params)
  }
  return { ...phone, $report, post }
}

describe('the records', () => {
  it('learn their surroundings, their dwell time and what came before', async () => {
    const { $report, post } = collecting(['*'])
    $report('browse', { ct: 'areas', dt: 'customize', action: 'watch', i_val: 0, custom_page_id: 8 })
    // The next record closes the dwell time of this view at 42 seconds. The 5 seconds that pass
    // before the upload must not make it 47.
    vi.advanceTimersByTime(42_000)
    $report('other', { ct: 'goods', dt: 'detail', action: 'click', shop_id: 77 })
    vi.advanceTimersByTime(5_000)
    const [batch] = await post()
    // The first record has no source, as nothing came before it. Its event_id shows 'empty' for
    // the missing et, whereas the same gap reads 'null' in the source of the second record.
    expect(batch?.records).toEqual([
      {
        ct: 'areas',
        dt: 'customize',
        action: 'watch',
        i_val: 42,
        custom_page_id: 8,
        time: '2024-03-05 10:00:00',
        rtm: '2024-03-05 10:00:00',
        lt: 'c',
        at: 'shop',
        shop_id: 5,
        shop_name: '旗舰店',
        shop_template_id: 3,
        event_id: 'c_shop_areas_customize_empty_watch',
      },
      expect.objectContaining({
        shop_id: 77,
        event_id: 'c_shop_goods_detail_empty_click',
        source: 'areas_customize_null',
        custom_source: 'areas_8_null',
      }),
    ])
  })

  it('take their place from the page on top, where it has one', () => {
    const { $report, pages } = collecting([])
    const share = { trackDataType: 'couponTrackType', action: 'click', ct: 'own' }
    expect($report('sharePage', share)).toBeUndefined()
    // The route now has an entry for couponTrackType, and the place found there overrides the
    // record's own ct.
    pages.current.mockReturnValue({ route: 'pages_third/me/coupon_receive' } as never)
    expect($report('sharePage', share)).toMatchObject({ ct: 'areas', dt: 'couponcenter', action: 'click' })
    expect($report('sharePage', share)).not.toHaveProperty('trackDataType')
  })
})

describe('a batch', () => {
  it('holds only what the tenant collects and leaves the rest behind', async () => {
    const { $report, post } = collecting(['goods'])
    $report('other', { ct: 'areas' })
    expect(await post()).toEqual([])
    $report('other', { ct: 'areas' })
    $report('other', { ct: 'goods', goods_id: 1 })
    expect(await post()).toMatchObject([{ records: [{ goods_id: 1 }] }])
    // The count stays at one: neither the goods record already sent nor the areas records left out
    // goes out again.
    expect(await post()).toHaveLength(1)
  })

  it('tells who the user is, but not the login', async () => {
    const profile = { info: { user_id: 7, nickname: '小王', phone: '138', level_name: '金卡' } }
    const { $report, post, services } = collecting(['*'], {
      purpose: 'dealer',
      token: 'secret',
      answers: { [PROFILE]: { data: profile } },
    })
    // The agent's level_name must win over the '金卡' of the profile.
    services.warehouse.setAgent({ level: 2, level_name: '省代' })
    $report('session')
    $report('other', { ct: 'areas' })
    const [batch] = await post()
    expect(batch?.userContent).toMatchObject({
      plat: 'android',
      channel: 'app',
      header_platform: 'test',
      wh: '375*748',
      cver: '1.0.0',
      user_id: 7,
      user_name: '小王',
      agent_level: 2,
      level_name: '省代',
      shop_name: '旗舰店',
      company_id: 9,
      session_id: expect.stringMatching(/^2024/),
    })
    // The whole batch is searched as text, so the token may not turn up in a nested field either.
    expect(JSON.stringify(batch)).not.toContain('secret')
  })

  it('goes out at a logout, after which nobody is named', async () => {
    const { $report, post, services } = collecting(['*'], { token: 't' })
    services.store.changUserInfo({ info: { user_id: 7, nickname: '小王', phone: '138' } })
    $report('other', { ct: 'areas', s_val: 'mine' })
    // Logging out has to send the waiting record while the user is still known. The second record
    // then travels in a batch of its own.
    services.token.logout()
    $report('other', { ct: 'areas' })
    const [last, next] = await post()
    expect(last).toMatchObject({ userContent: { user_id: 7 }, records: [{ s_val: 'mine' }] })
    expect(Object.keys(next?.userContent ?? {})).not.toContain('user_id')
    expect(JSON.stringify(next)).not.toMatch(/小王|138/)
  })

  it('goes as soon as 30 records wait, with the one that comes then', async () => {
    const { $report, sent } = collecting(['*'])
    // Thirty records may wait; the 31st sets off the upload and goes with them, without a call of
    // 'post'.
    for (let n = 1; n <= 31; n++) $report('other', { ct: 'areas', pos: n })
    await vi.advanceTimersByTimeAsync(0)
    expect(sent).toHaveLength(1)
    expect(sent[0]?.params.records).toHaveLength(31)
  })

  it('never opens the login page for a visitor', async () => {
    const { $report, post, pages, services } = collecting(['*'])
    // A visitor's records are still sent, but the request must not lead to the login page.
    services.store.setLoginStatus(0)
    $report('other', { ct: 'areas' })
    expect(await post()).toHaveLength(1)
    expect(pages.navigateTo).not.toHaveBeenCalled()
  })

  it('waits, within bounds, until the tenant collects anything', async () => {
    const { $report, post, services } = collecting([])
    for (let n = 1; n <= 300; n++) $report('other', { ct: 'areas', pos: n })
    // Posting while nothing is collected sends nothing and keeps the queue, so the records can
    // still go once the settings arrive.
    expect(await post()).toEqual([])
    const moduleControl = [{ on: true, config: { term: 'client', moduleKey: 'radar.areas' } }]
    services.store.homeConfig = { config: { moduleControl } }
    const [batch] = await post()
    const records = batch?.records as { pos: number }[]
    expect(records.length).toBeLessThanOrEqual(100)
    // The newest record survives, which shows that the bound drops records from the old end.
    expect(records.at(-1)?.pos).toBe(300)
  })
})

it('watches the first element or all of them', () => {
  const { $report, viewport } = collecting([])
  const self = document.createElement('div')
  self.innerHTML = '<i class="goods" data-track-type="first"></i><i class="goods"></i>'
  const seen = vi.fn()
  $report('expose', { cssSelector: '.goods', self }, seen)
  $report('expose', { cssSelector: '.goods', self, observeAll: true }, seen)
  $report('expose', { cssSelector: '.goods', self: null }, seen)
  // Two calls are expected from three reports, because without a parent element there is nothing
  // to observe.
  expect(viewport.observe.mock.calls.map(([elements, threshold]) => [elements.length, threshold])).toEqual([
    [1, 0.5],
    [2, 0.5],
  ])
  // Plays the observer's part: the third argument is the callback, and it must pass on the
  // element's data-track-type.
  viewport.observe.mock.calls[0]?.[2](self.children[0] as Element)
  expect(seen).toHaveBeenCalledExactlyOnceWith('first')
})
