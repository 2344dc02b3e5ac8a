import type { Component } from 'vue'
import type { BlockType } from '@/common/api/home/decoration'
import { latePart } from '@/platform/code'
import type { Block } from './block'
import { blockKind } from './blockTable'

const fetchers: Partial<Record<BlockType, () => Promise<unknown>>> = {}

/**
 * A component whose code comes only to a page that has a block of one of these types. The four that nearly every
 * page begins with (search, categories, banner, entries) come with the page itself.
 */
function view<View extends Component>(types: BlockType[], load: () => Promise<{ default: View }>) {
  let code: Promise<{ default: View }> | undefined
  const fetchOnce = () => {
    code ??= load().catch((failure) => {
      code = undefined
      throw failure
    })
    return code
  }
  for (const type of types) fetchers[type] = fetchOnce
  return latePart(fetchOnce)
}

export const VMoment = view(['moment'], () => import('./component/vMoment.vue'))
export const GoodsList = view(['goods', 'group'], () => import('@/areas/goods/goodsList.vue'))
export const VSeckill = view(['seckill'], () => import('./component/vSeckill.vue'))
export const CrowdList = view(['crowd'], () => import('@/areas/activity/crowdList.vue'))
export const SharegroupList = view(['sharegroup'], () => import('@/areas/activity/sharegroupList.vue'))
export const VRecommend = view(['recommend'], () => import('./component/vRecommend.vue'))
export const TeamPerformance = view(['performance'], () => import('@/areas/member/TeamPerformance.vue'))
export const TeamData = view(['team_data'], () => import('./component/TeamData.vue'))
export const VPelto = view(['pelto'], () => import('@/areas/layout/VPelto.vue'))
export const TabUnity = view(['unity'], () => import('@/areas/content/tabUnity.vue'))
export const VSeries = view(['series'], () => import('@/areas/content/vSeries.vue'))

/** Fetches the code of these blocks. A component whose code didn't come asks again when it is drawn. */
export const fetchViews = (blocks: readonly Pick<Block, 'type'>[]) =>
  Promise.allSettled(blocks.map(({ type }) => Object.hasOwn(fetchers, type) && fetchers[type]?.()))

/** Dashes stand for their figures at first. */
const FIGURES: BlockType[] = ['performance', 'team_data']

/** Those that are drawn before any answer has come: they appear together, and push nothing aside. */
export const isDrawnAtOnce = ({ type }: Pick<Block, 'type'>) =>
  FIGURES.includes(type) || (type !== 'recommend' && !blockKind({ type }).load)
