import type { Recased } from '../ajax/keyCase'

/**
 * Every call that the server answers, by method and path. Each area's file adds its own:
 *
 *     'GET /api/user/address/detail': { params: { addr_id: Id }; data: AddressRecord }
 *
 * - `params`: a record, or a list that is the whole JSON body. Left out: it takes none.
 * - `data`: what a success carries. Left out: nothing.
 * - `refusal`: the data of a refusal, where that has any.
 * - `file: true`: it takes a file, through `$upload`.
 * - `changes`: true for a GET that changes something, false for a POST that only reads or keeps a record of
 *   use. `npm run types` then asks for it in `ajax/changes.ts`.
 * - `atWork: true`: it names no store, and is about the one in which the user works. `npm run types` then asks for it
 *   in `workplace.ts`.
 *
 * Keys are written as they travel, whatever `transfer` and `transferParam` make of them.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the areas fill it
export interface Calls {}

export type CallName = keyof Calls

type Declared<C, Part extends string, Otherwise> = C extends CallName
  ? Part extends keyof Calls[C]
    ? Calls[C][Part]
    : Otherwise
  : never

export type ParamsOf<C> = Declared<C, 'params', Record<never, never>>
export type DataOf<C> = Declared<C, 'data', null>
export type RefusalOf<C, Otherwise = unknown> = Declared<C, 'refusal', Otherwise>
export type PathOf<C> = C extends `${string} ${infer Path}` ? Path : never

/** The keys of any member of a union. */
export type KeysOf<T> = T extends unknown ? keyof T : never
export type RequiredKeys<T> = keyof {
  [K in keyof T as Record<never, never> extends Pick<T, K> ? never : K]: 0
}

/** The answer of every server call. */
export interface ResponseEnvelope<T = unknown> {
  /** 0 on success. */
  code: number
  msg: string
  data: T
  page?: { total: number; pages?: number }
}

/** What a failed call hands to its `fail` handlers. A transport failure has no code. */
export interface Failure<T = unknown> {
  code?: number | string
  msg: string
  data?: T
  /** Nothing came back at all: the network is gone, or too slow. */
  isCut?: boolean
}

/** The server writes yes and no as numbers in some areas and as booleans in others. */
export type Flag = 0 | 1 | boolean

/** Stays as it came: a number from an answer, a text from an address. */
export type Id = number | string

/** A record that travels in camelCase. The option `transfer: 'lower'` gives it back. */
export type InCamel<T> = Recased<T, 'camel'>

/** The parameters of a paged list. The pager fills them in. */
export interface Paging {
  /** From 1. */
  page?: number
  /** Rows a page. */
  num?: number
  last_id?: Id
}
