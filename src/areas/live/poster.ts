import { getPosterBase } from '@/areas/share/poster/base'
import type { PosterSubjects } from '@/common/api/share'
import type { Services } from '@/common/services'

/** The poster of a room, a playback or a preview. */
export async function livePoster(
  services: Services,
  subject: PosterSubjects['live'],
  shown: { title?: string; cover: string },
) {
  return { ...(await getPosterBase(services, 'live', subject)), ...shown, titleRows: 4 }
}
