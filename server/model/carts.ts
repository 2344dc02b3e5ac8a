import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { checkWhole } from './amounts'
import { findSpecOnSale } from './goods'
import { nextId } from './ids'

/** "purchase" buys into a dealer's local stock, "reserve" into the cloud stock. */
export type CartType = 'default' | 'purchase' | 'reserve'

/** Names a cart: a user has one of each type, and one more in each pool. */
export interface Cart {
  userId: number
  type: CartType
  poolId?: number
}

/** A cart holds no stock back. */
export interface CartItem {
  readonly id: number
  /** The shop in which it was put into the cart, and which sells it. */
  readonly shopId: number
  readonly specId: number
  /** The sale unit that `count` counts in; none: single pieces. */
  readonly unitId?: number
  count: number
}

export type CartChoice = Omit<CartItem, 'id'>

/** Whether both are counted in one line. */
export const isSameChoice = (one: Omit<CartChoice, 'count'>, other: Omit<CartChoice, 'count'>) =>
  one.shopId === other.shopId && one.specId === other.specId && one.unitId === other.unitId

const carts = memory(() => new Map<string, CartItem[]>())

const nameOf = ({ userId, type, poolId }: Cart) => `${userId} ${type} ${poolId ?? 0}`

export const cartItems = (place: Place, cart: Cart): readonly CartItem[] =>
  carts(place).get(nameOf(cart)) ?? []

export function removeFromCart(place: Place, cart: Cart, isRemoved: (item: CartItem) => boolean) {
  const left = cartItems(place, cart).filter((item) => !isRemoved(item))
  carts(place).set(nameOf(cart), left)
}

/** Adds to an item, or with a count below zero takes from it. An item of which nothing is left goes. */
export function addToCart(place: Place, cart: Cart, item: CartChoice) {
  if (!Number.isSafeInteger(item.count)) throw new Refusal(400, '数量不正确')
  if (item.count > 0) findSpecOnSale(place, item.specId)
  keepInCart(place, cart, item)
}

/** The same unchecked, for seeds: a goods may have gone off sale since it was added. */
export function keepInCart(place: Place, cart: Cart, choice: CartChoice) {
  const { shopId, specId, unitId, count } = choice
  const items = cartItems(place, cart)
  const known = items.find((item) => isSameChoice(item, choice))
  if (known) known.count += count
  else carts(place).set(nameOf(cart), [...items, { id: nextId(place), shopId, specId, unitId, count }])
  removeFromCart(place, cart, (item) => item.count <= 0)
}

/** Puts another choice in an item's place. An item that holds that choice already is joined to it. */
export function replaceInCart(place: Place, cart: Cart, id: number, choice: CartChoice) {
  checkWhole(choice.count, '数量')
  const items = cartItems(place, cart)
  const twin = items.find((item) => item.id !== id && isSameChoice(item, choice))
  const replaced = { ...choice, id, count: choice.count + (twin?.count ?? 0) }
  const left = items.filter((item) => item !== twin).map((item) => (item.id === id ? replaced : item))
  carts(place).set(nameOf(cart), left)
}
