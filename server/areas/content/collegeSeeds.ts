/*
 * Supplies the content of the college: a fixed set of written articles, and the lessons that
 * belong to goods on sale. Both are built on `toArticle`, which derives picture, age and reads
 * from the position in the list, and `articles` joins them. The written ones are made once per
 * world, while lessons are made anew from the goods at each call, so a change to a lesson object
 * is lost.
 */
import type { ContentTag } from '@/common/api/content/college'
import { banner, square, terms } from '../../media'
import { DAY, HOUR } from '../../model/clock'
import { allGoods, type Goods } from '../../model/goods'
import { memory, type Place } from '../../world'

/** The last is reached by links only. */
export const COLLEGE_TAGS: (ContentTag & { isHidden?: boolean })[] = [
  { tagId: 1, tagName: '新手入门', parentId: 0 },
  { tagId: 2, tagName: '销售技巧', parentId: 0 },
  { tagId: 21, tagName: '朋友圈', parentId: 2 },
  { tagId: 22, tagName: '社群运营', parentId: 2 },
  { tagId: 3, tagName: '精品课程', parentId: 0 },
  { tagId: 4, tagName: '内部培训', parentId: 0, isHidden: true },
]

/**
 * Written articles and lessons share this shape; `soldAs` is what makes one of them paid content.
 */
export interface Article {
  id: number
  tagId: number
  title: string
  summary: string
  picture: string
  body: string
  createdTime: number
  /** Before this world began. */
  reads: number
  /**
   * Taken as 'article' by the detail page when absent.
   */
  format?: 'video' | 'audio' | 'article'
  /** It is read there, not in the app. */
  link?: string
  /** The lowest level that may read it. */
  level?: number
  /**
   * Compared with the world's clock; until then neither media nor full text is given out, even to
   * a buyer.
   */
  opensAt?: number
  trialSeconds?: number
  /** It is played in full by those who have bought this. */
  soldAs?: Goods
}

/**
 * The position decides the id, so a new row belongs at the end: one put in the middle would shift
 * the ids after it, and the first comments and the tests refer to 9501.
 */
const WRITTEN: [tagId: number, icon: string, title: string, summary: string, more?: Partial<Article>][] = [
  [1, 'rocket', '开店第一周，先做好这五件事', '从完善资料到发出第一条素材，照着做就能开张。'],
  [1, 'clapper-board', '三分钟学会分享商品', '海报、链接和素材各适合什么场合。', { format: 'video' }],
  [1, 'money-bag', '收益是怎么算出来的', '结算时间、提现规则，一篇讲清楚。'],
  [1, 'scroll', '经营规范须知', '这些红线不能碰。', { link: terms('经营规范') }],
  [1, 'crown', '高阶店主的年度规划', '把一年的目标拆到每一周。', { level: 9 }],
  [1, 'headphone', '路上听：售后沟通的分寸', '先处理心情，再处理事情。', { format: 'audio' }],
  [1, 'package', '发货与物流常见问题', '顾客催单时可以这样回答。'],
  [1, 'handshake', '怎样邀请第一位伙伴', '真诚比话术更管用。'],
  [1, 'calendar', '全年营销日历', '每个节日提前两周准备。'],
  [21, 'camera', '手机也能拍出好看的商品图', '用好窗边的自然光。'],
  [21, 'memo', '不招人烦的朋友圈怎么写', '三分生活，三分干货，一分广告。'],
  [22, 'speech-balloon', '让群活跃起来的七个办法', '固定栏目比红包更持久。'],
  [3, 'light-bulb', '公开课：找到你的第一百位顾客', '金牌店主的真实复盘。', { format: 'video' }],
  [4, 'locked', '新品培训讲义', '上市前请勿外传。'],
]

const bodyOf = (icon: string, title: string, summary: string) =>
  `<p>${summary}</p><p><img src="${banner([icon], '成长学院', title)}" width="750" height="320"></p>` +
  '<h3>先想清楚为谁而做</h3><p>写下你最熟悉的十位顾客，他们关心什么，你就从什么讲起。</p>' +
  '<h3>每天进步一点点</h3><p>选一个办法坚持一周，记下效果，再决定保留还是调整。</p>'

/**
 * Each step down the list is four days older: position 2 was created eight days and three hours
 * ago. The reads repeat after five positions, so position 5 has 12,860 again.
 */
function toArticle(at: number, icon: string, title: string, summary: string) {
  return {
    title,
    summary,
    picture: square(icon, at),
    body: bodyOf(icon, title, summary),
    createdTime: Date.now() - 3 * HOUR - at * 4 * DAY,
    reads: [12_860, 3204, 986, 451, 77][at % 5] ?? 0,
  }
}

/**
 * `more` is spread last and may override what was derived. The fifth row, at position 4, gets id
 * 9505 and level 9.
 */
const written = memory(() =>
  WRITTEN.map(
    ([tagId, icon, title, summary, more], at): Article => ({
      ...toArticle(at, icon, title, summary),
      id: 9501 + at,
      tagId,
      ...more,
    }),
  ),
)

/**
 * Goods without lessons yield none. The id comes from the lesson, not from its position, since
 * orders name it in their `contentIds`.
 */
const lessonsOf = (soldAs: Goods) =>
  (soldAs.lessons ?? []).map(
    ({ content_id, title = '', format_type, content_trial_time, opensAt }, at): Article => ({
      ...toArticle(at, 'teacup-without-handle', title, `《${soldAs.name}》第${at + 1}节`),
      id: content_id,
      tagId: 3,
      format: format_type,
      trialSeconds: content_trial_time,
      opensAt,
      soldAs,
    }),
  )

/** The written ones from 9501 on, then the lessons of the courses on sale. */
export const articles = (place: Place) => [...written(place), ...allGoods(place).flatMap(lessonsOf)]
