import { type HttpAnswer, HttpFailure } from '@/platform/http'
import type { Failure, ResponseEnvelope } from '../api'
import { objKeyTransfer } from './keyCase'
import type { RequestOptions } from './types'

export const NO_REASON = '请稍后重试'

/** Ends a request. A quiet one shows no toast. */
export class Refusal {
  constructor(
    readonly failure: Failure,
    readonly quiet = false,
  ) {}
}

export function toRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error
  const reason = error instanceof HttpFailure ? error.reason : 'network'
  return new Refusal({ msg: reason === 'timeout' ? '网络超时' : '网络异常', isCut: true }, reason === 'abort')
}

/** Codes that a server may write as texts. All others, and the amounts, must be numbers. */
const CODES = ['pay_state', 'payState', 'remark_state', 'withdraw_type', 'withdrawType']
const HAS_CODE = new RegExp(`"(${CODES.join('|')})"`)

const readCode = (key: string, value: unknown) =>
  CODES.includes(key) && typeof value === 'string' && /^-?\d+$/.test(value) ? Number(value) : value

/** The record in a body; an empty one when there is none. */
function readBody(body: string): Partial<ResponseEnvelope> {
  try {
    // Reading value by value takes several times as long.
    const envelope = JSON.parse(body, HAS_CODE.test(body) ? readCode : undefined)
    return typeof envelope === 'object' && envelope !== null ? envelope : {}
  } catch {
    return {}
  }
}

/**
 * The envelope, also of what refuses by a status, as proxies and frameworks do. `lapsed`: what a 401 means to a
 * request that needs a login.
 */
export function readEnvelope(
  { status, body }: HttpAnswer,
  lapsed?: number,
): Partial<ResponseEnvelope> | undefined {
  const envelope = readBody(body)
  if (status >= 200 && status < 300) return envelope
  if (status === 401 && lapsed) return { ...envelope, code: lapsed }
  if (!envelope.code) return undefined
  // A server that has broken down may have done what was asked, so that is no refusal.
  return status < 500 ? envelope : { msg: envelope.msg }
}

/** What the caller gets of an answer; throws a refusal when the server refused. */
export function readAnswer(
  envelope: Partial<ResponseEnvelope>,
  { returnAll, transfer, code: handled }: RequestOptions,
): ResponseEnvelope {
  const converted = objKeyTransfer(envelope, transfer) as ResponseEnvelope
  if (envelope.code === 0 || returnAll) return converted
  const quiet = envelope.code !== undefined && handled?.includes(envelope.code)
  throw new Refusal({ ...converted, msg: converted.msg || NO_REASON }, quiet)
}
