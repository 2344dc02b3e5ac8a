/*
 * Scrolls a long community feed and checks two things: that frames stay short, and that no card
 * moves once it has been laid out. Pictures are either the server's drawings or JPEG shots that
 * stand in for photos. Every interception is set up before the measured visit, and the watch on
 * cards before the scrolling.
 */
import { test } from 'vitest'
import {
  compare,
  frameAfter,
  intercept,
  lengthenList,
  report,
  scrollThrough,
  slowPhone,
  timeFrame,
} from './measure'

const NOTES = 300

type Note = { id: number; bodySnapshot: Record<string, string | undefined> }

/** Notes where each card lies when it is first laid out. */
const watchCards = `(() => {
  const boxOf = (card) => [card.offsetLeft, card.offsetTop, card.offsetHeight].join()
  const firstBoxes = new Map()
  const laidOut = new ResizeObserver((changes) => {
    for (const { target } of changes) if (!firstBoxes.has(target)) firstBoxes.set(target, boxOf(target))
  })
  const watch = (column) => [...column.children].forEach((card) => firstBoxes.has(card) || laidOut.observe(card))
  for (const column of document.querySelectorAll('.note-column')) {
    watch(column)
    new MutationObserver(() => watch(column)).observe(column, { childList: true })
  }
  window.countMoved = () => [...firstBoxes].filter(([card, box]) => boxOf(card) !== box).length
})()`

// The development server's drawings are parsed and painted on the page's own thread; people's photos are not.
test.for(['drawings', 'photos'])(`scrolling the feed to ${NOTES} notes with %s`, async (pictures) => {
  const { page, open, context } = await slowPhone()
  const frame = await timeFrame(page)
  if (pictures === 'photos')
    for (const [shape, height] of Object.entries({ tall: 400, square: 300, wide: 225, avatar: 300 })) {
      // The shot is taken from the feed itself, cropped to the shape's height, and from then on
      // answers every request for that shape.
      await open('/pages/community/index')
      await page.evaluate(frameAfter(`document.querySelector('.flow-item img:not(.waiting)')`))
      const body = await page.screenshot({ type: 'jpeg', clip: { x: 0, y: 200, width: 300, height } })
      await intercept(page, `/media/${shape}/`, () => ({ body, contentType: 'image/jpeg' }))
    }
  await lengthenList<Note>(page, '/api/moment/note/list', NOTES, (note, shift) => {
    // Ids have to differ between the repeated pages: note 7 becomes 200007 on page 2. The id in
    // the picture's address keeps the browser from reusing one cached picture for all repeats, and
    // fields without an address stay as they are.
    note.id += shift
    for (const key of ['image', 'imageUrl', 'cover'])
      note.bodySnapshot[key] &&= `${note.bodySnapshot[key]}?note=${note.id}`
  })
  await open('/pages/community/index', { user: 'main' })
  await page.evaluate(
    frameAfter(
      `document.querySelector('.flow-item') && document.querySelector('.v-swiper img:not(.waiting)')`,
    ),
  )
  await page.evaluate(watchCards)
  const slowest = await scrollThrough(page, 'flow-item', NOTES)
  // At 16.7 ms a frame the aim allows 31.7 ms, just short of two frames.
  compare(`scrolling ${NOTES} notes with ${pictures}: 95 in 100 frames`, slowest, frame, 1.9)
  const moved = await page.evaluate<number>('countMoved()')
  report(`scrolling ${NOTES} notes with ${pictures}: cards that move`, moved, 0, { unit: 'cards' })
  await context.close()
})
