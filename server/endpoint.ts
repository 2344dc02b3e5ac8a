import type { ResponseEnvelope } from '@/common/api'
import type { Tenant } from './tenants'
import type { World } from './world'

/** Checks one parameter and turns its text into a value; throws a text that says what is wrong. */
export interface Rule<T> {
  read(value: unknown): T
}

export type Schema = Record<string, Rule<unknown>>
export type Values<S extends Schema> = { [K in keyof S]: S[K] extends Rule<infer T> ? T : never }

const missing = (value: unknown) => value === undefined || value === null || value === ''

function rule<T>(read: (value: unknown) => T): Rule<T> {
  return {
    read(value) {
      if (missing(value)) throw '不能为空'
      return read(value)
    },
  }
}

export const text = (pattern?: RegExp) =>
  rule((value) => {
    if (typeof value === 'object') throw '格式错误'
    if (pattern && !pattern.test(String(value))) throw '格式错误'
    return String(value)
  })

export const number = (min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY) =>
  rule((value) => {
    const read = /^-?\d+(\.\d+)?$/.test(String(value)) ? Number(value) : Number.NaN
    if (!(read >= min && read <= max)) throw '格式错误'
    return read
  })

/** The number of a record. */
export const id = () =>
  rule((value) => {
    if (!/^\d+$/.test(String(value))) throw '格式错误'
    return Number(value)
  })

export const flag = () =>
  rule((value) => {
    if (!/^(0|1|true|false)$/.test(String(value))) throw '格式错误'
    return /^(1|true)$/.test(String(value))
  })

export const oneOf = <T extends string | number>(...words: T[]) =>
  rule((value) => {
    const word = words.find((known) => String(known) === String(value))
    if (word === undefined) throw '格式错误'
    return word
  })

/** A record or list, sent in a JSON body or as its JSON text in a form field. */
export const json = <T extends object>() =>
  rule((value) => {
    try {
      const read = typeof value === 'string' ? JSON.parse(value) : value
      if (typeof read === 'object' && read) return read as T
    } catch {}
    throw '格式错误'
  })

export const optional = <T>(inner: Rule<T>): Rule<T | undefined> => ({
  read: (value) => (missing(value) ? undefined : inner.read(value)),
})

/** The parameters of every paged list. */
export const paging = { page: optional(number(1)), num: optional(number(1, 1000)) }

export interface Call<P = Record<string, unknown>> {
  params: P
  /** Every parameter that was sent, the checked ones included. */
  sent: Record<string, unknown>
  headers: Record<string, string | undefined>
  tenant: Tenant
  world: World
  token: string | undefined
  /** The signed-in user's id; 0 for a visitor. */
  userId: number
  file?: { name: string; type: string; content: Buffer }
}

export interface Endpoint {
  /** "needed" unless said otherwise. */
  login?: 'needed' | 'optional'
  params?: Schema
  /** The parameters that the `sign` header covers, in their order. */
  signed?: string[]
  /** "everybody" unless said otherwise: a login stands in for the signature. */
  signedBy?: 'visitors'
  answer(call: Call): unknown
}

export type Area = Record<`${'GET' | 'POST'} /${string}`, Endpoint>

/** One endpoint, its handler typed by its parameters. */
export function endpoint<S extends Schema>(given: {
  login?: Endpoint['login']
  params?: S
  signed?: string[]
  signedBy?: Endpoint['signedBy']
  answer(call: Call<Values<S>>): unknown
}): Endpoint {
  return given as unknown as Endpoint
}

/** Thrown by a handler: the server refuses. */
export class Refusal {
  constructor(
    readonly code: number,
    readonly msg: string,
    readonly data: unknown = null,
  ) {}
}

/** An answer with `page`. */
export class Paged {
  constructor(
    readonly data: unknown,
    readonly total: number,
  ) {}
}

export function paged<T>(list: T[], { page = 1, num = 10 }: { page?: number; num?: number }): Paged {
  return new Paged(list.slice((page - 1) * num, page * num), list.length)
}

export function toEnvelope(answer: unknown): ResponseEnvelope {
  if (answer instanceof Refusal) return { code: answer.code, msg: answer.msg, data: answer.data }
  if (answer instanceof Paged) return { code: 0, msg: 'ok', data: answer.data, page: { total: answer.total } }
  return { code: 0, msg: 'ok', data: answer ?? null }
}
