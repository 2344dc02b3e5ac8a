import type { AuthAnswer } from '@/areas/account/vAuth.vue'
import { POST_JSON_UNMASKED } from '@/common/ajax/options'
import type { Flag, Id } from '@/common/api'
import type { Interaction } from '@/common/api/content/materials'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'

interface Mark<Item> {
  type: Interaction['interaction_type']
  idOf(item: Item): Id
  /** The fields of the item that hold the user's mark and its count. */
  flag: keyof Item
  count?: keyof Item
}

type Auth = { getLogin(force: boolean, skipInvitation: boolean): AuthAnswer } | null

/** Likes or collects a material or an article, or takes that back. The item shows it at once. */
export function useMark<Item extends object>(auth: () => Auth, { type, idOf, flag, count }: Mark<Item>) {
  const { $ajax } = useApp()

  function flip(item: Item) {
    const isSet: Flag = !item[flag]
    Object.assign(item, { [flag]: isSet })
    if (count) Object.assign(item, { [count]: Math.max(0, (Number(item[count]) || 0) + (isSet ? 1 : -1)) })
  }

  return useAction(
    async ({ ask }, item: Item) => {
      await ask(auth()?.getLogin(true, true))
      const path = `/api/moment2/content/interaction/${item[flag] ? 'cancel' : 'create'}` as const
      flip(item)
      await $ajax(path, { content_id: idOf(item), interaction_type: type }, POST_JSON_UNMASKED)
        .fail(() => flip(item))
        .promise()
    },
    { key: idOf },
  )
}
