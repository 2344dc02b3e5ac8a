import { ref } from 'vue'
import { platform } from '@/platform'

const KEY = 'show_addxiao'

/** Raised while the app runs for the first time after its installation. */
export const showAddXiao = ref(!platform.storage.get(KEY))
if (showAddXiao.value) platform.storage.set(KEY, '1')
