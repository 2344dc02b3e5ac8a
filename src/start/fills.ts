/** The copying and searching functions that the oldest browsers lack. Libraries use them too. */
export const arrayFills = {
  // A place outside the list reads as undefined: in a list of four, 9 stays 9 and -9 becomes -5.
  at(this: ArrayLike<unknown>, index: number) {
    return this[placeOf(this, index)]
  },
  findLast(this: unknown[], test: Test, self?: unknown) {
    // Without a match the index is -1, and an array has nothing there, so the result is undefined.
    return this[lastIndex(this, test, self)]
  },
  findLastIndex(this: unknown[], test: Test, self?: unknown) {
    return lastIndex(this, test, self)
  },
  toReversed(this: unknown[]) {
    return [...this].reverse()
  },
  toSorted(this: unknown[], compare?: (one: unknown, other: unknown) => number) {
    return [...this].sort(compare)
  },
  // The arguments are spread because their number counts: splice(1) removes all from place 1 on,
  // but splice(1, undefined) removes nothing.
  toSpliced(this: unknown[], ...change: Parameters<typeof Array.prototype.splice>) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  with(this: unknown[], index: number, value: unknown) {
    const copy = [...this]
    const place = placeOf(copy, index)
    // The spread has filled any holes, so this holds just for 0 to length - 1. In a list of four,
    // -1 becomes 3 and passes; 4 and -5 throw.
    if (!(place in copy)) throw new RangeError(`no place ${index}`)
    copy[place] = value
    return copy
  },
}

type Test = (value: unknown, index: number, list: unknown[]) => unknown

/**
 * Cuts off fractions and takes NaN for 0; a negative index counts from the end. The result may
 * still lie outside the list, which the callers deal with.
 */
function placeOf({ length }: ArrayLike<unknown>, index: number) {
  const whole = Math.trunc(index) || 0
  return whole < 0 ? length + whole : whole
}

function lastIndex(list: unknown[], test: Test, self: unknown) {
  let index = list.length - 1
  while (index >= 0 && !test.call(self, list[index], index, list)) index--
  return index
}

const objectFills = {
  // biome-ignore lint/suspicious/noPrototypeBuiltins: the better way is the one that is missing
  hasOwn: (record: object, key: PropertyKey) => Object.prototype.hasOwnProperty.call(record, key),
}

/**
 * A method that the browser has is kept. Those added are not enumerable, so a for...in loop over
 * an array doesn't meet them.
 */
function fill(owner: object, fills: object) {
  for (const [name, value] of Object.entries(fills))
    if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true })
}

fill(Array.prototype, arrayFills)
// The typed arrays share one parent prototype, which is reached here through Int8Array.
for (const { prototype } of [String, Object.getPrototypeOf(Int8Array)]) fill(prototype, { at: arrayFills.at })
fill(Object, objectFills)

// Without the property, Vue writes `inert="false"`, which means true. `base.css` keeps taps away, and this the keys.
if (!('inert' in HTMLElement.prototype))
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    configurable: true,
    get(this: HTMLElement) {
      return this.hasAttribute('inert')
    },
    set(this: HTMLElement, isInert: boolean) {
      this.toggleAttribute('inert', isInert)
      const focused = document.activeElement
      if (isInert && focused instanceof HTMLElement && this.contains(focused)) focused.blur()
    },
  })
