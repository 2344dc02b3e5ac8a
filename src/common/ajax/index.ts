import type { Services } from '../services'
import type { Ajax, Upload } from './types'

export function createRequests(_services: Services): { $ajax: Ajax; $upload: Upload } {
  return {} as { $ajax: Ajax; $upload: Upload }
}
