import { useApp } from '@/common/services'

export const NO_PICTURE = '/static/image/no-img.jpg'

/** The address of a picture. A built-in one lies on the given host, else in the app's own folder. */
export const pictureAddress = (path: string, host = '.') => (path.startsWith('/static/') ? host + path : path)

export function usePictureAddress() {
  const { staticHost } = useApp().CONFIG.settings
  return (path: string) => pictureAddress(path, staticHost)
}
