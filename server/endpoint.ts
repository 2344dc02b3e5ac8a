import type { CallName, DataOf, KeysOf, ParamsOf, RequiredKeys, ResponseEnvelope } from '@/common/api'
import type { Tenant } from './tenants'
import type { World } from './world'

/** Checks one parameter and turns its text into a value; throws a text that says what is wrong. */
export interface Rule<T> {
  read(value: unknown): T
}

interface OptionalRule<T> extends Rule<T | undefined> {
  isOptional: true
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

/** A list whose every item follows a rule. */
export const listOf = <T>(item: Rule<T>) =>
  rule((value) => {
    const list = json().read(value)
    if (!Array.isArray(list)) throw '格式错误'
    return list.map((one) => item.read(one))
  })

/** A record whose fields follow their rules. */
export const record = <S extends Schema>(fields: S) =>
  rule((value) => {
    const given = json<Record<string, unknown>>().read(value)
    const read = Object.entries(fields).map(([key, field]) => [key, field.read(given[key])])
    return Object.fromEntries(read) as Values<S>
  })

export const optional = <T>(inner: Rule<T>): OptionalRule<T> => ({
  isOptional: true,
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

export interface Endpoint<C = CallName> {
  /** Only in types: through it `endpoint` learns under which name it stands. */
  name?: C
  /** "needed" unless said otherwise. */
  login?: 'needed' | 'optional'
  params?: Schema
  /** The parameters that the `sign` header covers, in their order; none: it needs no signature. */
  signed?: string[] | ((call: Call) => string[] | undefined)
  answer(call: Call): unknown
}

export type Area = { [C in CallName]?: Endpoint<C> }

/** A body that is a bare list is the parameter `body`. */
type Params<C> = ParamsOf<C> extends readonly unknown[] ? { body: ParamsOf<C> } : ParamsOf<C>

/** Each needed parameter has a rule; one that may be left out has an optional rule, or none. */
type Rules<P> = { [K in keyof P]: undefined extends P[K] ? OptionalRule<P[K]> : Rule<P[K] | undefined> }

// biome-ignore lint/suspicious/noConfusingVoidType: a handler without data returns nothing
type Answer<Data> = Data | Paged<Data> | (null extends Data ? void | Told : never)

type FieldOf<T, K> = T extends unknown ? (K extends keyof T ? T[K] : never) : never

/** The fields of an answer that its declaration lacks, four records deep. */
type Undeclared<Given, Data, Depth extends 0[] = []> = unknown extends Data
  ? never
  : Depth['length'] extends 4
    ? never
    : Given extends Told
      ? never
      : Given extends Paged<infer Inner>
        ? Undeclared<Inner, Data, Depth>
        : Given extends readonly (infer Row)[]
          ? Undeclared<Row, FieldOf<Data, number>, Depth>
          : Given extends object
            ? {
                [K in keyof Given]-?: K extends KeysOf<Data>
                  ? Undeclared<Given[K], FieldOf<Data, K>, [...Depth, 0]>
                  : K
              }[keyof Given]
            : never

/** A change must not lose a field unnoticed. Who only reads may leave optional filters aside. */
type KeysToRead<C> = C extends `POST ${string}` ? KeysOf<Params<C>> : RequiredKeys<Params<C>>

/** Says what is wrong as a property that is missing, so that the compiler's message says it. */
type Complaints<C, S, Ignored, Given> = Record<
  | `the parameter ${Exclude<keyof S | Ignored, KeysOf<Params<C>>> & string} is not declared`
  | `the parameter ${Exclude<KeysToRead<C>, keyof S | Ignored> & string} needs a rule`
  | `the answer's field ${Undeclared<Awaited<Given>, DataOf<C>> & string} is not declared`,
  never
>

/** One endpoint. Its rules and its answer are held against the call that it stands under. */
export function endpoint<C, Given, S extends Schema = Record<never, never>, Ignored extends string = never>(
  given: Pick<Endpoint, 'login' | 'signed'> & {
    params?: S & NoInfer<Partial<Rules<Params<C>>>>
    /** What the app sends and this server has no use for. */
    ignored?: readonly Ignored[]
    answer(call: Call<Values<S>>): Given & NoInfer<Answer<DataOf<C>> | Promise<Answer<DataOf<C>>>>
  } & NoInfer<Complaints<C, S, Ignored, Given>>,
): Endpoint<C> {
  return given as unknown as Endpoint<C>
}

/** Thrown by a handler: the server refuses. */
export class Refusal {
  /** Where it was thrown. */
  declare readonly stack: string

  constructor(
    readonly code: number,
    readonly msg: string,
    readonly data: unknown = null,
  ) {
    Error.captureStackTrace(this)
  }
}

/** An answer with `page`. */
export class Paged<T = unknown> {
  constructor(
    readonly data: T,
    readonly total: number,
    /** For the few lists that tell their number of pages. */
    readonly pages?: number,
  ) {}
}

/** A success without data, whose `msg` carries the answer. */
export class Told {
  /** Keeps a record with a `msg` from passing for one. */
  declare private readonly isTold: true
  constructor(readonly msg: string) {}
}

export function paged<T>(list: T[], { page = 1, num = 10 }: { page?: number; num?: number }): Paged<T[]> {
  return new Paged(list.slice((page - 1) * num, page * num), list.length)
}

export function toEnvelope(answer: unknown): ResponseEnvelope {
  if (answer instanceof Refusal) return { code: answer.code, msg: answer.msg, data: answer.data }
  if (answer instanceof Told) return { code: 0, msg: answer.msg, data: null }
  if (answer instanceof Paged)
    return { code: 0, msg: 'ok', data: answer.data, page: { total: answer.total, pages: answer.pages } }
  return { code: 0, msg: 'ok', data: answer ?? null }
}
