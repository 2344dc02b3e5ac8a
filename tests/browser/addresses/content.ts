/*
 * Gathers the addresses of three kinds of content, the community, the materials and the college,
 * into a single area. Each has its own list, and the lists are joined at the end in that order.
 * The index takes the area's name from the file, so all of them come out under `content`.
 */
import type { Addresses } from '.'

/**
 * The two feeds differ only in company, as do the two goods choosers.
 */
const community: Addresses = [
  '/pages/community/index',
  { address: '/pages/community/index', company: 'commission' },
  '/pages_sub/community/detail?id=902&t=video&c=recommendZone',
  '/pages_sub/community/detail_image?id=901&t=image&c=recommendZone&jump=1',
  '/pages_sub/community/detail_image?id=903&t=article&c=recommendZone',
  '/pages_sub/community/detail_video?id=902&t=video&c=recommendZone',
  '/pages_sub/community/homepage',
  '/pages_sub/community/topic?id=801&title=%E5%A5%BD%E7%89%A9%E5%88%86%E4%BA%AB',
  '/pages_sub/community/more_topic',
  '/pages_sub/community/add',
  '/pages_sub/community/view?idx=0',
  '/pages_sub/community/choose_goods?idx=0',
  { address: '/pages_sub/community/choose_goods?idx=0', company: 'dealer' },
  '/pages_sub/community/success?id=901&t=image&c=recommendZone&state=wait',
]

/**
 * The plain strings open in the mall; the agent company has its own index and a page found by uri.
 */
const materials: Addresses = [
  '/pages/dynamics/index',
  '/pages/dynamics/index?tagId=12',
  { address: '/pages/dynamics/index', company: 'agent' },
  { address: '/pages/home/page?uri=page_302', company: 'agent' },
  ...[9001, 9002, 9003, 9006].map((id) => `/pages_sub/dynamics/detail?id=${id}`),
]

/**
 * Takes a single parameter, so it can be handed to map directly: the index that map adds is
 * ignored.
 */
const detail = (id: number) => `/pages_sub/dynamics/article_detail?id=${id}`

const college: Addresses = [
  '/pages/dynamics/article',
  '/pages/dynamics/article?tagId=2',
  // An article, a video, one for a higher level and a lesson that opens later.
  ...[9501, 9502, 9505, 101134].map(detail),
  // A trial, and a lesson to be bought.
  ...[101130, 101132].map((id) => ({ address: detail(id), user: 'none' as const })),
  '/pages_third/content/series?order_id=100025',
]

/**
 * The index imports just this name; a list left out here would never be visited.
 */
export const addresses = [...community, ...materials, ...college]
