import type { Addresses } from '.'

const detail = (id: number) => `/pages_sub/dynamics/article_detail?id=${id}`

export const addresses: Addresses = [
  '/pages/dynamics/article',
  '/pages/dynamics/article?tagId=2',
  // An article, a video, one for a higher level and a lesson that opens later.
  ...[9501, 9502, 9505, 101134].map(detail),
  // A trial, and a lesson to be bought.
  ...[101130, 101132].map((id) => ({ address: detail(id), user: 'none' as const })),
  '/pages_third/content/series?order_id=100025',
]
