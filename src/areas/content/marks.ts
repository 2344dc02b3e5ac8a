import type { AuthAnswer } from '@/areas/account/vAuth.vue'
import { POST_JSON_UNMASKED } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { Interaction } from '@/common/api/content/materials'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { useEvents } from '@/components/time/events'
import { platform } from '@/platform'

type Kind = Interaction['interaction_type']

declare module '@/platform/events' {
  interface AppEvents {
    /** The user likes or collects the material or article, or does no longer. */
    contentMarked: [type: Kind, id: Id, isSet: boolean]
  }
}

interface Mark<Item> {
  type: Kind
  idOf(item: Item): Id
  /** The fields of the item that hold the user's mark and its count. */
  flag: keyof Item
  count?: keyof Item
  /** Those that the view holds: they follow when they are marked elsewhere. */
  held(): readonly Item[]
}

type Auth = { getLogin(force: boolean, skipInvitation: boolean): AuthAnswer } | null

/** Likes or collects a material or an article, or takes that back. All views show it at once. */
export function useMark<Item extends object>(
  auth: () => Auth,
  { type, idOf, flag, count, held }: Mark<Item>,
) {
  const { $ajax } = useApp()

  function set(item: Item, isSet: boolean) {
    if (!!item[flag] === isSet) return
    Object.assign(item, { [flag]: isSet })
    if (count) Object.assign(item, { [count]: Math.max(0, (Number(item[count]) || 0) + (isSet ? 1 : -1)) })
  }

  useEvents().on('contentMarked', (marked, id, isSet) => {
    if (marked === type) for (const item of held()) if (isSameId(idOf(item), id)) set(item, isSet)
  })

  return useAction(
    async ({ ask }, item: Item) => {
      await ask(auth()?.getLogin(true, true))
      const wasSet = !!item[flag]
      const content_id = idOf(item)
      const show = (isSet: boolean) => platform.events.emit('contentMarked', type, content_id, isSet)
      show(!wasSet)
      const path = `/api/moment2/content/interaction/${wasSet ? 'cancel' : 'create'}` as const
      await $ajax(path, { content_id, interaction_type: type }, POST_JSON_UNMASKED)
        .fail(() => show(wasSet))
        .promise()
    },
    { key: idOf },
  )
}
