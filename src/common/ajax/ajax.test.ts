/*
 * Drives `$ajax` and `$upload` through freshly built services with answers scripted per path, and
 * checks what was sent, how the deferred ended, which toasts came up and what became of the login
 * and the loading layer. `ask` serves tests of a single request; the others build their services
 * themselves. A scripted answer is a record, a raw status and body, an `HttpFailure` or a function
 * of the sent request. A record that names no `code` or `msg` arrives with 0 and '', as the first
 * success below shows.
 */
import { describe, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { type FreshOptions, freshServices, type SentRequest } from '../../../tests/support/services'
import { objKeyTransfer, serverPath } from '.'
import type { RequestOptions } from './types'

const PATH = '/api/test/list'
const LAPSED = { code: -23, msg: '登录已失效' }
/**
 * Has the same code as `LAPSED` but the app's own text, so comparing with either tells whether the
 * app ended the login or merely passed on the server's refusal.
 */
const LOGIN_NEEDED = { code: -23, msg: '请先登录' }

/** One request: how it ended, and all that was seen of it. */
async function ask(
  answer: NonNullable<FreshOptions['answers']>[typeof PATH],
  options?: RequestOptions,
  fresh: FreshOptions = {},
) {
  // `fresh` is spread after the default token, so an explicit `token: undefined` takes the login
  // away; `answers` comes last and can't be replaced through `fresh`.
  const phone = freshServices({ token: 'mine', ...fresh, answers: { [PATH]: answer } })
  const deferred = phone.services.$ajax(serverPath(PATH), { a: 1 }, options)
  const outcome = await deferred.promise().then(
    (resolved) => ({ resolved }),
    (rejected) => ({ rejected }),
  )
  return { ...phone, outcome, toasts: phone.feedback.toast.mock.calls.map(([text]) => text) }
}

describe('a request', () => {
  it('carries its parameters, the identity of the phone and the login', async () => {
    const { sent } = await ask({ data: [] })
    expect(sent).toMatchObject([
      {
        method: 'GET',
        params: { a: '1' },
        headers: {
          'X-User-Ua': 'model/Test_Phone platform/android version/1.0.0 apptype/app',
          'x-platform': 'test',
          'X-User-Token': 'mine',
        },
      },
    ])
  })

  it.each([
    [{ type: 'post' }, { shopId: '2', 'list[]': 'a&b', tags: '[1,2]', empty: '' }],
    [
      { type: 'POST', isJson: true },
      { shopId: 2, 'list[]': 'a&b', tags: [1, 2], empty: null },
    ],
    [{ transferParam: 'lower' as const }, { shop_id: '2', 'list[]': 'a&b', tags: '[1,2]', empty: '' }],
  ])('writes its parameters as %o asks', async (options, params) => {
    const { services, sent } = freshServices({ token: 'mine', answers: { [PATH]: {} } })
    // As a form, `tags` becomes the text '[1,2]' and null an empty text, while JSON keeps both as
    // they are. With 'lower', `shopId` becomes `shop_id`. `missing` must not turn into a text in
    // any of them; `toEqual` treats an absent key and an undefined one alike.
    const given = { shopId: 2, 'list[]': 'a&b', tags: [1, 2], empty: null, missing: undefined }
    await services.$ajax(serverPath(PATH), given, options).promise()
    expect(sent[0]?.params).toEqual(params)
  })

  it('sends a bare list as its JSON body', async () => {
    const { services, sent } = freshServices({ token: 'mine', answers: { [PATH]: {} } })
    await services
      .$ajax(serverPath(PATH), [{ goods_id: 1 }], { type: 'post', transferParam: 'camel' })
      .promise()
    expect(sent[0]?.params).toEqual({ body: [{ goodsId: 1 }] })
  })

  it.each([
    '1/steal',
    '@evil.example/',
    '.evil.example/',
    '//evil.example',
    '/\\evil.example',
    '/\t/evil.example',
    '',
  ])('takes the login nowhere with the path %j', async (path) => {
    // `$upload` appends the path to the base URL as plain text, so one that doesn't begin as a
    // path could change the host that receives the login. It must be refused before anything is
    // sent.
    const { services, sent } = freshServices({ token: 'mine' })
    await expect(services.$ajax(serverPath(path), {}, { loading: true }).promise()).rejects.toEqual({
      msg: '请稍后重试',
    })
    await expect(services.$upload(serverPath(path), 'local:1').promise()).rejects.toEqual({
      msg: '请稍后重试',
    })
    expect([sent, services.loading.visible]).toEqual([[], false])
  })

  it("names the launch's tenant instead of the build's or the caller's", async () => {
    const { services, sent } = freshServices({ answers: { [PATH]: {} } })
    services.store.queryVal = { header: 'other' } as typeof services.store.queryVal
    const header = { 'x-platform': 'own', sign: 's' }
    await services.$ajax(serverPath(PATH), {}, { noToken: true, header }).promise()
    expect(sent[0]?.headers).toMatchObject({ 'x-platform': 'other', sign: 's' })
  })
})

it.each([
  ['POST that changes something', PATH, { type: 'post' }, true],
  ['POST that reads', '/api/order/preview', { type: 'post' }, false],
  ['GET', PATH, {}, false],
] as const)('behind its loading layer, a %s holds the way back or not', (_, path, options, holdsBack) => {
  const { services } = freshServices({ token: 'mine', answers: { [path]: {} } })
  // Must not be awaited: the layer is up before `$ajax` returns, and the answer would hide it
  // again. `/api/order/preview` is listed as a POST that only reads, hence no holding back.
  services.$ajax(serverPath(path), {}, { ...options, loading: true })
  expect(services.loading).toMatchObject({ mask: true, holdsBack })
})

it('whoever hears that a change was answered finds it counted', async () => {
  const { services } = freshServices({ token: 'mine', answers: { [PATH]: {} } })
  const { changes, $ajax } = services
  const marks = [changes.mark()]
  // Ending the change raises the mark from 0 to 1 before the deferred is resolved. In the reverse
  // order the callback would still read 0, and its listener would later take this change for a new
  // one.
  await $ajax(serverPath(PATH), {}, { type: 'post' })
    .done(() => marks.push(changes.mark()))
    .promise()
  expect(marks).toEqual([0, 1])
})

describe('an answer', () => {
  // Each row holds a title, the answer, the options, the outcome and the toasts. 502 with '<html>'
  // yields no code, so the request ends with '服务异常'; 400 with code 5 is read as if it had come
  // with 200, so the server's own text is shown. Among the digits written as texts, `pay_state`
  // becomes 3 while `order_id` stays '7', since only the listed code fields are converted.
  it.each<[string, Parameters<typeof ask>[0], RequestOptions, object, string[]]>([
    ['of success', { data: 1 }, {}, { resolved: { code: 0, msg: '', data: 1 } }, []],
    [
      'that refuses',
      { code: 5, msg: '库存不足' },
      {},
      { rejected: { code: 5, msg: '库存不足' } },
      ['库存不足'],
    ],
    ['without a reason', { code: 5, msg: '' }, {}, { rejected: { msg: '请稍后重试' } }, ['请稍后重试']],
    [
      'with a code that the caller handles',
      { code: 5, msg: 'x' },
      { code: [5] },
      { rejected: { code: 5 } },
      [],
    ],
    ['that all are wanted of', { code: 100221 }, { returnAll: true }, { resolved: { code: 100221 } }, []],
    ['that fails quietly', { code: 5, msg: 'x' }, { noAlert: true }, { rejected: { msg: 'x' } }, []],
    ['without a body', { status: 200, body: '' }, {}, { rejected: { msg: '请稍后重试' } }, ['请稍后重试']],
    [
      'of a broken server',
      { status: 502, body: '<html>' },
      {},
      { rejected: { msg: '服务异常' } },
      ['服务异常'],
    ],
    [
      'of a framework that refuses by the status',
      { status: 400, body: '{"code":5,"msg":"库存不足"}' },
      {},
      { rejected: { code: 5, msg: '库存不足' } },
      ['库存不足'],
    ],
    [
      'with another status of success',
      { status: 201, body: '{"code":0}' },
      {},
      { resolved: { code: 0 } },
      [],
    ],
    ['that came too late', new HttpFailure('timeout'), {}, { rejected: { msg: '网络超时' } }, ['网络超时']],
    ['that never came', new HttpFailure('network'), {}, { rejected: { msg: '网络异常' } }, ['网络异常']],
    [
      'in the other key case',
      { data: [{ presentGoodsMap: { specId: 1 } }] },
      { transfer: 'lower' },
      { resolved: { data: [{ present_goods_map: { spec_id: 1 } }] } },
      [],
    ],
    [
      'with codes that came as texts',
      { data: [{ pay_state: '3', pay_state_text: '3', order_id: '7', info: { withdrawType: '10' } }] },
      {},
      {
        resolved: {
          data: [{ pay_state: 3, pay_state_text: '3', order_id: '7', info: { withdrawType: 10 } }],
        },
      },
      [],
    ],
  ])('%s', async (_, answer, options, outcome, toasts) => {
    const seen = await ask(answer, { ...options, loading: true })
    expect(seen.outcome).toMatchObject(outcome)
    expect(seen.toasts).toEqual(toasts)
    expect(seen.services.loading.visible).toBe(false)
  })
})

describe('the login of a request', () => {
  it('has lapsed, too, where a proxy says so', async () => {
    // The body is empty, so the status alone must do: for a request that needs a login, 401 is
    // read as code -23 and goes the way of a lapsed login.
    const { outcome, services } = await ask({ status: 401, body: '' })
    expect([outcome, !!services.token.token]).toEqual([{ rejected: LOGIN_NEEDED }, false])
  })

  it('is not waited for without need', async () => {
    const { sent, outcome, toasts } = await ask(LAPSED, { noToken: true })
    expect(sent[0]?.headers).not.toHaveProperty('X-User-Token')
    expect(outcome).toEqual({ rejected: { ...LAPSED, data: null } })
    expect(toasts).toEqual([LAPSED.msg])
  })

  it('is sent where there is one, or missing is no matter', async () => {
    const { sent, outcome } = await ask({}, { canNoToken: true }, { token: undefined })
    expect(sent[0]?.headers).not.toHaveProperty('X-User-Token')
    expect(outcome).toHaveProperty('resolved')
  })

  it('is kept when a request that can do without it is told that it has lapsed', async () => {
    const { sent, outcome, toasts, services, pages } = await ask(LAPSED, { canNoToken: true })
    expect(outcome).toMatchObject({ rejected: LAPSED })
    // Sent once and the token still there: with `canNoToken` a lapse is neither renewed nor
    // allowed to end the login, but toasted like any other refusal.
    expect([sent.length, toasts, services.token.token]).toEqual([1, [LAPSED.msg], 'mine'])
    expect(pages.navigateTo).not.toHaveBeenCalled()
  })

  it('rejects without a word where it is missing', async () => {
    const { sent, outcome, toasts, services } = await ask({}, { loading: '登录中' }, { token: undefined })
    expect(sent).toEqual([])
    expect(outcome).toEqual({ rejected: LOGIN_NEEDED })
    expect(toasts).toEqual([])
    expect(services.loading.visible).toBe(false)
  })

  it('ends once for all whose answers say that it has lapsed', async () => {
    const { services, secrets, pages, feedback } = freshServices({
      token: 'old',
      answers: { [PATH]: LAPSED },
    })
    services.store.setLoginStatus(0)
    const requests = [1, 2, 3].map((n) => services.$ajax(serverPath(PATH), { n }).promise())
    const outcomes = await Promise.allSettled(requests)
    expect(outcomes).toEqual(Array(3).fill({ status: 'rejected', reason: LOGIN_NEEDED }))
    expect(secrets.size).toBe(0)
    expect(pages.navigateTo).toHaveBeenCalledOnce()
    expect(feedback.toast).not.toHaveBeenCalled()
  })

  it('has another code in enterprise chat', async () => {
    const fresh = { config: { isWxwork: true } }
    expect((await ask({ code: -33 }, {}, fresh)).outcome).toEqual({ rejected: LOGIN_NEEDED })
    expect((await ask(LAPSED, {}, fresh)).toasts).toEqual([LAPSED.msg])
  })

  /** The server takes only the login "new"; a renewal gives `renewed`. */
  function renewing(renewed: string) {
    const take = ({ headers }: SentRequest) =>
      headers['X-User-Token'] === 'new' ? { data: 'yours' } : LAPSED
    const phone = freshServices({ token: 'old', answers: { [PATH]: take } })
    const getToken = vi.fn(async (force?: boolean) => (force ? renewed : 'old'))
    phone.services.store.getToken = getToken
    return { ...phone, getToken }
  }

  it('is renewed once for all and the requests are sent again', async () => {
    const { services, sent, getToken } = renewing('new')
    const show = vi.spyOn(services, '$showLoading')
    const options = { loading: true, type: 'post' } as const
    const answers = await Promise.all(
      [1, 2].map((n) => services.$ajax(serverPath(PATH), { n }, options).promise()),
    )
    expect(answers.map(({ data }) => data)).toEqual(['yours', 'yours'])
    expect(sent.map(({ params }) => params.n)).toEqual(['1', '2', '1', '2'])
    // Two requests, yet one plain and one forced call: the first look and the renewal are both
    // shared. The order above shows that both went out with the old login before either was
    // repeated.
    expect(getToken.mock.calls).toEqual([[false], [true]])
    expect(show).toHaveBeenCalledTimes(2)
    expect(services.loading.visible).toBe(false)
  })

  it('is not renewed for ever', async () => {
    const { services, sent } = renewing('also lapsed')
    await expect(services.$ajax(serverPath(PATH)).promise()).rejects.toEqual(LOGIN_NEEDED)
    expect(sent).toHaveLength(2)
  })

  it('survives the late answer to a request of the login before', async () => {
    const phone = freshServices({
      token: 'old',
      answers: {
        [PATH]: ({ headers }) => {
          if (headers['X-User-Token'] === 'new') return { data: 'yours' }
          // The login changes while the request with 'old' is being answered, so the lapse speaks
          // of a token that is no longer current. As this GET only reads, it may be sent again
          // with 'new', which must not be dropped.
          phone.services.token.set('new')
          return LAPSED
        },
      },
    })
    await expect(phone.services.$ajax(serverPath(PATH)).promise()).resolves.toMatchObject({ data: 'yours' })
    expect(phone.services.token.token).toBe('new')
  })

  // Unlike the GET above, these calls change something, the second because it is listed as an
  // exception. Sent again, the change would be made under a login that never asked for it, so the
  // request ends with 409 instead.
  it.each([
    ['POST', PATH, { type: 'post' }],
    ['GET that changes something', '/api/notice/station/clearUnRead', {}],
  ] as const)('never carries out what the login before has asked with a %s', async (_, path, options) => {
    const answers = {
      [path]: () => {
        services.token.set('new')
        return LAPSED
      },
    }
    const { services, sent } = freshServices({ token: 'old', answers })
    await expect(services.$ajax(serverPath(path), {}, options).promise()).rejects.toEqual({
      code: 409,
      msg: '登录状态已变化，请重新操作',
    })
    expect(sent.map(({ headers }) => headers['X-User-Token'])).toEqual(['old'])
    expect(services.token.token).toBe('new')
  })
})

it('drops a repeated request while the first is pending, with its loading layer', async () => {
  let answer = () => {}
  // Holds the answer back until the test calls `answer`. That is an empty function until the
  // request is served, hence the wait for `sent` before calling it.
  const take = () => new Promise<object>((resolve) => (answer = () => resolve({})))
  const { services, sent } = freshServices({ token: 'mine', answers: { [PATH]: take } })
  const change = (num: number) =>
    services.$ajax(serverPath(PATH), { num }, { type: 'post', cancelRequest: true, loading: true })
  const first = change(2)
  const repeated = change(2)
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  answer()
  await first.promise()
  // The repeated call is left unsettled, neither resolved nor rejected, so its callbacks don't
  // run; only its layer is taken down.
  expect(repeated.state()).toBe('notyet')
  expect(services.loading.visible).toBe(false)

  change(2)
  await vi.waitFor(() => expect(sent).toHaveLength(2))
})

it('a server that has broken down tells its reason, and may have done it all the same', async () => {
  const { outcome, toasts } = await ask({ status: 500, body: '{"code":500,"msg":"系统繁忙"}' })
  // The outcome has no `code`: from status 500 up only the text is kept, because a code would mark
  // a plain refusal although the change may have been made.
  expect([outcome, toasts]).toEqual([{ rejected: { msg: '系统繁忙' } }, ['系统繁忙']])
})

describe('abort', () => {
  const never = () => new Promise<object>(() => {})

  it('ends a request in flight without a toast', async () => {
    const { services, feedback } = freshServices({ answers: { [PATH]: never } })
    const request = services.$ajax(serverPath(PATH), {}, { noToken: true })
    // `noToken` leaves no login to wait for, so the request is already on its way here, and as
    // `never` doesn't answer, only the abort can end it.
    request.abort()
    await expect(request.promise()).rejects.toMatchObject({ msg: '网络异常' })
    expect(feedback.toast).not.toHaveBeenCalled()
  })

  it('keeps a request that waits for its login from being sent', async () => {
    const { services, sent, feedback } = freshServices({ token: 'mine', answers: { [PATH]: {} } })
    const request = services.$ajax(serverPath(PATH), {}, { loading: true })
    // The token is still awaited here. The scripted answer would be a success, so the rejection
    // comes from the check made right before sending.
    request.abort()
    await expect(request.promise()).rejects.toMatchObject({ msg: '网络异常' })
    expect([sent, feedback.toast.mock.calls, services.loading.visible]).toEqual([[], [], false])
  })
})

describe('an upload', () => {
  const UPLOAD = '/api/test/upload'

  // Uploads differ from requests: the code '0' counts as success even as a text, a status without
  // a readable code becomes both code and message, and a failed transfer passes on its own text.
  // Of these rows only the 200 without a code is toasted.
  it.each([
    [{ code: '0' as unknown as number, data: { url: 'u' } }, { resolved: { data: { url: 'u' } } }, []],
    [{ status: 413, body: '' }, { rejected: { code: 413, msg: '413' } }, []],
    [{ status: 200, body: 'ok' }, { rejected: { msg: '请稍后重试' } }, ['请稍后重试']],
    [new HttpFailure('network', 'no way'), { rejected: { msg: 'no way' } }, []],
  ])('answered with %o', async (answer, outcome, toasts) => {
    const { services, sent, feedback } = freshServices({ token: 'mine', answers: { [UPLOAD]: answer } })
    const upload = services.$upload(serverPath(UPLOAD), 'local:1', { formData: { kind: 'cover' } }).promise()
    const seen = await upload.then(
      (resolved) => ({ resolved }),
      (rejected) => ({ rejected }),
    )
    expect(seen).toMatchObject(outcome)
    expect(feedback.toast.mock.calls.flat()).toEqual(toasts)
    expect(sent[0]).toMatchObject({ file: 'local:1', params: { kind: 'cover' } })
    expect(sent[0]?.headers).toMatchObject({ 'X-User-Token': 'mine', 'x-platform': 'test' })
  })

  it.each([
    ['missing', undefined, 0],
    ['lapsed', 'old', 1],
  ])('ends as a request does when the login is %s', async (_, token, times) => {
    const { services, sent, feedback } = freshServices({ token, answers: { [UPLOAD]: LAPSED } })
    const upload = services.$upload(serverPath(UPLOAD), 'local:1').promise()
    // An upload isn't repeated after a lapse: with 'old' it is sent once, without a login not at
    // all, and both end in the same silent rejection.
    await expect(upload).rejects.toEqual(LOGIN_NEEDED)
    expect([sent.length, services.token.token, feedback.toast.mock.calls]).toEqual([times, null, []])
  })
})

it('converts keys there and back, but no values', () => {
  const camel = { shopId: 1, list: [{ specSkuId: 'orderNo', _left: null }], SKU1: 2 }
  const snake = { shop_id: 1, list: [{ spec_sku_id: 'orderNo', _left: null }], SKU1: 2 }
  // Keys are converted at any depth, `specSkuId` in the list included, while the value 'orderNo'
  // stays. `_left` and `SKU1` pass both ways unchanged. Without a case the same object comes back,
  // not a copy.
  expect(objKeyTransfer(camel, 'lower')).toEqual(snake)
  expect(objKeyTransfer(snake, 'camel')).toEqual(camel)
  expect(objKeyTransfer(camel)).toBe(camel)
})
