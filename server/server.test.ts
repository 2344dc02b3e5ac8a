// @vitest-environment node
import { createHash } from 'node:crypto'
import { createServer as createHttp, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { areas } from './areas'
import { type Endpoint, flag, id, json, listOf, oneOf, paged, paging, text } from './endpoint'
import { createServer } from './server'

/**
 * The test's own endpoints stand beside the real ones, so that signatures and rules can be tried
 * without the effects of a real call.
 */
const endpoints: Record<string, Endpoint> = {
  ...areas,
  'POST /api/test/code': { login: 'optional', signed: ['phone', 'salt', 'timestamp'], answer: () => 'sent' },
  'POST /api/test/rules': {
    login: 'optional',
    params: { id: id(), name: text(/^\S+$/), on: flag(), kind: oneOf('a', 'b'), list: json(), ...paging },
    // The rule `json()` doesn't say what the list holds, hence the cast. `paged` then cuts the
    // asked page out of it.
    answer: ({ params }) => paged(params.list as number[], params),
  },
  'POST /api/test/list': { params: { body: listOf(id()) }, answer: ({ params }) => params.body },
}

let http: Server
let url = ''

beforeAll(async () => {
  http = createHttp(createServer({ salt: 'pepper', endpoints }))
  // Port 0 lets the system choose a free one. It is known only once the server listens, so the
  // address is read after this.
  await new Promise<void>((resolve) => http.listen(0, '127.0.0.1', resolve))
  url = `http://127.0.0.1:${(http.address() as AddressInfo).port}`
})
afterAll(() => http.close())

interface Asked {
  headers?: Record<string, string>
  body?: BodyInit
  world?: string
}

/**
 * Asks as a logged-in user of the mall unless told otherwise: headers that are given replace the
 * known ones. The result holds the HTTP status beside the fields of the JSON answer, whose `code`
 * is a separate thing.
 */
async function ask(call: string, { headers, body, world = 'one' }: Asked = {}) {
  const [method, path] = call.split(' ')
  const known = { 'x-platform': 'velmora-mall', 'x-user-token': 'dev-login', cookie: `world=${world}` }
  const answer = await fetch(`${url}${path}`, { method, headers: { ...known, ...headers }, body })
  return { status: answer.status, ...(await answer.json()) }
}

/**
 * As `URLSearchParams`, the body makes `fetch` set the content type of a form by itself.
 */
const form = (fields: Record<string, string>) => new URLSearchParams(fields)

test('a call needs a known platform, a login and a known path', async () => {
  const profile = 'GET /api/user/profile'
  expect(await ask(profile)).toMatchObject({ code: 0, data: { info: { user_id: 1001 } } })
  expect(await ask(profile, { headers: { 'x-user-token': 'guess' } })).toMatchObject({
    code: -23,
    data: null,
  })
  expect(await ask(profile, { headers: { 'x-platform': 'guess' } })).toMatchObject({ code: -60 })
  expect(await ask(profile, { headers: { 'x-policy': 'undefined' } })).toMatchObject({ code: 404 })
  // The path is known for GET only. Here the HTTP status itself is 404, while the calls above are
  // checked by the `code` in the answer.
  expect(await ask('POST /api/user/profile')).toMatchObject({ status: 404 })
})

test('a signed call needs the right signature of the moment', async () => {
  const send = (timestamp: number, salt = 'pepper', phone = '13800138001') => {
    // The signature is made for the number ending in 1, whatever phone is sent. Another `phone` in
    // the body therefore no longer fits it, as if the call had been changed on its way.
    const sign = createHash('md5')
      .update(`phone=13800138001&salt=${salt}&timestamp=${timestamp}`)
      .digest('hex')
    return ask('POST /api/test/code', { headers: { sign, timestamp: `${timestamp}` }, body: form({ phone }) })
  }
  expect(await send(Date.now())).toMatchObject({ code: 0 })
  expect(await send(Date.now(), 'salt')).toMatchObject({ code: 403 })
  expect(await send(Date.now(), 'pepper', '13800138002')).toMatchObject({ code: 403 })
  // The signature itself is right here, but its moment is an hour ago.
  expect(await send(Date.now() - 3_600_000)).toMatchObject({ code: 403 })
  expect(await ask('POST /api/test/code', { body: form({ phone: '13800138001' }) })).toMatchObject({
    code: 403,
  })
})

test('parameters are checked by their rules', async () => {
  const good = { id: '7', name: 'x', on: '1', kind: 'a', list: '[1,2,3]', num: '2' }
  // Each wrong set changes one field of a good one, so a refusal can only come from that field's
  // rule.
  const send = (change: Record<string, string>) =>
    ask('POST /api/test/rules', { body: form({ ...good, ...change }) })
  // With `num` 2 and no page given, the first two of the three entries come back, while `total`
  // still counts all three.
  expect(await send({})).toMatchObject({ code: 0, data: [1, 2], page: { total: 3 } })
  const wrongs: Record<string, string>[] = [
    { id: '' },
    { id: '-1' },
    { name: 'a b' },
    { on: 'yes' },
    { kind: 'c' },
    { list: '[' },
    { page: '0' },
  ]
  for (const wrong of wrongs)
    expect(await send(wrong), JSON.stringify(wrong)).toMatchObject({ code: 400, data: null })
  const headers = { 'content-type': 'application/json' }
  // Broken JSON must be answered like any other wrong parameter, not end as a failure of the
  // server.
  expect(await ask('POST /api/test/rules', { headers, body: '{' })).toMatchObject({ code: 400 })
})

test('a JSON body may be a bare list', async () => {
  const send = (body: string) =>
    ask('POST /api/test/list', { headers: { 'content-type': 'application/json' }, body })
  expect(await send('[3,"4"]')).toMatchObject({ code: 0, data: [3, 4] })
  // The last two could pass for lists if one only went through their entries: the object has the
  // key 0, and the text "34" falls into the digits 3 and 4.
  for (const wrong of ['[3,"x"]', '{"0":3}', '"34"'])
    expect(await send(wrong), wrong).toMatchObject({ code: 400 })
})

test('an uploaded picture is kept, for its own world, and one that would run is refused', async () => {
  const upload = (type: string) => {
    // No content type is set for this body, because `fetch` must write it together with the
    // boundary between the parts.
    const body = new FormData()
    body.append('file', new Blob(['picture'], { type }), 'a')
    return ask('POST /api/cgi/file/upload', { body })
  }
  const { data } = await upload('image/png')
  // The picture is read by the address from the answer, with the cookie of a world but no login.
  const read = async (world: string) => fetch(data.url, { headers: { cookie: `world=${world}` } })
  expect(await (await read('one')).text()).toBe('picture')
  expect((await read('two')).status).toBe(404)
  // An SVG can carry scripts, which a browser would run if it opened the file from this server.
  expect(await upload('image/svg+xml')).toMatchObject({ code: 400 })
})

test('what a user changes stays, in this world alone, until it is reset', async () => {
  const inviter = async (world: string) =>
    (await ask('GET /api/user/profile', { world })).data.info.invitor_user_id
  await ask('POST /api/vip/invite_code', { body: form({ invite_code: 'YX1004' }) })
  // Both worlds began with inviter 1000, so the second one shows that the change did not spread.
  expect([await inviter('one'), await inviter('two')]).toEqual([1004, 1000])
  // The reset goes to world "one", the default of `ask`. It also drops whatever the earlier tests
  // left there.
  await ask('POST /dev/reset')
  expect(await inviter('one')).toBe(1000)
})

test('a user has one default address at most, and none of the others are theirs', async () => {
  // Without a user the token of `ask` stays, else it names the user, as `dev-login-1004` does. A
  // world of its own keeps these addresses apart from the other tests.
  const call = (path: string, fields: Record<string, string>, user = '') =>
    ask(`POST /api/user/address/${path}`, {
      headers: user ? { 'x-user-token': `dev-login-${user}` } : {},
      body: form(fields),
      world: 'addresses',
    })
  const list = async () => (await ask('GET /api/user/address/list', { world: 'addresses' })).data
  const [home] = await list()
  const place = {
    name: '王先生',
    province: '上海市',
    city: '上海市',
    county: '徐汇区',
    detail: '漕溪北路88号',
  }

  expect(await call('create', { ...place, phone: '1380013' })).toMatchObject({ code: 400 })
  // The id of an existing address is sent along on purpose. Creating must ignore it and give a new
  // id, or it would overwrite the home address.
  const { data } = await call('create', { ...place, phone: '13800138009', addr_id: String(home.addr_id) })
  expect(data.addr_id).not.toBe(home.addr_id)
  await call('set_default', { addr_id: data.addr_id })
  const defaults = (await list()).filter((address: { default: number }) => address.default)
  // Matching a list also compares its length, so this proves that the former default has lost its
  // mark.
  expect(defaults).toMatchObject([{ addr_id: data.addr_id, name: '王先生' }])
  // To another user the address is answered as not found, just as if it didn't exist.
  expect(await call('remove', { addr_id: data.addr_id }, '1004')).toMatchObject({ code: 404 })
  expect(
    await call('modify', { ...place, phone: '13800138009', addr_id: data.addr_id }, '1004'),
  ).toMatchObject({
    code: 404,
  })
})
