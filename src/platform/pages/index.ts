export { type PageQuery, parseAddress } from './address'
export {
  type PageHooks,
  type Pane,
  type ShareEvent,
  type ShareInfo,
  useHostPage,
  usePage,
  usePaneHost,
} from './hooks'
export { usePageCode } from './pageCode'
export { provideSight, useInSight, usePaneSelected } from './sight'
export {
  createPages,
  emit,
  type NavigationButton,
  type PageEntry,
  type PageRoute,
  type Pages,
  type WindowSettings,
} from './stack'
