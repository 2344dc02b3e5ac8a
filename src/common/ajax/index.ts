/*
 * Turns each call of the app into an HTTP request and its answer into the end of a `Deferred`.
 * `$ajax` returns at once, while `run` checks the path, enters the workplace, adds the token,
 * holds repeated requests back and hands over to `exchange`, which sends, renews a lapsed login
 * once and resolves. Whatever is thrown on the way ends in `refuse`, which counts, hides the
 * layer, toasts and rejects. `$upload` goes a shorter way of its own but shares the login and its
 * renewal.
 */
import { platform } from '@/platform'
import { HttpFailure, type HttpRequest } from '@/platform/http'
import type { Failure, ResponseEnvelope } from '../api'
import { setClock } from '../clock'
import { Deferred } from '../deferred'
import type { Services } from '../services'
import { isLoginMissing } from '../store/login'
import { NO_REASON, Refusal, readAnswer, readEnvelope, toRefusal } from './answer'
import { mayChange } from './changes'
import { createTokens, loginNeeded } from './login'
import { fillPath, isPath } from './path'
import { createPendingRequests } from './pending'
import { identify, TOKEN, writeRequest } from './request'
import type { Ajax, RequestOptions, Upload, UploadOptions } from './types'
import { isUnanswered } from './unanswered'

export { objKeyTransfer } from './keyCase'
export { serverPath } from './path'

const UPLOAD_TIMEOUT = 30_000

/** Every call from the app to its server. */
export function createRequests(services: Services): { $ajax: Ajax; $upload: Upload } {
  const { getToken, renewToken } = createTokens(services)
  const { addPendingRequest, removePendingRequest } = createPendingRequests()

  const $ajax = (declared: string, given = {}, options: RequestOptions = {}) => {
    const { path, params } = fillPath(declared, given)
    const request = writeRequest(services, path, params, options)
    // Asks with the declared path, not the filled one: the exceptions are listed with placeholders
    // such as `:pbId`, which a filled path would no longer match.
    const changes = mayChange(request.method, declared)
    const hideLoading = showLoading(options.loading, changes)
    const sending = new AbortController()
    let isMute = options.noAlert
    const deferred = Object.assign(new Deferred<ResponseEnvelope, Failure>(), {
      abort: () => sending.abort(),
      mute() {
        isMute = true
      },
      unmask: hideLoading,
    })

    async function send() {
      if (sending.signal.aborted) throw new HttpFailure('abort')
      const answer = await platform.http.request({
        ...request,
        isAhead: options.isAhead,
        signal: sending.signal,
      })
      setClock(answer.date)
      // The layer goes with the first answer, before any renewal. A second `send`, `refuse` and
      // `unmask` may hide it again, so hiding must bear repetition.
      hideLoading()
      const envelope = readEnvelope(answer, options.noToken ? undefined : lapsedCode())
      if (!envelope) throw new Refusal({ msg: '服务异常' })
      return envelope
    }

    async function exchange() {
      const end = changes ? services.changes.begin() : undefined
      const answered = await answer().finally(end)
      // The change is counted by now: whoever asks anew on hearing of it needn't do so again.
      deferred.resolve(answered)
    }

    async function answer() {
      let envelope = await send()
      if (!options.noToken && !options.canNoToken && isLapsed(envelope)) {
        const onlyReads = request.body === undefined && !changes
        // Written into the same `request`, so the second `send` carries the new login. There is no
        // loop: a second lapse ends the request.
        request.headers[TOKEN] = await renewToken(request.headers[TOKEN], onlyReads)
        envelope = await send()
        if (isLapsed(envelope)) throw loginNeeded()
      }
      return readAnswer(envelope, options)
    }

    function refuse(error: unknown) {
      const { failure, quiet } = toRefusal(error)
      if (changes && isLoginMissing(services, failure)) services.changes.lapses++
      // Runs after `exchange` has ended the change and raised the count: from 4 the end makes 5,
      // and `lostAt` becomes 5. Taken earlier, the mark would name the time before the change.
      if (changes && !quiet && isUnanswered(failure)) services.changes.lostAt = services.changes.mark()
      hideLoading()
      if (!quiet && !isMute) platform.feedback.toast(failure.msg)
      deferred.reject(failure)
    }

    async function run() {
      if (!isPath(path)) throw new Refusal({ msg: NO_REASON })
      const entering = services.workplace.enterFor(declared, given)
      if (entering) await entering.catch(refuseWork)
      if (!options.noToken) await addToken(request, options.canNoToken)
      if (!options.cancelRequest) return exchange()
      if (addPendingRequest(request)) {
        // Released on success and failure alike; otherwise one failed request would keep the same
        // call from being sent again.
        return exchange()
          .catch(refuse)
          .finally(() => removePendingRequest(request))
      }
      hideLoading()
      services.METHOD.log('等待上次请求返回才能点击')
    }

    services.workplace.hear(declared, given, deferred)
    run().catch(refuse)
    return deferred
  }

  /** Whoever can't be taken to where they work gets no answer about another store. */
  function refuseWork(failure?: Partial<Failure>): never {
    throw new Refusal({ msg: NO_REASON, ...failure })
  }

  async function addToken({ headers }: HttpRequest, canNoToken?: boolean) {
    try {
      headers[TOKEN] = await getToken()
    } catch (error) {
      if (!canNoToken) throw error
    }
  }

  const lapsedCode = () => (services.CONFIG.isWxwork ? -33 : -23)
  // Compared as a number, so a code written as a text, such as '-23', counts too.
  const isLapsed = ({ code }: Partial<ResponseEnvelope>) => Number(code) === lapsedCode()

  /** Returns the function that hides the layer. */
  function showLoading(loading: RequestOptions['loading'], holdsBack: boolean) {
    if (!loading) return () => {}
    const layer = services.$showLoading({
      mask: true,
      holdsBack,
      ...(typeof loading === 'string' && { title: loading }),
    })
    return () => services.$hideLoading(layer)
  }

  const $upload = (path: string, filePath: string, { formData, fn }: UploadOptions = {}) => {
    const deferred = new Deferred<ResponseEnvelope, Failure>()

    async function run() {
      if (!isPath(path)) return void deferred.reject({ msg: NO_REASON })
      const token = await getToken()
      const answer = await platform.http.upload({
        url: services.CONFIG.getBaseUrl() + path,
        headers: { ...identify(services), [TOKEN]: token },
        filePath,
        name: 'file',
        formData,
        timeout: UPLOAD_TIMEOUT,
        onProgress: fn,
      })
      const envelope = readEnvelope(answer, lapsedCode()) as ResponseEnvelope | undefined
      if (!envelope) return void deferred.reject({ code: answer.status, msg: String(answer.status) })
      if (isLapsed(envelope)) {
        // This settles the login for later calls; the upload itself is not sent again, so its
        // caller has to start it anew.
        await renewToken(token, false)
        throw loginNeeded()
      }
      if (String(envelope.code) === '0') return void deferred.resolve(envelope)
      const failure = { ...envelope, msg: envelope.msg || NO_REASON }
      platform.feedback.toast(failure.msg)
      deferred.reject(failure)
    }

    run().catch((error) => {
      // Without a toast: a missing login or a failed transfer is told to the caller alone, unlike
      // a refusal in the answer.
      deferred.reject(error instanceof Refusal ? error.failure : { msg: error.message })
    })
    return deferred
  }

  // Inside, the functions take plain texts and records; the casts put the declared calls in front
  // of them, so paths and parameters are checked where they are called.
  return { $ajax: $ajax as Ajax, $upload: $upload as Upload }
}
