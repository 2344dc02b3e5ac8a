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

/** Whether a part lies where another one takes the taps. How long a text is isn't known, but where it begins. */
function isUnder(part: Part, area: Part, data: PeltoData): boolean {
  const [own, taker] = [placeOf(part), placeOf(area)]
  const from = part.align || (wordsOf(part, data) ? 'left' : 'center')
  const right = own.left + own.width * { left: 0, center: 0.5, right: 1 }[from] - taker.left
  const down = own.top + own.height / 2 - taker.top
  return right >= 0 && right <= taker.width && down >= 0 && down <= taker.height
}

/**
 * How a screen reader hears the elements of a layout: attributes that make each one with an action a button. A mere
 * area is called by what it lies over, which isn't heard on its own.
 */
export function hear<T extends Part>(elements: readonly T[], data: PeltoData): Map<T, object> {
  const heard = new Map<T, object>()
  const parts = elements.filter((part) => canShow(part, data) && !holdsButtons(part))
  parts.forEach((part, index) => {
    if (!findAction(part)) return
    const covered = wordsOf(part, data) ? [] : parts.slice(0, index).filter((one) => isUnder(one, part, data))
    for (const one of covered) heard.set(one, { 'aria-hidden': true })
    heard.set(part, toButton(part, [part, ...covered], data))
  })
  return heard
}

/** The same for a layout that is tapped as a whole. */
export function hearWhole(layout: PeltoAction & { position: readonly Part[] }, data: PeltoData) {
  const parts = layout.position.filter((part) => canShow(part, data))
  const isWhole = findAction(layout) && !parts.some((part) => holdsButtons(part) || findAction(part))
  return isWhole ? toButton(layout, parts, data) : undefined
}
