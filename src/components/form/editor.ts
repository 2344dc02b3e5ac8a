import { type Ref, shallowRef } from 'vue'
import type { RequestDeferred } from '@/common/ajax/types'
import type { Failure } from '@/common/api'
import type { Deferred } from '@/common/deferred'
import { isSameForm, withChanges } from '@/common/method/record'
import { type Steps, useAction } from '@/components/action/action'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { useKept } from '@/components/page/kept'
import { useLoad } from '@/components/page/load'
import { platform } from '@/platform'

type Key = string | number

interface KeptAs {
  name: string
  /** With a number of an identity. */
  isSecret?: boolean
}

interface Kept<Form> {
  form: Form
  before: Form
}

interface Editing<Held extends object, Form extends object, Id extends Key> {
  /** None while the record is new. */
  id(): Id | undefined
  load(id: Id): RequestDeferred<Held | null>
  /** All that the user fills in, as it stands for a new record. */
  form: Form
  /** What the record says of these fields. */
  toForm(held: Held): Partial<Form>
  /** Lays what the user has changed over the record as it is now; field by field unless given. */
  merge?(now: Form, mine: Form, before: Form): Form
  /** Under this name, what was entered outlasts a reload. */
  kept?: KeptAs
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

  /** The record as it was loaded last; none while it is new. */
  const saved = shallowRef<Held>()
  /** The form without what was entered. */
  const before = shallowRef({ ...form })
  const isChanged = () => !isSameForm(form, before.value)
  if (page.kept) takeKept(page.kept)

  function takeKept({ name, isSecret }: KeptAs) {
    const source = () => (isChanged() ? { form, before: before.value } : null)
    const { held: kept } = useKept<Partial<Kept<Form>> | null>(name, source, { isSecret })
    if (!kept) return
    // An earlier release kept no `before`, and some fields beside the form.
    const entered = { ...kept, ...kept.form } as Partial<Form>
    for (const key in form) if (key in entered) form[key] = entered[key] as Form[typeof key]
    before.value = kept.before ?? before.value
  }

  const held = useLoad(
    async ({ wait }): Promise<Held | typeof NEW | null> => {
      const id = page.id()
      return id === undefined ? NEW : (await wait(page.load(id))).data
    },
    { done: (record) => record !== NEW && take(record as Held | null) },
  )

  function take(record: Held | null) {
    saved.value = record ?? undefined
    if (!record) return
    const now = { ...before.value, ...page.toForm(record) }
    Object.assign(form, merge(now, form, before.value))
    before.value = now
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

  /** Tells whether the record still stands. */
  async function renew(id: Id) {
    const request = page.load(id)
    request.mute()
    const { data } = await request.promise().catch((failure: Failure) => {
      tell(failure.msg)
      throw failure
    })
    held.data = data
    take(data)
    return !!data
  }

  const save = useAction(async ({ mask, leave }: Steps) => {
    if (!(await isRight())) return
    mask()
    const id = page.id()
    if (id !== undefined && !((await renew(id)) && (await isRight()))) return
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
