/*
 * Loads the goods that an edit page works on, and leaves the page after a save. The id in the
 * page's address decides between a request for that goods and the draft that the app's services
 * hold.
 */
import type { GoodsToUpdate } from '@/common/api/shelf/own'
import { decode } from '@/common/method/url'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { useLoad } from '@/components/page/load'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'

/** What a page edits: the goods that its address names, else the draft. */
export function useEditedGoods(fill?: (goods: GoodsToUpdate) => void) {
  const { $ajax, store, goods } = useApp()
  const id = decode(useHostPage().query.id ?? '')
  const load = useLoad(
    async ({ wait }): Promise<GoodsToUpdate | null> => {
      // `allSettled` doesn't reject when one of its requests does, so a failed profile or shop
      // doesn't by itself fail the load of the goods.
      await wait(Promise.allSettled([store.getProfile(), store.getShop()]))
      if (!id) return goods.createGoods
      return (await wait($ajax('/api/shop/goods/getDetailToUpdate', { goodsId: id }, { loading: true }))).data
    },
    { pull: false, done: (found) => found && fill?.(found) },
  )
  return { id, load }
}

export function leaveSaved(leave: Steps['leave']) {
  platform.feedback.toast('已保存', { icon: 'success' })
  leave({ after: 1500 })
}
