import { useAsked } from '@/components/page/asked'

/** The holder's pages take 0, or what is no number, for no card. */
export const useOwnCardId = () => Number(useAsked('cardId').cardId) || ''
