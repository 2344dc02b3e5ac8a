import { reactive } from 'vue'

/** The previews whose reminder was asked for on an anchor's page, in this run of the app. */
export const reminded = reactive(new Set<number>())
