/*
 * Lists the community pages: the feed, posts, topics and the steps of publishing one. Posts are
 * chosen by id and t together.
 */
import type { Addresses } from '.'

/**
 * Post 902 is opened through both the general and the video route, while the image route takes an
 * image post and an article.
 */
export const addresses: Addresses = [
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
