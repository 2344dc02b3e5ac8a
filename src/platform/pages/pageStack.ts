import { defineComponent, h, type PropType, setTransitionHooks, type TransitionHooks, watchEffect } from 'vue'
import PageFrame from './pageFrame.vue'
import type { Pages } from './stack'

const ASIDE = { transform: 'translateX(100%)' }
const SLIDE = { duration: 240, easing: 'cubic-bezier(0.32, 0.72, 0, 1)' }

/**
 * How pages come and go. A transition group would lay out all pages at each change, which no page needs here.
 */
function createMotion(pages: Pages): TransitionHooks<HTMLElement> {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)')
  const hooks: TransitionHooks<HTMLElement> = {
    mode: 'default',
    persisted: false,
    beforeEnter() {},
    enter(page) {
      if (pages.motion === 'push' && !isStill.matches) page.animate([ASIDE, {}], SLIDE)
    },
    leave(page, remove) {
      if (pages.motion !== 'pop' || isStill.matches) return remove()
      // It stays aside until it is removed, which happens a moment after the slide.
      page.animate([{}, ASIDE], { ...SLIDE, fill: 'forwards' }).onfinish = remove
    },
    clone: () => hooks,
  }
  return hooks
}

/** Draws the open pages one above the other. */
export default defineComponent({
  props: {
    pages: { type: Object as PropType<Pages>, required: true },
    /** Neither taps nor keys reach the pages. */
    inert: Boolean,
  },
  setup(props) {
    const { pages } = props
    const motion = createMotion(pages)

    watchEffect(() => {
      const { browserTitle, title, label } = pages.entries.at(-1)?.window ?? {}
      document.title = browserTitle || title || label || 'Velmora'
    })

    return () =>
      pages.entries.map((entry, index) => {
        const covered = index < pages.entries.length - 1
        const frame = h(PageFrame, {
          key: entry.id,
          entry,
          pages,
          index,
          covered,
          inert: props.inert,
        })
        setTransitionHooks(frame, motion as TransitionHooks)
        return frame
      })
  },
})
