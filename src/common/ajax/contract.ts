import type { CallName, DataOf, KeysOf, ParamsOf, RefusalOf, RequiredKeys } from '../api'
import type { KeyCase, Recased, RecasedKey } from './keyCase'
import type { ServerPath } from './path'

// How a request is held against the declared calls. What is wrong becomes a sentence that stands where a type
// is expected, so that the compiler's message says it.
//
// A `Path` is bound only by `string`: bound by the declared paths, these types are worked out for all of them
// at once, which takes minutes.

type NameOf<Path, Method extends string> = `${Uppercase<Method>} ${Path & string}`

/** The declared parameters. Of several paths to choose from, those that fit each. */
type Wanted<Path, Method extends string> = (
  Path extends unknown
    ? (params: ParamsOf<NameOf<Path, Method>>) => void
    : never
) extends (params: infer All) => void
  ? All
  : never

type Sentence<Path, Method extends string, Sent> = Path extends ServerPath
  ? never
  : string extends Path
    ? 'a path that is made at run time goes through serverPath()'
    : string extends Method
      ? 'the option `type` has become any text: write the options in the call, or `as const`'
      : NameOf<Path, Method> extends CallName
        ? `${NameOf<Path, Method>} needs the parameter ${Exclude<RequiredKeys<Named<ParamsOf<NameOf<Path, Method>>>>, Sent> & string}`
        : `${NameOf<Path, Method>} is not declared in common/api`

/** A list needs no more than to be one. */
type Named<Params> = Params extends readonly unknown[] ? { length: number } : Params

/** The path itself, when its call is declared and the keys `Sent` hold all that it needs. */
export type CheckedPath<Path, Method extends string, Sent> = [Sentence<Path, Method, Sent>] extends [never]
  ? Path
  : NoInfer<Sentence<Path, Method, Sent>>

/** Learns the keys of a record, also of one that is no literal, and refuses those that aren't `Known`. */
export type Only<Keys extends PropertyKey, Known, What extends string, Case = undefined> = {
  [K in Keys]?: RecasedKey<K, Case> extends Known ? unknown : `${K & string} is no ${What}`
}

type OtherCase<Case> = Case extends 'lower' ? 'camel' : 'lower'
type GivenAs<Wire, Keys, Case> = Keys extends unknown
  ? RecasedKey<Keys, Case> extends Wire
    ? Keys
    : never
  : never

/** Parameters before `transferParam` has converted them: a key may be given in either case. */
type Unconverted<Params, Keys, Case> = Case extends KeyCase
  ? Params extends readonly unknown[]
    ? Params | Recased<Params, OtherCase<Case>>
    : {
        [K in keyof Params as [GivenAs<K, Keys, Case>] extends [never] ? K : GivenAs<K, Keys, Case> & string]:
          | Params[K]
          | Recased<Params[K], OtherCase<Case>>
      }
  : Params

type KnownKeys<Path, Method extends string> = Path extends ServerPath
  ? PropertyKey
  : KeysOf<ParamsOf<NameOf<Path, Method>>>

/** What a caller may give as parameters; `Keys` are those that it gives. */
export type Given<Path, Method extends string, Keys extends PropertyKey, Case = undefined> = NoInfer<
  [Path] extends [ServerPath] ? object : Unconverted<Wanted<Path, Method>, Keys, Case>
> &
  Only<Keys, KnownKeys<Path, Method>, 'parameter of this call', Case>

/** The data of a success, as the caller gets it. */
export type Answered<Path, Method extends string, Case = undefined> = Path extends ServerPath
  ? unknown
  : Recased<DataOf<NameOf<Path, Method>>, Case>

/** The data of a refusal, as the caller gets it. */
export type Refused<Path, Method extends string, Case, Otherwise = unknown> = Path extends ServerPath
  ? unknown
  : Recased<RefusalOf<NameOf<Path, Method>, Otherwise>, Case>
