import type { PeltoAction, PeltoContent, PeltoPlace, PeltoSize } from '@/common/api/layout'
import { asButton } from '@/components/action/asButton'
import { platform } from '@/platform'
import { getText } from './content'
import type { PeltoData } from './data'
import type { Drawn } from './layout'
import { getSize } from './look'
import { canShow } from './rules'
import { findAction } from './taps'

type Part = Drawn & PeltoPlace & PeltoAction & { child?: Drawn; copy?: unknown }

const HIDDEN = { 'aria-hidden': true }

/** What holds buttons of its own can't be one. */
const holdsButtons = ({ type, copy }: Part) => !!copy || type === 'swiper' || type === 'good'

function wordsOf(part: Part, data: PeltoData): string {
  if (part.type !== 'text') return ''
  const { child } = part
  const texts = [part, ...(child && child.type !== 'img' && canShow(child, data) ? [child] : [])]
  const words = texts.filter(({ iconfont }) => !iconfont).map((one) => getText(one, data))
  return words.join(' ').trim()
}

/** What shows a picture, or only a number, is called by the page it leads to. */
function toButton({ url }: PeltoAction, shown: readonly Part[], data: PeltoData) {
  const words = shown.map((part) => wordsOf(part, data)).filter(Boolean)
  if (!/\p{L}/u.test(words.join())) words.unshift(platform.pages.titleOf(url ?? '') || '查看详情')
  return asButton(words.join(' '))
}

/** In design units. NaN for a share, as only the screen tells what that is. */
const unitsOf = (size: PeltoSize | undefined) => Number(getSize(size, String) ?? 0)

function placeOf(part: PeltoContent & PeltoPlace) {
  const { relative, right, bottom, left, ml, top, mt, width, height, lh, size } = part
  const isKnown = !relative && !right && !bottom
  return {
    left: isKnown ? unitsOf(left) + unitsOf(ml) : Number.NaN,
    top: unitsOf(top) + unitsOf(mt),
    width: unitsOf(width),
    height: unitsOf(height || lh || size),
  }
}

/** Where in its width a text begins, or what stands for that. */
const startOf = ({ align }: PeltoContent) => (align === 'center' ? 0.5 : Number(align === 'right'))

/** Whether an element lies where another one takes the taps. How long a text is isn't known, but where it begins. */
function isUnder(part: Part, area: Part): boolean {
  const [own, taker] = [placeOf(part), placeOf(area)]
  const right = own.left + own.width * startOf(part) - taker.left
  const down = own.top + own.height / 2 - taker.top
  return right >= 0 && right <= taker.width && down >= 0 && down <= taker.height
}

/**
 * How a screen reader hears the elements of a layout: attributes that make each one with an action a button. A mere
 * area is called by what it lies over, which isn't heard on its own.
 */
export function hear<T extends Part>(parts: readonly T[], data: PeltoData): Map<T, object> {
  const heard = new Map<T, object>()
  parts.forEach((part, index) => {
    if (holdsButtons(part)) return
    const words = wordsOf(part, data)
    if (findAction(part)) {
      const isCovered = (one: T) => !words && !holdsButtons(one) && isUnder(one, part)
      const covered = parts.slice(0, index).filter(isCovered)
      for (const one of covered) heard.set(one, HIDDEN)
      heard.set(part, toButton(part, [part, ...covered], data))
    } else if (!words) heard.set(part, HIDDEN)
  })
  return heard
}

/** The same for a layout that is tapped as a whole. */
export const hearWhole = (layout: PeltoAction, parts: readonly Part[], data: PeltoData) =>
  findAction(layout) && !parts.some((part) => holdsButtons(part) || findAction(part))
    ? toButton(layout, parts, data)
    : undefined
