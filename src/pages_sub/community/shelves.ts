/*
 * Defines the shelves of a user's home and the card kinds on each, and labels a kind with its
 * count.
 */
import type { CardKind, HomeCounts, HomeShelf } from '@/common/api/content/home'

interface Shelf {
  key: HomeShelf
  title: string
  /**
   * The tuple type demands at least one kind, so the first always exists.
   */
  kinds: [CardKind, ...CardKind[]]
}

export const PUBLISHED: Shelf = { key: 'all', title: '发表', kinds: ['node'] }
const COLLECTED: Shelf = { key: 'collect', title: '收藏', kinds: ['brand_moment', 'college'] }
const LIKED: Shelf = { key: 'like', title: '赞过', kinds: ['node', 'brand_moment', 'college'] }

const KIND_NAMES: Record<CardKind, string> = { node: '笔记', brand_moment: '素材', college: '课程' }

/** What a user has collected is for their own eyes. */
export const shelvesOf = (isOwn: boolean) => (isOwn ? [PUBLISHED, COLLECTED, LIKED] : [PUBLISHED, LIKED])

/**
 * A count of 3 gives 笔记·3; zero or a missing count leaves the bare name.
 */
export const kindLabel = (kind: CardKind, counts?: HomeCounts | null) =>
  KIND_NAMES[kind] + (Number(counts?.[kind]) ? `·${counts?.[kind]}` : '')
