/*
 * Publishes picture and video notes for the calling user. Each endpoint checks its own media and
 * tagged goods first, then hands over to publish, which adds the shared text fields and the
 * author. As publish comes last, a refusal by an earlier check leaves nothing stored.
 */
import type { NoteGoods, NoteMedia } from '@/common/api/content/notes'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  optional,
  Refusal,
  text,
  type Values,
} from '../../../endpoint'
import { findGoods } from '../../../model/goods'
import {
  checkPictures,
  checkUploaded,
  checkWording,
  NOTE_CATEGORY,
  type NoteDraft,
  publishNote,
} from '../../../model/notes'

const MOST_GOODS = 20

/**
 * The s flag lets line breaks count as characters. A title of 18 characters passes and one of 19
 * does not.
 */
const words = {
  title: text(/^.{1,18}$/s),
  textBody: optional(text(/^.{1,1000}$/s)),
  tabId: optional(id()),
  topicId: optional(id()),
}

/**
 * The result of findGoods is dropped, as the call serves only as a check. Twenty goods pass, the
 * twenty-first is refused.
 */
function checkGoods(call: Call<unknown>, goods: Partial<NoteGoods>[]) {
  if (goods.length > MOST_GOODS) throw new Refusal(400, `最多添加${MOST_GOODS}件商品`)
  for (const { goodsId } of goods) findGoods(call, Number(goodsId))
}

function publish(call: Call<Values<typeof words>>, contents: Pick<NoteDraft, 'type' | 'media' | 'goods'>) {
  const { title, textBody, tabId, topicId } = call.params
  const note = publishNote(call, { authorId: call.userId, title, textBody, tabId, topicId, ...contents })
  return { id: note.id, type: note.type, category: NOTE_CATEGORY, status: 'approved' as const }
}

export const endpoints: Area = {
  'POST /api/moment/pub/zone/image': endpoint({
    params: { ...words, image: listOf(json<NoteMedia>()) },
    answer(call) {
      const { image } = call.params
      if (!image.length) throw new Refusal(400, '请选择图片')
      checkPictures(image)
      // The limit on goods applies to each picture separately, while a video note has one list for
      // the whole note. Titles of all tags are checked, but only goods tags are looked up.
      for (const { tag } of image) {
        checkWording(...(tag ?? []).map(({ title }) => title))
        checkGoods(call, tag?.filter(({ type }) => type === 'goods') ?? [])
      }
      return publish(call, { type: 'image', media: image })
    },
  }),
  'POST /api/moment/pub/zone/video': endpoint({
    params: { ...words, video: json<NoteMedia>(), goods: optional(listOf(json<NoteGoods>())) },
    answer(call) {
      const { video, goods = [] } = call.params
      checkUploaded(video.cover, video.url)
      checkGoods(call, goods)
      return publish(call, { type: 'video', media: [video], goods })
    },
  }),
}
