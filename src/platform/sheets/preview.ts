import { showImagePreview } from 'vant/es/image-preview'
import 'vant/es/image-preview/style/index'
import { screen } from '../screen'

export function showPictures(urls: string[], current: number) {
  showImagePreview({ images: urls, startPosition: current, teleport: screen(), showIndex: urls.length > 1 })
}
