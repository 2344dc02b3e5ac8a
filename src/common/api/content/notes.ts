import type { Flag, Id, Paging } from '..'

declare module '..' {
  interface Calls {
    /** Notes for a decorated page; `contentIds`, joined by commas, are the ones that it has chosen. */
    'GET /api/moment/home/random': {
      params: Paging & { showArticle?: Flag; contentIds?: string }
      data: CommunityNote[]
    }
    /** `action` 0 likes, 1 takes the like back. */
    'POST /api/moment/liked': { params: { relateId: Id; relateType: 'moment'; action: 0 | 1 } }
  }
}

/** A note of the community, as lists have it. */
export interface CommunityNote {
  id: number
  type?: 'image' | 'article' | 'video'
  category?: string
  /** Opens in place of the note's page. */
  url?: string
  /** Its picture is `image` for an image note, `imageUrl` for an article and `cover` for a video. */
  bodySnapshot?: { image?: string; imageUrl?: string; cover?: string; title?: string }
  textBody?: string
  /** `url` is the linked goods' picture. */
  goods?: { url?: string } | null
  createUserId?: Id
  nickName?: string
  avatar?: string
  liked?: Flag
  likedCount?: number
  /** "wait": under review. */
  status?: 'wait' | 'approved'
}

/** A tab of the content hub. */
export interface HubTab {
  type: 'community' | 'dynamics' | 'article'
  name?: string
}
