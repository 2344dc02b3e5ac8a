import { sentId } from '@/common/method/record'
import { useAsked } from '@/components/page/asked'

/** The holder's pages take 0, or what is no number, for no card. */
export function useOwnCardId() {
  const { cardId = '' } = useAsked('cardId')
  return /^[1-9]\d*$/.test(cardId) ? sentId(cardId) : ''
}
