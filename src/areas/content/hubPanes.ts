import type { Component } from 'vue'
import type { HubTab } from '@/common/api/content/hub'
import TabArticle from './college/tabArticle.vue'
import TabCommunity from './community/tabCommunity.vue'
import TabDynamics from './material/tabDynamics.vue'

/** What the hub shows for each type of tab. A pane takes the property `parms` and exposes a `ContentPane`. */
export const HUB_PANES: Partial<Record<HubTab['type'], Component>> = {
  community: TabCommunity,
  dynamics: TabDynamics,
  article: TabArticle,
}
