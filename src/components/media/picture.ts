import { useApp } from '@/common/services'

export const NO_PICTURE = '/static/image/no-img.jpg'

/** The app's own copy of a built-in picture. The app needn't lie at the root of its site. */
export const ownCopy = (path: string) => (path.startsWith('/static/') ? `.${path}` : path)

/** Gives the address of a picture: a built-in one lies on the static host, where there is one. */
export function usePictureAddress() {
  const { staticHost } = useApp().CONFIG.settings
  return (path: string) => (staticHost && path.startsWith('/static/') ? staticHost + path : ownCopy(path))
}
