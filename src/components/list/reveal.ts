/** Brings an item to the middle of its parent, which is positioned and scrolls. The page stays where it is. */
export function reveal(item: Element | null | undefined, behavior?: ScrollBehavior) {
  const scroller = item?.parentElement
  if (!scroller || !(item instanceof HTMLElement)) return
  scroller.scrollTo({
    left: item.offsetLeft - (scroller.clientWidth - item.offsetWidth) / 2,
    top: item.offsetTop - (scroller.clientHeight - item.offsetHeight) / 2,
    behavior,
  })
}
