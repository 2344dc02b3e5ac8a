import { type ComputedRef, computed, type InjectionKey, inject, provide } from 'vue'
import { PAGE } from './hooks'

const SIGHT: InjectionKey<ComputedRef<boolean>> = Symbol('sight')

/** Whether the user can see the component: the app is in front, its page on top, its pane selected. */
export function useInSight(): ComputedRef<boolean> {
  const page = inject(PAGE, null)
  return inject(SIGHT, null) ?? computed(() => page?.state.shown ?? true)
}

/** For a component that keeps its content alive while it is hidden, as the host of a pane does. */
export function provideSight(isShown: () => boolean) {
  const inSight = useInSight()
  provide(
    SIGHT,
    computed(() => inSight.value && isShown()),
  )
}
