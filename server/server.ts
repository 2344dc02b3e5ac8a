/*
 * Routes HTTP requests by the start of their path: API calls, providers' pages, sites, controls
 * for tests, the map, and media for the rest. A cookie picks the world that a request works on,
 * out of one map that calls and sockets share. An API call is matched to its endpoint, read into a
 * Call, recorded, perhaps spoilt by a fault, checked, and only then answered. A Refusal goes out
 * as an envelope with HTTP status 200, while other errors end in serve as a 500.
 */
import { createHash } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { areas } from './areas'
import { type Area, type Call, type Endpoint, Refusal, toEnvelope } from './endpoint'
import { answerMap, MAP_TILE } from './map'
import { readMedia } from './media'
import { now } from './model/clock'
import { catchUp } from './model/opening'
import { poolOf } from './model/pools'
import { originOf } from './origin'
import { matchName } from './paths'
import { answerProvider, PROVIDERS } from './providers'
import { tenantOfToken, userOfToken } from './sessions'
import { answerSite, SITES } from './sites'
import { createSockets, type Upgrade } from './sockets'
import { tenants } from './tenants'
import type { Media } from './webPage'
import { createWorld, type Fault, remember, type World } from './world'

export type Serve = (request: IncomingMessage, response: ServerResponse) => Promise<void>

export interface ServerOptions {
  /** The salt of signed requests, the same as the app's. */
  salt: string
  endpoints?: Area
}

/** Answers the API from made-up data in memory, as strictly as a careful server would. */
export function createServer({ salt, endpoints = areas }: ServerOptions): Serve & { upgrade: Upgrade } {
  const worlds = new Map<string, World>()

  function worldOf(request: IncomingMessage): World {
    // "a=1; world=blue" gives "blue". Requests without this cookie all share one world.
    const name = /(?:^|; )world=([^;]+)/.exec(request.headers.cookie ?? '')?.[1] ?? ''
    const world = worlds.get(name) ?? createWorld()
    worlds.set(name, world)
    return world
  }

  /** For tests: resets the world, sets the faults of its paths, puts its clock forward, or tells the calls that came. */
  async function control(request: IncomingMessage, response: ServerResponse, path: string) {
    const world = worldOf(request)
    const body = (await readBody(request)).toString()
    // The fields of a fresh world are copied into the old object, as the map and the open sockets
    // go on holding that object.
    if (path === '/dev/reset') Object.assign(world, createWorld())
    else if (path === '/dev/faults') world.faults = JSON.parse(body) as Fault[]
    else if (path === '/dev/clock') world.clockShift += (JSON.parse(body) as { ms: number }).ms
    else if (path !== '/dev/calls') return send(response, 404, { msg: 'unknown' })
    // All four known paths end here, so a reset, too, answers with the calls, which are then those
    // of the fresh world.
    send(response, 200, world.calls)
  }

  async function provide(request: IncomingMessage, response: ServerResponse) {
    const url = new URL(request.url ?? '', originOf(request.headers))
    const { status, type, content } = answerProvider(worldOf(request), url, await readForm(request))
    response.writeHead(status, { 'content-type': type, 'cache-control': 'no-store' })
    response.end(content)
  }

  async function answer(request: IncomingMessage, response: ServerResponse, url: URL) {
    const world = worldOf(request)
    const method = request.method ?? 'GET'
    const { name, ids } = matchName(endpoints, `${method} ${url.pathname}`)
    // Undefined for an unknown path, but that is answered only further down, so that such a call
    // is still recorded and can still meet a fault.
    const known = endpoints[name as keyof Area]
    const body = await readBody(request)
    // The app sets its clock by it.
    response.setHeader('date', new Date(now({ world })).toUTCString())
    try {
      const call = await readCall(request, url, body, world)
      // Laid over last, so an id in the path wins over a query or body value of the same name.
      Object.assign(call.sent, ids)
      remember(world, { method, path: url.pathname, params: call.sent, headers: request.headers })
      // The first match alone counts, and "*" matches every path. A fault is not used up here: it
      // stays until the faults are set anew or the world is reset.
      const fault = world.faults.find(({ path }) => path === '*' || path === url.pathname)
      // A lapsed login is played by taking the user away; check then refuses the call with -23,
      // unless the endpoint's login is optional.
      if (fault?.kind === 'lapse') call.userId = 0
      else if (fault && (await fail(fault, response))) return
      if (!known)
        return send(response, 404, { code: 404, msg: `接口不存在：${method} ${url.pathname}`, data: null })
      // Has to run before the answer, because it fills call.params from call.sent.
      check(known, call)
      send(response, 200, toText(request, toEnvelope(await known.answer(call))))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      send(response, 200, toEnvelope(error))
    }
  }

  // The first failure decides what the caller hears: login, then pool, then signature, then
  // parameters.
  function check(known: Endpoint, call: Call) {
    if (!call.userId && known.login !== 'optional') throw new Refusal(-23, '登录已失效')
    // A pool that the company hasn't is refused on every path.
    poolOf(call)
    // A function here is called before the parameters are read, so it can go by call.sent but
    // finds call.params empty.
    const signed = typeof known.signed === 'function' ? known.signed(call) : known.signed
    if (signed) checkSign(signed, call)
    for (const [name, rule] of Object.entries(known.params ?? {})) {
      try {
        // A rule also gets undefined for a value that wasn't sent, so it is the rule that decides
        // whether a parameter may be missing. What it throws becomes the end of the message.
        call.params[name] = rule.read(call.sent[name])
      } catch (reason) {
        throw new Refusal(400, `参数${name}${reason}`)
      }
    }
  }

  // Joins the named values in the order of the list: ['id', 'salt'] with an id of 7 gives
  // "id=7&salt=" and the salt. A value that wasn't sent counts as empty text. The salt and
  // timestamp are spread last, so sent values of those names can't replace them.
  function checkSign(signed: string[], { sent, headers }: Call) {
    const { sign, timestamp } = headers
    const values: Record<string, unknown> = { ...sent, salt, timestamp }
    const text = signed.map((name) => `${name}=${values[name] ?? ''}`).join('&')
    const age = Math.abs(Date.now() - Number(timestamp))
    // Ten minutes either way are allowed. The test is negated so that a missing or unreadable
    // timestamp, whose age is NaN, is refused as well.
    if (!(age < 10 * 60_000) || sign !== createHash('md5').update(text).digest('hex'))
      throw new Refusal(403, '签名错误')
  }

  async function serve(request: IncomingMessage, response: ServerResponse) {
    const url = new URL(request.url ?? '/', 'http://server')
    try {
      // The await matters: without it a rejected answer would leave the try block and miss the
      // catch below.
      if (url.pathname.startsWith('/api/')) return await answer(request, response, url)
      if (url.pathname.startsWith(PROVIDERS)) return await provide(request, response)
      const site =
        url.pathname.startsWith(SITES) && answerSite(worldOf(request), url, await readForm(request))
      if (site) return sendMedia(response, site)
      // Must follow the sites, whose prefix begins with /dev/ too.
      if (url.pathname.startsWith('/dev/')) return await control(request, response, url.pathname)
      // Must come before /map/, which would match these paths as well.
      if (url.pathname.startsWith('/map/tiles/')) return sendMedia(response, MAP_TILE)
      if (url.pathname.startsWith('/map/')) return send(response, 200, answerMap(url))
      const media = readMedia(worldOf(request), url.pathname)
      if (!media) return send(response, 404, { msg: 'unknown' })
      sendMedia(response, media, request.headers.range)
    } catch (error) {
      // The caller hung up while its request was read.
      if (request.destroyed && !request.complete) return
      console.error(error)
      send(response, 500, { code: 500, msg: String(error), data: null })
    }
  }

  // The sockets get the same worldOf, so a socket and the calls with the same cookie see one
  // world.
  return Object.assign(serve, { upgrade: createSockets({ worldOf, toText }) })
}

const readForm = async (request: IncomingMessage) =>
  request.method === 'POST' ? new URLSearchParams(String(await readBody(request))) : undefined

/** A browser seeks in a video only if it can ask for a range of it. */
function sendMedia(response: ServerResponse, { type, content }: Media, range = '') {
  const head = { 'content-type': type, 'cache-control': 'max-age=86400', 'accept-ranges': 'bytes' }
  const bytes = Buffer.from(content)
  // "bytes=100-199" gives "100" and "199". Other forms, such as "bytes=-500" or several ranges,
  // don't match and get the whole content.
  const [, from, to] = range.match(/^bytes=(\d+)-(\d*)$/) ?? []
  // The end may be left out or lie too far: of 1000 bytes, both "900-" and "900-5000" give 900 to
  // 999.
  const [first, last] = [Number(from), Math.min(Number(to || Infinity), bytes.length - 1)]
  if (!from || first > last) return void response.writeHead(200, head).end(bytes)
  response.writeHead(206, { ...head, 'content-range': `bytes ${first}-${last}/${bytes.length}` })
  // The last byte of a range is included, but subarray stops before its end, hence the 1.
  response.end(bytes.subarray(first, last + 1))
}

/** Acts a fault out; tells whether that was the answer. */
async function fail(fault: Fault, response: ServerResponse): Promise<boolean> {
  // The only kind that returns false: the call goes on after the wait and gets its usual answer.
  if (fault.kind === 'late') {
    await new Promise((resolve) => setTimeout(resolve, fault.ms ?? 1000))
    return false
  }
  if (fault.kind === 'drop') response.destroy()
  else if (fault.kind === 'status') send(response, fault.status ?? 500, { msg: 'error' })
  else if (fault.kind === 'empty') send(response, 200, toEnvelope(null))
  else send(response, 200, { code: fault.code ?? -1, msg: fault.msg ?? '系统繁忙', data: null })
  return true
}

/**
 * A request's stream can be read only once, so answer reads it here and hands the buffer on. The
 * chunks are joined before they are decoded, as a character may be split between two.
 */
async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  return Buffer.concat(chunks)
}

async function readCall(request: IncomingMessage, url: URL, body: Buffer, world: World): Promise<Call> {
  const headers = request.headers as Record<string, string | undefined>
  const token = headers['x-user-token']
  // A company that the login has entered wins over the platform code of the header.
  const tenant = tenantOfToken(world, token) ?? tenants.find(({ code }) => code === headers['x-platform'])
  if (!tenant) throw new Refusal(-60, '平台不存在')
  const type = headers['content-type'] ?? ''
  // The query comes first, so body values of the same name replace it.
  const sent: Record<string, unknown> = Object.fromEntries(url.searchParams)
  let file: Call['file']
  try {
    if (type.startsWith('multipart/form-data')) {
      // Response does the parsing; it needs the content type because that holds the boundary
      // between the parts.
      const form = await new Response(new Uint8Array(body), { headers: { 'content-type': type } }).formData()
      for (const [name, value] of form) {
        if (typeof value === 'string') sent[name] = value
        else file = { name: value.name, type: value.type, content: Buffer.from(await value.arrayBuffer()) }
      }
    } else if (body.length) {
      const text = body.toString()
      const read = type.includes('json') ? JSON.parse(text) : Object.fromEntries(new URLSearchParams(text))
      // Caught just below, so a body such as 5 is refused with 400. A null passes and adds
      // nothing.
      if (typeof read !== 'object') throw new TypeError('Neither a record nor a list')
      // A list has no names of its own, so it is kept whole under "body".
      Object.assign(sent, Array.isArray(read) ? { body: read } : read)
    }
  } catch {
    throw new Refusal(400, '请求格式错误')
  }
  catchUp({ world, tenant })
  // 0 when the token is unknown to this company, which check takes as not logged in.
  const userId = userOfToken({ world, tenant }, token)
  return { params: {}, sent, headers, tenant, world, token, userId, file }
}

/** The data names pictures and providers' pages by their path; the app gets them with the address that it asked. */
function toText(request: IncomingMessage, answer: unknown) {
  // Puts the origin after a quote that is followed by one of these paths, so "/media/a.png"
  // becomes a full address. The lookahead leaves the path itself in place. Quotes inside longer
  // texts, such as HTML, match too.
  return JSON.stringify(answer).replace(
    /"(?=\/(media|dev\/provider)\/)/g,
    () => `"${originOf(request.headers)}`,
  )
}

function send(response: ServerResponse, status: number, body: unknown) {
  response.writeHead(status, { 'content-type': 'application/json; charset=utf-8' })
  // Text passes as it is, since toText has already made JSON of it; a second stringify would quote
  // it again.
  response.end(typeof body === 'string' ? body : JSON.stringify(body))
}
