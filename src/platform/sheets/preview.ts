import { showImagePreview } from 'vant/es/image-preview'
import 'vant/es/image-preview/style/index'
import { platform } from '..'
import { screen } from '../screen'

export function showPictures(urls: string[], current: number) {
  const preview = showImagePreview({
    images: urls,
    startPosition: current,
    showIndex: urls.length > 1,
    teleport: screen(),
    closeOnPopstate: false,
    onClose: () => stopBack(),
  })
  const stopBack = platform.pages.onBackPress(() => preview?.close())
}
