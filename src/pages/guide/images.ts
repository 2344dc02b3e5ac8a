import type { GuideImage, MineConfig } from '@/common/api/home'
import type { KeyValueStorage } from '@/platform/storage'

export interface GuideShow {
  images: GuideImage[]
  canSkip: boolean
  /** The splash image leaves by itself; the guide images wait for the user. */
  timed: boolean
}

const withPicture = (images?: GuideImage[] | null) => images?.filter((image) => image?.url) ?? []

/** What this start shows, and remembers it: the guide images once, then one splash image in turn. */
export function nextShow(given: MineConfig['appSwipe'], storage: KeyValueStorage): GuideShow | undefined {
  const guide = withPicture(given?.swipe)
  if (guide.length && !storage.get('guide_swipe')) {
    storage.set('guide_swipe', 1)
    return { images: guide, canSkip: !given?.hideTiaoSwipe, timed: false }
  }
  const splash = withPicture(given?.load)
  const turn = Number(storage.get('guide_load')) || 0
  const index = turn < splash.length ? turn : 0
  const image = splash[index]
  if (!image) return undefined
  storage.set('guide_load', index + 1)
  return { images: [image], canSkip: !given?.hideTiao, timed: true }
}
