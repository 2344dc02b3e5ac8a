import { reactive } from 'vue'

/** The previews whose start the user has asked to be told of, in this run of the app. */
export const reminders = reactive(new Set<number>())
