import type { Ref } from 'vue'

/** A component of the template, as `useTemplateRef` gives it: null while it isn't shown. */
export type Placed<Component extends abstract new (...args: never) => unknown> = Readonly<
  Ref<InstanceType<Component> | null>
>
