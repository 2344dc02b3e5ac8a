/*
 * Exercises the actions of the root store against stubbed services: uploading pictures, looking up
 * addresses on the map, and the checks made when a page opens. The platform's pickers, HTTP upload
 * and maps are replaced per test, while ordinary requests get prepared answers and are recorded in
 * sent. Timers are fake, so the tests decide when uploads finish and answers are handled. The
 * start-up cases judge the result by the redirects made and the requests sent.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { replacePlatform } from '@/platform'
import { HttpFailure, type HttpUpload } from '@/platform/http'
import type { Maps } from '@/platform/maps'
import { Cancelled, type Pickers } from '@/platform/pickers'
import { freshServices } from '../../../tests/support/services'
import type { HomeConfig } from '../api/home'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

describe('upload', () => {
  // Without a pick of its own, a test gets count files named by their index. The count also sets
  // the upload delays.
  function withPictures(count: number, pick?: Pickers['images']) {
    const fresh = freshServices({ token: 't' })
    const files = Array.from({ length: count }, (_, at) => ({ path: `${at}`, size: 1, name: `${at}` }))
    const images = vi.fn(pick ?? (async () => files))
    // Counts the uploads under way and the highest number reached at once.
    const running = { now: 0, most: 0 }
    const upload = vi.fn(async ({ filePath }: HttpUpload) => {
      running.most = Math.max(running.most, ++running.now)
      // The later a picture was picked, the sooner it is sent.
      await new Promise((done) => setTimeout(done, (count - Number(filePath)) * 2))
      running.now--
      // The name 'lost' is no number, so its timer has no delay and this failure comes before the
      // other pictures are through.
      if (filePath === 'lost') throw new HttpFailure('network')
      return { status: 200, body: JSON.stringify({ code: 0, msg: '', data: { url: `url${filePath}` } }) }
    })
    // Has to follow freshServices, whose HTTP stub is kept except for the upload.
    replacePlatform({
      http: { ...fresh.platform.http, upload },
      pickers: { images } as unknown as Pickers,
    })
    return { ...fresh, images, upload, running }
  }

  it('gives the results in the order of picking, four at a time', async () => {
    // The picker hands over nine files although eight are asked for, so the surplus one must be
    // dropped.
    const { services, running } = withPictures(9)
    const { store, loading } = services
    const sent = store.upload({
      param: { count: 8 },
      // Putting the loading title into the result proves that the notice was still showing when fn
      // ran.
      fn: ({ data }) => `${loading.title}${data.url}`,
    })
    await vi.advanceTimersByTimeAsync(100)
    // Among the first four, picture 0 takes 18 ms and picture 3 takes 12 ms, so an order by
    // completion would differ from this one.
    expect(await sent).toEqual(Array.from({ length: 8 }, (_, at) => `图片上传中……url${at}`))
    expect(running.most).toBe(4)
    expect(loading.visible).toBe(false)
  })

  it('fails as a whole when one picture is lost', async () => {
    const picked = ['0', 'lost', '2'].map((path) => ({ path, size: 1, name: path }))
    const { services, upload, feedback } = withPictures(3, async () => picked)
    const failed = vi.fn()
    // The handler is attached before the timers move, so the rejection does not go unhandled.
    services.store.upload({ param: { count: 3 } }).catch(failed)
    await vi.advanceTimersByTimeAsync(100)
    // The caller gets no reason, since the user has already been told by the toast.
    expect(failed).toHaveBeenCalledExactlyOnceWith(undefined)
    // The two good pictures are sent as well; the loss does not keep them from being tried.
    expect(upload).toHaveBeenCalledTimes(3)
    expect(feedback.toast).toHaveBeenCalledWith('部分图片上传失败，请检查后重试')
    expect(services.loading.visible).toBe(false)
  })

  it('opens no picker for no pictures, and settles nothing when the user leaves it', async () => {
    const { services, images } = withPictures(1, async () => Promise.reject(new Cancelled()))
    expect(await services.store.upload({ param: { count: 0 } })).toEqual([])
    expect(images).not.toHaveBeenCalled()
    const after = vi.fn()
    // The same spy takes both outcomes. It must stay uncalled, because leaving the picker keeps
    // the promise pending.
    services.store.upload().then(after, after)
    await vi.advanceTimersByTimeAsync(0)
    expect(images).toHaveBeenCalledOnce()
    expect(after).not.toHaveBeenCalled()
    expect(services.loading.visible).toBe(false)
  })
})

describe('the map lookups', () => {
  // The address repeats province, city and district; the lookup has to cut them off, leaving
  // '文三路1号' as the detail.
  const place = {
    address: '浙江省杭州市西湖区文三路1号',
    pname: '浙江省',
    cityname: '杭州市',
    adname: '西湖区',
  }
  // A function, because getGeo writes into the record it is given and the cases must not share
  // one.
  const address = () => ({ city: '杭州市', county: '西湖区', detail: '文三路1号' })

  function withMap(geocode: () => Promise<{ geocodes: { location: string }[] }>) {
    const { services } = freshServices()
    const service = { geocode: vi.fn(geocode), nearby: vi.fn(async () => ({ poisData: [place] })) }
    replacePlatform({ maps: { service: () => service } as unknown as Maps })
    // The lookups depend on these keys; a case below takes them away and expects an empty
    // position.
    services.store.homeConfig = { mine: { agent: { amapKey1: 'a', amapKey2: 'b' } } }
    return { services, service }
  }

  it('finds the position of an address, or says that there is none', async () => {
    const { services, service } = withMap(async () => ({ geocodes: [{ location: '120.1,30.2' }] }))
    const record = address()
    // The very same object comes back, with '120.1,30.2' split into longitude and latitude.
    expect(await services.store.getGeo(record)).toBe(record)
    expect(record).toMatchObject({ longitude: '120.1', latitude: '30.2' })
    expect(service.geocode).toHaveBeenCalledWith({ city: '杭州市', address: '西湖区文三路1号' })
    // The record still holds the position found before, so a failed lookup has to clear it rather
    // than leave it.
    service.geocode.mockRejectedValue(new Error())
    expect(await services.store.getGeo(record)).toMatchObject({ longitude: '', latitude: '' })
    services.store.homeConfig = {}
    expect(await services.store.getGeo(address())).toMatchObject({ longitude: '', latitude: '' })
  })

  it('finds the place at a position', async () => {
    const { services, service } = withMap(async () => ({ geocodes: [] }))
    const found = await services.store.getAddrByLoc({ longitude: 120.1, latitude: 30.2 })
    expect(found).toMatchObject({ longitude: 120.1, detail: '文三路1号', county: '西湖区' })
    expect(services.store.location).toEqual(found)

    // The map service may give an empty array where the type promises a string, and that must not
    // end up in the detail.
    service.nearby.mockResolvedValue({ poisData: [{ ...place, address: [] as unknown as string }] })
    expect((await services.store.getAddrByLoc({ longitude: 120.1, latitude: 30.2 })).detail).toBe('')
  })
})

describe('the start-up checks', () => {
  const AUDIT = '/api/vip/audit/apply/result'
  const CHECK = '/api/user/config/check'
  const audited: HomeConfig = { app: { purpose: 'social_mall' }, config: { vipAudit: { enable: 1 } } }

  // The columns are the case, the token, the server's answer and whether the user is sent to the
  // audit page. Code -23 counts differently by token: a member with a lapsed login stays, a
  // visitor goes. Failures of the network or server move nobody.
  it.each([
    ['an approved member', 't', { data: { state: 1 } }, false],
    ['a waiting member', 't', { data: { state: 0 } }, true],
    ['a member without an application', 't', { code: 4 }, true],
    ['a member whose login has lapsed', 't', { code: -23 }, false],
    ['a visitor', undefined, { code: -23 }, true],
    ['no answer', 't', new HttpFailure('network'), false],
    ['a server that is down', 't', { status: 502, body: '' }, false],
  ])('the audit and %s', async (_, token, answer, leaves) => {
    const { services, pages, sent } = freshServices({ token, answers: { [AUDIT]: answer } })
    services.store.homeConfig = audited
    await services.store.allInHome()
    await vi.waitFor(() => expect(sent).toHaveLength(1))
    // Lets the answer be handled before the redirects are read; otherwise the cases that expect
    // none could pass too early.
    await vi.advanceTimersByTimeAsync(0)
    expect(vi.mocked(pages.redirectTo).mock.calls).toEqual(leaves ? [['/pages_third/examine/index']] : [])
  })

  it('leave an audit alone from which the user has gone to the login', async () => {
    const { services, pages, sent } = freshServices({ answers: { [AUDIT]: { data: null } } })
    const routes = ['pages/index', 'pages_third/examine/index', 'pages/login/index']
    // The login lies on top of the audit page, so the late answer must not redirect from there.
    Object.assign(pages, { entries: routes.map((route) => ({ route })) })
    services.store.homeConfig = audited
    await services.store.allInHome()
    await vi.waitFor(() => expect(sent).toHaveLength(1))
    await vi.advanceTimersByTimeAsync(0)
    expect(pages.redirectTo).not.toHaveBeenCalled()
  })

  it('lets an applicant look around until the next login, where the company allows it', async () => {
    const { services, pages, sent } = freshServices({
      token: 't',
      answers: { [AUDIT]: { data: { state: 0 } } },
    })
    const { store, token } = services
    store.homeConfig = { ...audited, config: { vipAudit: { enable: 1, allowPreview: 1 } } }
    store.lookAround()
    await store.allInHome()
    // A new login ends the permission to look around, so the next check asks the server again.
    token.set('next')
    await store.allInHome()
    await vi.waitFor(() => expect(pages.redirectTo).toHaveBeenCalledOnce())
    store.lookAround()
    // Here the company does not allow previews, and lookAround has no effect.
    store.homeConfig = audited
    await store.allInHome()
    await vi.waitFor(() => expect(pages.redirectTo).toHaveBeenCalledTimes(2))
    // Three checks make two requests: the first was skipped while the applicant was looking
    // around.
    expect(sent).toHaveLength(2)
  })

  it("forwards an agent company's user, except on the login pages", async () => {
    const { services, pages, sent } = freshServices({
      token: 't',
      answers: { [CHECK]: { data: { isForward: 1, url: '/pages_sub/agent/sign' } } },
    })
    const { store } = services
    store.homeConfig = { app: { purpose: 'agent' } }
    store.queryVal = { shopId: 3 } as typeof store.queryVal
    // The login page neither asks nor forwards, so the single request below comes from the goods
    // page.
    await store.allInHome({ path: 'pages_sub/login/frozen' })
    await store.allInHome({ path: 'pages/goods/detail' })
    await vi.waitFor(() => expect(pages.redirectTo).toHaveBeenCalledExactlyOnceWith('/pages_sub/agent/sign'))
    // The shop id goes out as text although the launch query held the number 3.
    expect(sent).toMatchObject([{ path: CHECK, params: { shopId: '3' } }])
  })

  it('hands in what the launch link carried', async () => {
    const { services, sent } = freshServices({ token: 't' })
    const { store } = services
    store.homeConfig = { app: { purpose: 'dealer' } }
    // Percent-encoded JSON, which has to arrive decoded as {"a":1}.
    store.queryVal = { attach: '%7B%22a%22%3A1%7D' } as typeof store.queryVal
    const ref = { initPopupRecommender: vi.fn() }
    await store.allInHome({ ref })
    expect(ref.initPopupRecommender).toHaveBeenCalledOnce()
    await vi.waitFor(() => expect(sent).toHaveLength(1))
    expect(sent[0]?.params).toEqual({ bizType: 'user_extend', scene: 'login_params', attach: '{"a":1}' })
  })
})
