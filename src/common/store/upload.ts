import { platform } from '@/platform'
import { Cancelled, type PickedFile } from '@/platform/pickers'
import { compressPhoto } from '../method/picture'
import { requestControl } from '../method/tasks'
import type { Services } from '../services'
import type { RootActions, UploadImageOptions } from './types'

const AT_ONCE = 4

export function createUpload(services: Services): Pick<RootActions, 'upload'> {
  async function send<T>(file: PickedFile, options: UploadImageOptions<T>): Promise<T> {
    const { url = '/api/cgi/file/upload', uploadFormdata: formData, fn } = options
    const answer = await services.$upload(url, await compressPhoto(file), { formData }).promise()
    return fn ? fn(answer) : answer.data.url
  }

  return {
    async upload<T = string>(options: UploadImageOptions<T> = {}): Promise<T[]> {
      const { loading } = services
      const picker = {
        count: 1,
        sizeType: ['compressed' as const],
        sourceType: ['album' as const, 'camera' as const],
        ...options.param,
      }
      if (!picker.count) return []

      const picked = await platform.pickers.images(picker).catch((reason) => {
        // Nothing was asked for: the caller's continuation isn't to run.
        if (reason instanceof Cancelled) return new Promise<never>(() => {})
        return Promise.reject()
      })
      const files = picked.slice(0, picker.count)
      const results = new Map<number, T>()
      const layer = loading.show({ title: '图片上传中……', mask: true })
      await requestControl(files, AT_ONCE, async (file, position) => {
        results.set(position, await send(file, options))
      })
      loading.hide(layer)
      if (results.size === files.length) return files.map((_, position) => results.get(position) as T)
      platform.feedback.toast('部分图片上传失败，请检查后重试')
      return Promise.reject()
    },
  }
}
