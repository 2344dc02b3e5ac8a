import { reactive } from 'vue'
import { rememberForUser } from '@/common/store/memory'

/** The previews whose start the user has asked to be told of, in this run of the app. */
export const reminders = rememberForUser(() => reactive(new Set<number>()))
