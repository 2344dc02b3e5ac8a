import { memory, type Place } from '../world'
import { dayText, now } from './clock'

const last = memory(({ companyId }) => ({ id: companyId * 1000 }))

/** The id of anything new. It lies above the ids of the seeds, and no other company has it. */
export const nextId = (place: Place) => ++last(place).id

/** The number that users see of an order or a request: its day and its id. */
export const serialNumber = (place: Place, id: number) => `${dayText(now(place)).replaceAll('-', '')}${id}`
