import { shallowRef } from 'vue'
import type { Id } from '@/common/api'
import type { ContentSeries } from '@/common/api/content/search'
import { pageAddress } from '@/common/method/url'
import { type Services, useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'

const PAGE_SIZE = 20

/** A series is a link of the company's, or opens its materials. */
export function openSeries({ goPage, trust }: Services, { series_type, link, series_id }: ContentSeries) {
  if (series_type !== 'content_link') goPage(pageAddress('/pages/dynamics/index', { sid: series_id }))
  else if (link) goPage(trust(link))
}

/** The series of one tag, page by page. Another tag's answer, however late, never joins them. */
export function useSeriesCards() {
  const { $ajax } = useApp()
  /** None until the first page has come. */
  const series = shallowRef<ContentSeries[]>()
  /** Of the page that is on its way or comes next; none at the end. */
  let nowParm: { page: number; tag_id?: Id } | undefined

  const load = useLoad(
    async ({ wait }) => {
      if (!nowParm) return
      const { page, tag_id } = nowParm
      const params = { page, num: PAGE_SIZE, content_type: 'brand_moment', tag_id } as const
      const answer = await wait($ajax('/api/moment2/content/series/list', params, { canNoToken: true }))
      const cards = answer.data ?? []
      series.value = page === 1 ? cards : [...(series.value ?? []), ...cards]
      const hasMore = Number(answer.page?.total) > page * PAGE_SIZE || cards.length >= PAGE_SIZE
      nowParm = hasMore ? { page: page + 1, tag_id } : undefined
    },
    { on: 'call' },
  )

  return {
    series,
    load,
    first(tag_id?: Id) {
      nowParm = { page: 1, tag_id }
      return load.reload()
    },
    next: () => nowParm && !load.pending && load.reload(),
  }
}
