import { computed, type Ref, shallowRef } from 'vue'
import type { RequestDeferred } from '@/common/ajax/types'
import type { Deferred } from '@/common/deferred'
import { isSameForm, withChanges } from '@/common/method/record'
import { type Steps, useAction } from '@/components/action/action'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { useKept } from '@/components/page/kept'
import { useLoad } from '@/components/page/load'
import { platform } from '@/platform'

type Key = string | number

interface Kept<Form> {
  form?: Form
  before?: Form
  sent?: Form
}

interface Editing<Held extends object, Form extends object, Id extends Key> {
  /** None while the record is new. */
  id(): Id | undefined
  load(id: Id): RequestDeferred<Held | null>
  /** All that the user fills in, as it stands for a new record. */
  form: Form
  /** What the record says of each field. One that it never tells, such as a password, stays empty. */
  toForm(held: Held): NoInfer<Form>
  /** Lays what the user has changed over the record as it is now; field by field unless given. */
  merge?(now: Form, mine: Form, before: Form): Form
  /** Under this name, what was entered outlasts a reload; with a number of an identity, as a secret. */
  kept?: { name: string; isSecret?: boolean }
  /** Resolves with what is wrong with the form. */
  check(): Promise<string | undefined>
  /** Shows what is wrong; in a toast unless given. */
  tell?(mistake: string): void
  /** Gets the record as it is now, unless it is new. Resolves with what the user is told then. */
  save(held?: Held): Promise<string>
  /** How long that is read before the page leaves. */
  pause?: number
  /** Asks whether the record is to be removed. */
  modal: Readonly<Ref<{ show(question: ModalOptions): Deferred<void, true | undefined> } | null>>
  question: ModalOptions
  remove(id: Id): Promise<unknown>
}

const GONE = 404

/** There is nothing to load, and that is no missing record. */
const NEW = {}

/**
 * What the pages do alike that add a record, or load one to change or remove it. Others may change it meanwhile:
 * it is loaded again before it is saved, and only what was entered here is laid over it.
 */
export function useEditor<Held extends object, Form extends object, Id extends Key>(
  page: Editing<Held, Form, Id>,
) {
  const { toast } = platform.feedback
  const { form, merge = withChanges, tell = (mistake: string) => toast(mistake) } = page

  /** The form without what was entered. */
  const before = shallowRef({ ...form })
  const isChanged = () => !isSameForm(form, before.value)
  /** The form as it was sent last: it may be saved although no answer has come. */
  const sent = shallowRef<Form>()

  const entries = () => (isChanged() || sent.value ? { form, before: before.value, sent: sent.value } : null)
  const kept = page.kept && useKept<Kept<Form> | null>(page.kept.name, entries, page.kept).held
  if (kept) {
    // An earlier release kept the form alone.
    Object.assign(form, kept.form ?? kept)
    before.value = kept.before ?? before.value
    sent.value = kept.sent
  }

  const held = useLoad(
    async ({ wait }): Promise<Held | typeof NEW | null> => {
      const id = page.id()
      return id === undefined ? NEW : (await wait(page.load(id))).data
    },
    { on: 'change', done: (record) => record && record !== NEW && take(record as Held) },
  )
  /** The record as it was loaded last; none while it is new. */
  const saved = computed(() => (held.data && held.data !== NEW ? (held.data as Held) : undefined))

  function take(record: Held) {
    // In the order of the form, in which isSameForm compares.
    const now = { ...before.value, ...page.toForm(record) }
    const merged = merge(now, form, before.value)
    // Also what was put back since.
    Object.assign(form, sent.value ? merge(merged, form, sent.value) : merged)
    before.value = now
    sent.value = undefined
  }

  async function isGone(id: Id) {
    const request = page.load(id)
    request.mute()
    return request.promise().then(
      ({ data }) => !data,
      ({ code }) => Number(code) === GONE,
    )
  }

  async function isRight() {
    const mistake = await page.check()
    if (mistake) tell(mistake)
    return !mistake
  }

  const save = useAction(async ({ mask, leave }: Steps) => {
    if (!(await isRight())) return
    mask()
    if (page.id() !== undefined) {
      await held.reload()
      if (held.failure) {
        tell(held.failure.msg)
        throw held.failure
      }
      if (!saved.value || !(await isRight())) return
    }
    sent.value = { ...form }
    toast(await page.save(saved.value), { icon: 'success' })
    leave({ after: page.pause })
  })

  const remove = useAction(
    async ({ ask, mask, leave }, id: Id) => {
      await ask(page.modal.value?.show(page.question))
      mask()
      // It may be done although the answer was lost, now or the time before.
      await page.remove(id).catch(async (failure) => {
        if (!(await isGone(id))) throw failure
      })
      toast('删除成功', { icon: 'success' })
      leave()
    },
    { excludes: save },
  )

  return { held, saved, isChanged, save, remove }
}
