/*
 * Merges a page's title settings with the store's colours into one title record.
 */
import type { PageConfig } from '@/common/api/home/decoration'
import { getIsBright } from '@/common/method'
import type { RootStore, TitleRecord } from '@/common/store/types'

/** The page's own colours, else those of the tenant's settings, else the theme's. */
export function toTitle(
  { name, configContent }: PageConfig,
  { pageColor, mine }: Pick<RootStore, 'pageColor' | 'mine'>,
): TitleRecord {
  const own = configContent?.title ?? {}
  const { topBgColor, topFontColor } = mine.home ?? {}
  // The tenant's colours count only as a pair: a background without a font colour is passed over.
  const [bgColor, frontColor] =
    topBgColor && topFontColor
      ? [topBgColor, topFontColor]
      : [pageColor || '#ffffff', getIsBright(pageColor) ? '#ffffff' : '#000000']
  // The page's own colours replace these singly, and an absent isSticky key means sticky.
  return {
    uri: 'page_',
    title: name ?? '',
    hideTitle: !!own.hideTitle,
    frontColor: own.frontColor || frontColor,
    bgColor: own.bgColor || bgColor,
    isSticky: 'isSticky' in own ? !!own.isSticky : true,
  }
}
