import type { ContentBanner } from './shared'

declare module '..' {
  interface Calls {
    'GET /api/moment/conf/get': { data: HubConfig }
  }
}

/** A tab of the content hub. */
export interface HubTab {
  type: 'community' | 'dynamics' | 'article'
  name?: string
  /** For its pane: the query of the list, or the pane's own tabs. */
  param?: object | null
}

export interface HubConfig {
  /** `param` is a JSON text here. */
  tabs?: (Omit<HubTab, 'param'> & { param?: string | HubTab['param'] })[] | null
  title?: string
  banner?: ContentBanner[] | null
}
