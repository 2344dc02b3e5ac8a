import { type Ref, ref } from 'vue'
import type { ResponseEnvelope } from '@/common/api'
import { useApp } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import { LOGIN_NEEDED } from '@/components/page/load'
import { usePage } from '@/platform/pages'

/** A counted list of the enterprise chat's tools. `load` asks for the login, and then has a page begun. */
export function useChatList(
  pager: Readonly<Ref<Pick<PagerHandle<unknown>, 'fail' | 'next'> | null>>,
  begin: (done: (answer: ResponseEnvelope) => void, n?: number) => void,
) {
  const { store } = useApp()
  /** Unknown until a load has succeeded. */
  const total = ref<number>()
  usePage({ onReachBottom: () => void pager.value?.next() })

  function count({ page }: ResponseEnvelope) {
    total.value = page?.total ?? 0
  }

  function load(n?: number): Promise<void> {
    return store.getQwLoginState({ name: 'agent' }).then(
      () => begin(count, n),
      () => pager.value?.fail(() => load(n), LOGIN_NEEDED.msg),
    )
  }

  return { load, total }
}
