import { shallowRef } from 'vue'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, ResponseEnvelope } from '@/common/api'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { useKept } from '@/components/page/kept'
import { platform } from '@/platform'

const STANDS = '上一次提交已成功，之后的修改没有保存'
const DAY = 24 * 60 * 60 * 1000
const PATIENCE_MS = 5000

interface Request<Answer> {
  promise(): Promise<Answer>
  mute?(): void
}

/** Where something stands once it is posted, and how it is known there. */
export interface Shelf<Content, Row> {
  /** Asks for the beginning of a list, the newest first, or for the one record that is changed. */
  list(content: Content): Request<Pick<ResponseEnvelope<Row[] | Row | null>, 'data' | 'page'>>
  /** Whether a row shows this content. One that did so before it was sent is another one. */
  isIt(row: Row, content: Content): boolean
  /** Leads the user to it. Left out where nobody can send it twice: the page then goes on as after a success. */
  open?(row: Row): unknown
  /** Tells of a failure in other words. */
  tell?(failure: Failure): void
  /** The storage key of what was sent, where the user's draft outlasts the page. */
  keptAs?: string
  /** `useKept` brings the form back after a reload. What was sent is then still known, too. */
  isKept?: boolean
}

interface Kept {
  /** As JSON, so that nothing changes it any more. */
  content: string
  /** How the list stood before. None: the server couldn't tell, and nothing is taken for what was sent. */
  before?: Standing
  at: number
}

interface Standing {
  total: number
  /** For each row, whether it shows the content. */
  alike: boolean[]
}

/** What it fails with is told here, once it is known what it means. */
function answerTo<Answer>(request: Request<Answer>) {
  request.mute?.()
  return request.promise()
}

const count = (alike: boolean[]) => alike.filter(Boolean).length

/**
 * Posts what the server then shows, such as a comment. It remembers what was sent until an answer comes. Without
 * one, it looks whether that stands there, and once more before another try: the same content is a success like
 * any other; of what was changed since, the user learns that the first one stands. Resolves with the answer's data
 * or with the row.
 */
export function usePostOnce<Content, Row>({ list, isIt, open, tell, keptAs, isKept }: Shelf<Content, Row>) {
  const services = useApp()
  const { storage, feedback } = platform
  const held = shallowRef<Kept | null>(null)
  if (isKept) held.value = useKept('sent', () => held.value, { isSecret: true }).held ?? null

  function remember(sent?: Kept) {
    held.value = sent ?? null
    if (!keptAs) return
    if (sent) storage.set(keptAs, sent)
    else storage.remove(keptAs)
  }

  function recall() {
    const sent = keptAs ? storage.get<Kept>(keptAs) : held.value
    return sent && Date.now() - sent.at < DAY ? sent : undefined
  }

  /** None where the server can't tell, which must not stand in the way for ever. `holds`: what does. */
  async function look(content: Content, holds: (failure: Failure) => boolean | undefined) {
    try {
      const { data, page } = await answerTo(list(content))
      const rows = [data ?? []].flat() as Row[]
      const alike = rows.map((row) => isIt(row, content))
      return { rows, standing: { total: page?.total ?? rows.length, alike } }
    } catch (failure) {
      // A lapsed login comes back, and what was sent must not be forgotten until then.
      if (holds(failure as Failure) || isLoginMissing(services, failure as Failure)) throw failure
    }
  }

  /** What has come of the last one that got no answer. */
  async function find(content: Content) {
    const sent = recall()
    const now = sent?.before && (await look(JSON.parse(sent.content), isUnanswered))
    if (!sent?.before || !now) return
    const { total, alike } = now.standing
    // What was added since has pushed as many rows down, the last ones perhaps off the page.
    const stillThere = Math.max(alike.length - Math.max(total - sent.before.total, 0), 0)
    if (count(alike) <= count(sent.before.alike.slice(0, stillThere))) return
    remember()
    const row = now.rows[alike.indexOf(true)] as Row
    if (sent.content === JSON.stringify(content)) return row
    tellStanding(row)
    // What was changed stays in the user's hands.
    return open ? Promise.reject() : row
  }

  /** Not awaited: the action ends, and takes its loading layer away. */
  function tellStanding(row: Row) {
    const buttons = open
      ? { confirmText: '去查看', cancelText: '知道了' }
      : { confirmText: '知道了', cancelText: '' }
    feedback.modal({ content: STANDS, ...buttons }).then((isAsked) => isAsked && open?.(row))
  }

  async function post<Sent extends Content, Data>(
    content: Sent,
    send: (content: Sent) => Request<{ data: Data }>,
  ) {
    const taken = JSON.stringify(content)
    const asSent: Sent = JSON.parse(taken)
    const earlier = await find(asSent)
    if (earlier) return earlier
    // Only a network that would lose this one, too, keeps it from being sent; a slow list only while one is in doubt.
    const looking = look(asSent, ({ isCut }) => isCut)
    const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE_MS))
    const before = (await (recall() ? looking : Promise.race([looking, late])))?.standing
    remember({ content: taken, before, at: Date.now() })
    try {
      const { data } = await answerTo(send(asSent))
      remember()
      return data
    } catch (failure) {
      const made = isUnanswered(failure as Failure) ? await find(asSent).catch(() => undefined) : remember()
      if (!made) throw failure
      return made
    }
  }

  const telling = <T>(outcome: Promise<T>) =>
    outcome.catch((failure?: Failure) => {
      if (failure && tell) tell(failure)
      else if (failure?.msg && !isLoginMissing(services, failure)) feedback.toast(failure.msg)
      throw failure
    })

  return Object.assign(
    <Sent extends Content, Data>(
      content: Sent,
      send: (content: Sent) => Request<{ data: Data }>,
    ): Promise<Data | Row> => telling(post(content, send)),
    {
      /** For asking before the form is checked, which a success may have emptied. Posting asks anyway. */
      find: (content: Content) => telling(find(content)),
    },
  )
}
