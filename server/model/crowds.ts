import type { Place } from '../world'
import { type ActivityOf, activitiesOfKind } from './activities'
import { sum } from './amounts'
import { ago, now } from './clock'
import { cancelOrder, confirmOrder, orders } from './orders'
import { timePassed } from './signal'

/** What a crowd funding has reached, also by what it has paid back at its end. */
export function crowdProgress(place: Place, crowd: ActivityOf<'crowd'>) {
  const lines = orders(place)
    .flatMap(({ state, lines }) => (['unpaid', 'cancelled', 'expired'].includes(state) ? [] : lines))
    .filter(({ notes }) => notes.activityId === crowd.id)
  const raised = crowd.raisedBefore + sum(lines, ({ price, count }) => price * count)
  return {
    raised,
    isReached: raised >= crowd.target,
    supporters: crowd.supportersBefore + lines.length,
    inFull:
      Math.round(crowd.supportersBefore * 0.6) +
      lines.filter(({ price }) => price !== crowd.partAmount).length,
  }
}

/** At its end a crowd funding ships what it has sold, or gives the money back, as it does to who only helped. */
timePassed.listen((place) => {
  for (const crowd of activitiesOfKind(place, 'crowd')) {
    const overdue = now(place) - crowd.end
    const waiting = orders(place).filter(
      ({ state, notes }) => state === 'waiting' && notes.crowd?.id === crowd.id,
    )
    if (overdue < 0 || !waiting.length) continue
    const { isReached } = crowdProgress(place, crowd)
    ago(place, overdue, () => {
      for (const order of waiting) {
        if (isReached && order.notes.crowd?.supportType !== 'part') confirmOrder(place, order)
        else cancelOrder(place, order, 'failed')
      }
    })
  }
})
