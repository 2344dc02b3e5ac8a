import { memory, type Place } from '../world'

export interface Category {
  id: number
  name: string
  /** 0: it is of the first level. */
  parentId: number
  icon: string
  banner?: string
}

export const categories = memory((tenant): Category[] => structuredClone(tenant.categories))

/** A category and those above it, from the first level down. */
export function pathOf(place: Place, categoryId: number): Category[] {
  const found = categories(place).find(({ id }) => id === categoryId)
  return found ? [...pathOf(place, found.parentId), found] : []
}

/** Whether one category is the other, or lies below it. */
export const isWithin = (place: Place, categoryId: number, outerId: number) =>
  pathOf(place, categoryId).some(({ id }) => id === outerId)
