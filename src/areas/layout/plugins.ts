import { type Component, defineAsyncComponent } from 'vue'

/**
 * Components that other areas bring, by name. Where one isn't there, its place stays empty.
 * To plug one in, create it at its path.
 */
const files = {
  VRelation: import.meta.glob<Component>('../customer/VRelation.vue', { import: 'default' }),
}

export function getPlugin(name: keyof typeof files): Component | undefined {
  const [load] = Object.values(files[name])
  return load && defineAsyncComponent(load)
}
