import { reactive } from 'vue'
import { rememberForUser } from '@/common/store/memory'

/** The previews whose reminder was asked for on an anchor's page, in this run of the app. */
export const remindedPreviews = rememberForUser(() => reactive(new Set<number>()))
