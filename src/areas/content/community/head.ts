import type { CommunitySettings } from '@/common/api/content/notes'
import type { CommunityConfig } from '@/common/api/content/search'
import type { ContentBanner } from '@/common/api/content/shared'

function bannersOf(
  own: CommunitySettings | undefined,
  config: CommunityConfig,
  nobanner?: boolean,
): ContentBanner[] {
  if (!own) return nobanner ? [] : (config.banner ?? [])
  return own.header_config === 'banner' ? [own.banner || []].flat().map((imageUrl) => ({ imageUrl })) : []
}

/** What stands above the feed. The company's own settings come before the community's configuration. */
export function headOf(own: CommunitySettings | undefined, config: CommunityConfig, nobanner?: boolean) {
  const hasTopics = own?.header_config === 'topic_rank' && !!config.topics?.length
  return {
    isBannerFirst: Number(config.showStyle) === 2 && (!own || own.header_config === 'banner'),
    banners: bannersOf(own, config, nobanner),
    /** None: no box. An empty list: only its head. */
    topics: hasTopics ? config.topics?.slice(0, Number(own.topic_limited) || 0) : undefined,
  }
}
