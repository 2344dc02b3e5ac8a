/*
 * Lists five series of promotional content, built from the first five goods and kept in memory.
 * The one endpoint narrows them by title and tag, then cuts out the page that was asked for.
 */
import type { ContentSeries } from '@/common/api/content/search'
import { type Area, endpoint, id, oneOf, optional, paged, paging, text } from '../../endpoint'
import { memory } from '../../world'

const THEMES = ['新品上市海报', '朋友圈文案合集', '真实买家秀', '一分钟讲解视频', '节日促销素材']

/** The last is only a link, to its goods. */
const series = memory(({ goods, companyId }) =>
  THEMES.map((theme, at): ContentSeries => {
    const about = goods[at]
    // True at position 4 alone, which gets the other type and a link; the rest have an empty link.
    const isLink = at === THEMES.length - 1
    return {
      series_id: companyId * 10 + 800 + at,
      series_type: isLink ? 'content_link' : 'content',
      link: isLink ? `/pages/goods/detail?goods_id=${about?.id}` : '',
      title: `${about?.name.split(' ')[0]}·${theme}`,
      ...{ tag_id: 1, tag_name: '产品素材', tag_icon: about?.detailPictures[0] },
    }
  }),
)

export const endpoints: Area = {
  'GET /api/moment2/content/series/list': endpoint({
    login: 'optional',
    params: {
      ...paging,
      content_type: oneOf('brand_moment'),
      title: optional(text()),
      tag_id: optional(id()),
    },
    answer(call) {
      const { title = '', tag_id } = call.params
      // A missing title becomes the empty text, which every title contains. All series carry tag
      // 1, so another tag finds nothing.
      const found = series(call).filter(
        (one) => one.title?.includes(title) && (!tag_id || one.tag_id === tag_id),
      )
      return paged(found, call.params)
    },
  }),
}
