/*
 * Copies a layout as it was configured into the form that is drawn, leaving the given one
 * untouched. Each element, child, slide and slide part gains the name its value is kept under, and
 * all but the slides gain their computed styles. The renderer prepares a layout first and then
 * lists its bindings, so that answers are stored under the same names that drawing looks up.
 */
import type { CSSProperties } from 'vue'
import type {
  PeltoAction,
  PeltoContent,
  PeltoElement,
  PeltoLayout,
  PeltoPlace,
  PeltoSlide,
} from '@/common/api/layout'
import { getPosition, getStyle } from './look'
import { getRandom } from './values'

/** With the name under which its value is kept. */
type Keyed<T> = T & { _random: string }

/** A text or picture with all that is worked out once. */
export type Drawn<T extends PeltoContent = PeltoContent> = Keyed<T> & { _style: CSSProperties }
type Placed<T extends PeltoContent> = Drawn<T> & { _position: CSSProperties }

export type SlidePart = Placed<PeltoContent & PeltoPlace & PeltoAction>
type DrawnSlide = Keyed<Omit<PeltoSlide, 'list'>> & { list: SlidePart[] }
export type DrawnElement = Placed<Omit<PeltoElement, 'child' | 'list'>> & {
  child?: Drawn
  list?: DrawnSlide[]
}
type DrawnLayout = Keyed<Omit<PeltoLayout, 'position'>> & { position: DrawnElement[] }
export type Tappable = DrawnLayout | DrawnElement | SlidePart

/**
 * The name depends only on `api`, `pn`, `pnChu` and a textual `show`, so records that read the
 * same thing share one kept value.
 */
const draw = <T extends PeltoContent>(content: T): Drawn<T> => ({
  ...content,
  _random: getRandom(content),
  _style: getStyle(content),
})

const place = <T extends PeltoContent & PeltoPlace>(content: T): Placed<T> => ({
  ...draw(content),
  _position: getPosition(content),
})

/**
 * A slide without a list gets an empty one, which lets `listBindings` spread it unchecked.
 */
const toSlide = (slide: PeltoSlide): DrawnSlide => ({
  ...slide,
  _random: getRandom(slide),
  list: (slide.list ?? []).map(place),
})

export function prepareLayout(layout: PeltoLayout): DrawnLayout {
  // A missing `position` becomes empty, and for an empty one `getPnData` asks nothing.
  return {
    ...layout,
    // A name that no element can have.
    _random: '',
    position: (layout.position ?? []).map((element) => ({
      ...place(element),
      child: element.child && draw(element.child),
      list: element.list?.map(toSlide),
    })),
  }
}

/** Everything that may take its value from the server. */
export const listBindings = (layout: DrawnLayout): Keyed<PeltoContent>[] =>
  [
    layout,
    ...layout.position.flatMap((element) => [
      ...(element.list ?? []).flatMap((slide) => [slide, ...slide.list]),
      element,
    ]),
  ].filter(({ api }) => api) as Keyed<PeltoContent>[]
