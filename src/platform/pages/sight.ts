import { type ComputedRef, computed, type InjectionKey, inject, provide } from 'vue'
import { PAGE } from './hooks'

const SELECTED: InjectionKey<ComputedRef<boolean>> = Symbol('selected')

/** Whether the pane that the component stands in is selected, if it stands in one. */
export const usePaneSelected = (): ComputedRef<boolean> => inject(SELECTED, null) ?? computed(() => true)

/** Whether the user can see the component: the app is in front, its page on top, its pane selected. */
export function useInSight(): ComputedRef<boolean> {
  const page = inject(PAGE, null)
  const isSelected = usePaneSelected()
  return computed(() => (page?.state.shown ?? true) && isSelected.value)
}

/** For a component that keeps its content alive while it is hidden, as the host of a pane does. */
export function provideSight(isShown: () => boolean) {
  const isSelected = usePaneSelected()
  provide(
    SELECTED,
    computed(() => isSelected.value && isShown()),
  )
}
