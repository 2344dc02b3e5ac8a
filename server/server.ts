import { createHash } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { areas } from './areas'
import { type Call, type Endpoint, Refusal, toEnvelope } from './endpoint'
import { userOfToken } from './sessions'
import { tenants } from './tenants'
import { createWorld, type Fault, type World } from './world'

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

export interface ServerOptions {
  /** The salt of signed requests, the same as the app's. */
  salt: string
}

/** Answers the API from made-up data in memory, as strictly as a careful server would. */
export function createServer({ salt }: ServerOptions) {
  const worlds = new Map<string, World>()

  function worldOf(request: IncomingMessage): World {
    const name = /(?:^|; )world=([^;]+)/.exec(request.headers.cookie ?? '')?.[1] ?? ''
    const world = worlds.get(name) ?? createWorld()
    worlds.set(name, world)
    return world
  }

  /** For tests: resets the world, or sets the faults of its paths. */
  async function control(request: IncomingMessage, response: ServerResponse, path: string) {
    const world = worldOf(request)
    const body = (await readBody(request)).toString()
    if (path === '/dev/reset') Object.assign(world, createWorld())
    else if (path === '/dev/faults') world.faults = JSON.parse(body) as Fault[]
    else if (path !== '/dev/calls') return send(response, 404, { msg: 'unknown' })
    send(response, 200, world.calls)
  }

  async function answer(request: IncomingMessage, response: ServerResponse, url: URL) {
    const world = worldOf(request)
    const path = url.pathname
    const method = request.method ?? 'GET'
    const fault = world.faults.find((known) => known.path === '*' || known.path === path)
    const body = await readBody(request)
    if (fault?.kind === 'drop') return void request.socket.destroy()
    if (fault?.kind === 'late') await wait(fault.ms ?? 1000)
    if (fault?.kind === 'status') return send(response, fault.status ?? 500, { msg: 'error' })
    if (fault?.kind === 'refuse')
      return send(response, 200, { code: fault.code ?? -1, msg: fault.msg ?? '系统繁忙', data: null })

    const known = areas[`${method} ${path}` as keyof typeof areas]
    if (!known) return send(response, 404, { code: 404, msg: `接口不存在：${method} ${path}`, data: null })
    try {
      const call = await readCall(request, url, body, world)
      world.calls.push({ method, path, params: call.sent, headers: request.headers })
      if (fault?.kind === 'empty') return send(response, 200, toEnvelope(null))
      check(known, call)
      send(response, 200, toEnvelope(await known.answer(call)))
    } catch (error) {
      if (error instanceof Refusal) return send(response, 200, toEnvelope(error))
      console.error(error)
      send(response, 500, { code: 500, msg: String(error), data: null })
    }
  }

  function check(known: Endpoint, call: Call) {
    if (!call.userId && known.login !== 'optional') throw new Refusal(-23, '登录已失效')
    if (known.signed) checkSign(known.signed, call)
    call.params = {}
    for (const [name, rule] of Object.entries(known.params ?? {})) {
      try {
        call.params[name] = rule.read(call.sent[name])
      } catch (reason) {
        throw new Refusal(400, `参数${name}${reason}`)
      }
    }
  }

  function checkSign(signed: string[], { sent, headers }: Call) {
    const { sign, timestamp } = headers
    const values: Record<string, unknown> = { ...sent, salt, timestamp }
    const text = signed.map((name) => `${name}=${values[name] ?? ''}`).join('&')
    const age = Math.abs(Date.now() - Number(timestamp))
    if (!(age < 10 * 60_000) || sign !== createHash('md5').update(text).digest('hex'))
      throw new Refusal(403, '签名错误')
  }

  return function serve(request: IncomingMessage, response: ServerResponse, next: () => void) {
    const url = new URL(request.url ?? '/', 'http://server')
    if (url.pathname.startsWith('/api/')) answer(request, response, url)
    else if (url.pathname.startsWith('/dev/')) control(request, response, url.pathname)
    else next()
  }
}

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  return Buffer.concat(chunks)
}

async function readCall(request: IncomingMessage, url: URL, body: Buffer, world: World): Promise<Call> {
  const headers = request.headers as Record<string, string | undefined>
  const tenant = tenants.find(({ code }) => code === headers['x-platform'])
  if (!tenant) throw new Refusal(-60, '平台不存在')
  const type = headers['content-type'] ?? ''
  const sent: Record<string, unknown> = Object.fromEntries(url.searchParams)
  let file: Call['file']
  if (type.startsWith('multipart/form-data')) {
    const form = await new Response(new Uint8Array(body), { headers: { 'content-type': type } }).formData()
    for (const [name, value] of form) {
      if (typeof value === 'string') sent[name] = value
      else file = { name: value.name, type: value.type, content: Buffer.from(await value.arrayBuffer()) }
    }
  } else if (body.length) {
    try {
      Object.assign(
        sent,
        type.includes('json')
          ? JSON.parse(body.toString())
          : Object.fromEntries(new URLSearchParams(body.toString())),
      )
    } catch {
      throw new Refusal(400, '请求格式错误')
    }
  }
  const token = headers['x-user-token']
  const userId = userOfToken({ world, tenant }, token)
  return { params: {}, sent, headers, tenant, world, token, userId, file }
}

function send(response: ServerResponse, status: number, body: unknown) {
  response.writeHead(status, { 'content-type': 'application/json; charset=utf-8' })
  response.end(JSON.stringify(body))
}
