import type { Load } from '@/components/page/load'

/** The server refuses the content. No answer isn't a refusal, and what is held stays. */
export const isMissing = ({ hasLoaded, failure }: Pick<Load<unknown>, 'hasLoaded' | 'failure'>) =>
  !hasLoaded && failure?.code !== undefined
