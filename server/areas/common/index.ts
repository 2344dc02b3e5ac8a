/*
 * Stores uploads, takes in the client's reports of what a user does, and serves the region tree.
 * Uploads go through `keepUpload`, which checks the file before it is kept; the endpoints differ
 * only in the shape of their answer. Among the reports, only the radar action has effects, which
 * it hands on to the shop, footprint, live room and visit code.
 */
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  number,
  oneOf,
  optional,
  Refusal,
  text,
} from '../../endpoint'
import { keepFile, photo, thumbnail } from '../../media'
import { leaveFootprint } from '../../model/footprints'
import { findGoods } from '../../model/goods'
import { enterShop } from '../../model/shops'
import { regionTree } from '../../regions'
import { recordVisit } from '../customer/visits'
import { creditSharer } from '../live/room/sharers'

/** Files that a browser would run are refused. */
const accepted = /^(image\/(png|jpeg|gif|webp|heic)|video\/|audio\/|application\/(pdf|zip|msword|vnd\.))/

/**
 * Returns the URL of the kept file. Both checks come before `keepFile`, so a refused upload leaves
 * nothing behind.
 */
export function keepUpload({ world, file }: Pick<Call, 'world' | 'file'>): string {
  if (!file?.content.length) throw new Refusal(400, '请选择文件')
  if (!accepted.test(file.type)) throw new Refusal(400, '不支持的文件类型')
  return keepFile(world, file)
}

export const endpoints: Area = {
  'POST /api/cgi/file/upload': endpoint({
    answer(call) {
      const url = keepUpload(call)
      return { url, encryUrl: url }
    },
  }),
  'POST /api/moment/media/upload': endpoint({
    params: { media: oneOf('image', 'video') },
    answer(call) {
      const url = keepUpload(call)
      if (call.params.media === 'image') return { originUrl: url, thumbUrl: thumbnail(url) }
      // No frame is cut from the video: one drawing is the cover of all.
      return { cover: photo('square', 'clapper-board'), url }
    },
  }),
  'POST /api/radar/action': endpoint({
    params: {
      type: text(),
      shop_id: id(),
      times: optional(number(0)),
      goods_id: optional(id()),
      live_id: optional(id()),
      invite_code: optional(text()),
    },
    ignored: [
      'attach',
      'scene',
      'shopId',
      'source',
      '_firstData',
      'header',
      't_share',
      'templateId',
      'ddl',
      'force',
      'pickedShop',
      'pre_id',
    ],
    answer(call) {
      const { type, shop_id, goods_id, live_id, invite_code } = call.params
      // The conditions are independent, so one report can have several effects: a 'goods' report
      // with a live id and an invite code leaves a footprint and credits the sharer too.
      if (type === 'shop') enterShop(call, shop_id)
      if (type === 'goods' && goods_id) leaveFootprint(call, call.userId, findGoods(call, goods_id).id)
      // Both the room and the code are needed for a credit; the last argument is true for
      // 'live_end_share' alone.
      if (live_id && invite_code) creditSharer(call, live_id, invite_code, type === 'live_end_share')
      // Runs last and for every type, so a refusal in a step above leaves the visit unrecorded.
      recordVisit(call, call.params)
    },
  }),
  'POST /api/common/attach/submit': endpoint({
    params: { bizType: text(), scene: text(), attach: text() },
    answer: () => null,
  }),
  'POST /api/v1.0/tracking/endpoint': endpoint({
    login: 'optional',
    params: { userContent: json(), records: listOf(json()) },
    answer: () => null,
  }),
  'GET /api/regions': endpoint({ login: 'optional', answer: () => regionTree }),
}
