import type { CallName, Calls, Failure, ParamsOf, PathOf, ResponseEnvelope } from '../api'
import type { Deferred } from '../deferred'
import type { Answered, CheckedPath, Given, Only, Refused } from './contract'
import type { KeyCase, RecasedKey } from './keyCase'
import type { ServerPath } from './path'

/** The options that have no bearing on a call's types. */
export interface RequestManner {
  /** A list always goes as JSON. */
  isJson?: boolean
  /** Shows the loading layer while the request runs; a text becomes its title. */
  loading?: boolean | string
  /** Shows no toast when the request fails. */
  noAlert?: boolean
  noToken?: boolean
  /** Goes without a token when none can be had. */
  canNoToken?: boolean
  /** Failure codes that the caller handles itself. */
  code?: number[]
  base_url?: string
  header?: Record<string, string>
  /** The code of the company that is asked, where it isn't the one that the app is in. */
  company?: string
  /** Whoever soon makes the same request gets this one's answer. */
  isAhead?: boolean
  /** Isn't sent while an identical request is pending. */
  cancelRequest?: boolean
}

export interface RequestOptions<Method = 'get' | 'post', Case = KeyCase, ParamCase = KeyCase, All = boolean>
  extends RequestManner {
  /** "get" unless said otherwise. */
  type?: Method
  /** Key case of the answer. */
  transfer?: Case
  /** Key case of the parameters. */
  transferParam?: ParamCase
  /** Resolves with every answer but that of a lapsed login. */
  returnAll?: All
}

export interface RequestDeferred<T, Refusal = unknown>
  extends Deferred<ResponseEnvelope<T>, Failure<Refusal>> {
  abort(): void
  /** Its failure shows no toast: whoever asked draws it. */
  mute(): void
  /** Takes its loading layer away. */
  unmask(): void
}

/** Whatever is declared, a server may answer without data: callers get `null` among their types. */
export type Ajax = <
  Path extends string,
  Keys extends PropertyKey = never,
  Method extends 'get' | 'post' | (string & {}) = 'get',
  Case extends KeyCase | undefined = undefined,
  ParamCase extends KeyCase | undefined = undefined,
  All extends boolean = false,
  OptionKeys extends PropertyKey = never,
>(
  path: CheckedPath<Path, Method, RecasedKey<Keys, ParamCase>>,
  params?: Given<Path, Method, Keys, ParamCase>,
  options?: RequestOptions<Method, Case, ParamCase, All> & Only<OptionKeys, keyof RequestOptions, 'option'>,
) => NoInfer<
  RequestDeferred<
    Answered<Path, Method, Case> | (All extends true ? Refused<Path, Method, Case, null> : null) | null,
    Refused<Path, Method, Case>
  >
>

export type UploadPath =
  PathOf<keyof { [C in CallName as Calls[C] extends { file: true } ? C : never]: 0 }> | ServerPath

export type UploadForm<Path> = Path extends ServerPath
  ? Record<string, string>
  : ParamsOf<`POST ${Path & string}`>

export interface UploadOptions<Form = Record<string, string>> {
  formData?: Form
  fn?: (event: { progress: number }) => void
}

export type Upload = <Path extends UploadPath>(
  path: Path,
  filePath: string,
  ...options: Record<never, never> extends UploadForm<Path>
    ? [options?: UploadOptions<UploadForm<Path>>]
    : [options: UploadOptions<UploadForm<Path>> & { formData: unknown }]
) => Deferred<ResponseEnvelope<Answered<Path, 'post'> | null>, Failure>
