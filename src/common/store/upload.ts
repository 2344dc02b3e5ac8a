/*
 * Lets the user pick images, compresses and uploads each, and returns the results in the order of
 * picking. `upload` runs the picker, the loading layer and the tally, while `send` takes one file
 * to its result. A single failed picture rejects the whole call, and the results of the others are
 * dropped.
 */
import { platform } from '@/platform'
import { Cancelled, type PickedFile } from '@/platform/pickers'
import type { UploadPath } from '../ajax/types'
import type { Failure } from '../api'
import { compressPhoto } from '../method/picture'
import { requestControl } from '../method/tasks'
import type { Services } from '../services'
import { isLoginMissing } from './login'
import type { RootActions, UploadImageOptions } from './types'

const AT_ONCE = 4

export function createUpload(services: Services): Pick<RootActions, 'upload'> {
  async function send<T, Path extends UploadPath>(
    file: PickedFile,
    options: UploadImageOptions<T, Path>,
  ): Promise<T> {
    // All paths are sent to alike; `fn` and the form were held against the caller's own.
    const { url = '/api/cgi/file/upload', uploadFormdata: formData, fn } = options as UploadImageOptions<T>
    const answer = await services.$upload(url, await compressPhoto(file), { formData }).promise()
    const { data } = answer
    if (!data) throw new Error('The server has named no file')
    // Without `fn` the caller gets the `url` itself, so `T` has to be left a string then.
    return fn ? fn({ ...answer, data }) : (data.url as T)
  }

  return {
    async upload<T, Path extends UploadPath>(options: UploadImageOptions<T, Path> = {}): Promise<T[]> {
      const { loading } = services
      const picker = {
        count: 1,
        sizeType: ['compressed' as const],
        sourceType: ['album' as const, 'camera' as const],
        ...options.param,
      }
      // A count of 0 yields an empty list without opening the picker.
      if (!picker.count) return []

      const picked = await platform.pickers.images(picker).catch((reason) => {
        // Nothing was asked for: the caller's continuation isn't to run.
        if (reason instanceof Cancelled) return new Promise<never>(() => {})
        return Promise.reject()
      })
      const files = picked.slice(0, picker.count)
      // Uploads may finish in any order, say 2, 0, 1, so results are keyed by position and read
      // back in sequence below.
      const results = new Map<number, T>()
      const failures: unknown[] = []
      const layer = loading.show({ title: '图片上传中……', mask: true })
      // Each rejection is caught into `failures`, so one bad file doesn't keep the rest from being
      // sent or the layer from being hidden.
      await requestControl(files, AT_ONCE, (file, position) =>
        send(file, options).then(
          (result) => results.set(position, result),
          (reason) => failures.push(reason),
        ),
      )
      loading.hide(layer)
      if (results.size === files.length) return files.map((_, position) => results.get(position) as T)
      // A missing login is passed on as the reason, without a toast. Other failures show the toast
      // and reject with undefined.
      const lapse = failures.find((reason) => isLoginMissing(services, reason as Failure))
      if (!lapse) platform.feedback.toast('部分图片上传失败，请检查后重试')
      return Promise.reject(lapse)
    },
  }
}
