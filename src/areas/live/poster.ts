import { getPosterBase } from '@/areas/share/poster/base'
import type { PosterSubjects } from '@/common/api/share'
import type { Services } from '@/common/services'

/** The poster function of a room, a playback or a preview. */
export const livePoster =
  (services: Services, subject: PosterSubjects['live'], shown: { title?: string; cover: string }) =>
  async () => ({ ...(await getPosterBase(services, 'live', subject)), ...shown, titleRows: 4 })
