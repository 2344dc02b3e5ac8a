import type { ShareInfo } from '@/platform/pages'
import type { PosterData } from './types'

/** Adds the shared page's address and, to posters that show nothing of their own, its picture and title. */
export function completeData(data: PosterData, info: ShareInfo | undefined, webUrl: string): PosterData {
  const link = data.link ?? (info?.path && `${webUrl}#${info.path}`)
  const showsSomething = data.cover || data.title || data.recommend || data.bgimg?.some(({ url }) => url)
  return showsSomething ? { ...data, link } : { ...data, link, cover: info?.imageUrl, title: info?.title }
}
