import { ref } from 'vue'
import { platform } from '@/platform'

const KEY = 'show_addxiao'

/** Raised while the app runs for the first time after its installation. */
export const showAddXiao = ref(!platform.phoneStorage.get(KEY))
if (showAddXiao.value) platform.phoneStorage.set(KEY, '1')
