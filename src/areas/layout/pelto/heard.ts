import type { PeltoAction, PeltoContent, PeltoPlace, PeltoSize } from '@/common/api/layout'
import { asButton } from '@/components/action/asButton'
import { platform } from '@/platform'
import { getText } from './content'
import type { PeltoData } from './data'
import type { Drawn } from './layout'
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
  return texts
    .flatMap((one) => (one.iconfont ? [] : getText(one, data).trim()))
    .join(' ')
    .trim()
}

/** A button that shows a picture, or only a number, is called by the page it leads to. */
function nameOf(url: string | undefined, words: string[]): string {
  const name = words.filter(Boolean).join(' ')
  return /\p{L}/u.test(name) ? name : `${platform.pages.titleOf(url ?? '') || '查看详情'} ${name}`.trim()
}

/** In design units. No number where only the screen tells. */
const unitsOf = (size: PeltoSize | undefined) =>
  String(size).includes('%') ? Number.NaN : Number.parseFloat(String(size)) || 0

function placeOf({
  relative,
  right,
  bottom,
  left,
  ml,
  top,
  mt,
  width,
  height,
  lh,
  size,
}: PeltoContent & PeltoPlace) {
  const isKnown = !relative && !right && !bottom
  return {
    left: isKnown ? unitsOf(left) + unitsOf(ml) : Number.NaN,
    top: unitsOf(top) + unitsOf(mt),
    width: unitsOf(width),
    height: unitsOf(height || lh || size),
  }
}

const SHARES = { center: 0.5, right: 1 }

/** Whether an element lies where another one takes the taps. How long a text is isn't known, but where it begins. */
function isUnder(part: Part, area: Part): boolean {
  const [own, taker] = [placeOf(part), placeOf(area)]
  const right = own.left + own.width * (part.align ? SHARES[part.align] : 0) - taker.left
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
      const under = words
        ? []
        : parts.slice(0, index).filter((one) => !holdsButtons(one) && isUnder(one, part))
      for (const one of under) heard.set(one, HIDDEN)
      heard.set(part, asButton(nameOf(part.url, [words, ...under.map((one) => wordsOf(one, data))])))
    } else if (!words) heard.set(part, HIDDEN)
  })
  return heard
}

/** The same for a layout that is tapped as a whole. */
export const hearWhole = (layout: PeltoAction, parts: readonly Part[], data: PeltoData) =>
  findAction(layout) && !parts.some((part) => holdsButtons(part) || findAction(part))
    ? asButton(
        nameOf(
          layout.url,
          parts.map((part) => wordsOf(part, data)),
        ),
      )
    : undefined
