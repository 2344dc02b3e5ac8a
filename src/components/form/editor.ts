import type { Ref } from 'vue'
import type { RequestDeferred } from '@/common/ajax/types'
import type { Deferred } from '@/common/deferred'
import { type Steps, useAction } from '@/components/action/action'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { useLoad } from '@/components/page/load'
import { platform } from '@/platform'

type Key = string | number

interface Editing<Held extends object, Id extends Key> {
  /** None while the record is new. */
  id(): Id | undefined
  load(id: Id): RequestDeferred<Held | null>
  fill(held: Held): void
  /** Resolves with what is wrong with the form. */
  check(): Promise<string | undefined>
  /** Shows what is wrong; in a toast unless given. */
  tell?(mistake: string): void
  /** Resolves with what the user is told then. */
  save(): Promise<string>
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

/** What the pages do alike that add a record, or load one to change or remove it. */
export function useEditor<Held extends object, Id extends Key>(page: Editing<Held, Id>) {
  const { toast } = platform.feedback
  const { tell = (mistake: string) => toast(mistake) } = page

  const held = useLoad(
    async ({ wait }): Promise<Held | typeof NEW | null> => {
      const id = page.id()
      return id === undefined ? NEW : (await wait(page.load(id))).data
    },
    {
      fill(record) {
        if (record && record !== NEW) page.fill(record as Held)
      },
    },
  )

  async function isGone(id: Id) {
    const request = page.load(id)
    request.mute()
    return request.promise().then(
      ({ data }) => !data,
      ({ code }) => Number(code) === GONE,
    )
  }

  const save = useAction(async ({ mask, leave }: Steps) => {
    const mistake = await page.check()
    if (mistake) return tell(mistake)
    mask()
    toast(await page.save(), { icon: 'success' })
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

  return { held, save, remove }
}
