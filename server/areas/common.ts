/*
 * Stores uploaded files, and answers three reporting calls with null, keeping nothing of what they
 * send.
 */
import { type Area, endpoint, id, json, number, optional, Refusal, text } from '../endpoint'
import { keepFile } from '../media'

/** Files that a browser would run are refused. */
const accepted = /^(image\/(png|jpeg|gif|webp|heic)|video\/|audio\/|application\/(pdf|zip|msword|vnd\.))/

export const common: Area = {
  'POST /api/cgi/file/upload': endpoint({
    answer({ world, file }) {
      // A missing file and an empty one are refused alike.
      if (!file?.content.length) throw new Refusal(400, '请选择文件')
      // The pattern lists what is allowed and matches from the start of the type: `video/mp4`
      // passes, `image/svg+xml` and `text/html` do not.
      if (!accepted.test(file.type)) throw new Refusal(400, '不支持的文件类型')
      return { url: keepFile(world, file) }
    },
  }),
  'POST /api/radar/action': endpoint({
    params: { type: text(), shop_id: id(), times: optional(number(0)) },
    answer: () => null,
  }),
  'POST /api/common/attach/submit': endpoint({
    params: { bizType: text(), scene: text(), attach: text() },
    answer: () => null,
  }),
  'POST /api/v1.0/tracking/endpoint': endpoint({
    login: 'optional',
    params: { userContent: json(), records: json<unknown[]>() },
    answer: () => null,
  }),
}
