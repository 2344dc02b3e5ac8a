/*
 * Checks that a draft's pictures, their uploads and the goods stored by position stay in step.
 * `open` mounts a bare host component whose `$upload` hands out a Deferred for each file, so a
 * test ends uploads in whatever order it wants. Outcomes are read from the stored list, the
 * refusals and the page calls.
 */
import { expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { openInShop } from '../../../../tests/support/shopping'
import View from '../view.vue'
import { keepGoods, keepMedia, readGoods } from './kept'
import { useNoteMedia } from './media'

const LIMIT = 8 * 1024 * 1024
const picture = (name: string) => ({ originUrl: name, thumbUrl: `${name}_600` })
const goods = (goodsId: number) => [{ goodsId, shopId: 9, title: '' }]
/**
 * A timer runs after the promise callbacks already queued, so what follows an upload has happened
 * before the next assertion.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

function open(prepare = () => {}) {
  const uploads: { answer: Deferred<unknown, unknown>; fn(report: { progress: number }): void }[] = []
  const [refuse, goPage] = [vi.fn(), vi.fn()]
  let draft!: ReturnType<typeof useNoteMedia>
  function $upload(_: string, __: string, { fn }: (typeof uploads)[0]) {
    uploads.push({ answer: new Deferred(), fn })
    return uploads.at(-1)?.answer
  }
  const Host = defineComponent(() => {
    Object.assign(useApp(), { $upload, goPage })
    // Stored values must be in place before `useNoteMedia` runs, because it restores the draft as
    // it is set up.
    prepare()
    draft = useNoteMedia(refuse)
    return () => null
  })
  openInShop(Host, '/pages_sub/community/add', {})
  function pick(...sizes: number[]) {
    const files = sizes.map((size, at) => ({ size, path: `local${at}`, name: '' }))
    vi.spyOn(platform.pickers, 'images').mockResolvedValue(files)
    return draft.addPictures()
  }
  function finish(at: number) {
    uploads[at]?.answer.resolve({ data: picture(`p${at}`) })
    return settle()
  }
  return { draft, uploads, refuse, goPage, pick, finish }
}

it('skips what is too large; uploads end in any order, and the editor opens once', async () => {
  const { draft, uploads, refuse, goPage, pick, finish } = open()
  // A file of exactly the limit passes and one byte more does not, so four uploads start, numbered
  // 0 to 3.
  await pick(LIMIT, LIMIT + 1, 1, 1, 1)
  expect(refuse.mock.calls).toEqual([['有1张图片超过8m的限制大小']])
  uploads[0]?.fn({ progress: 100 })
  expect(draft.media.map(({ progress }) => progress)).toEqual([99, 0, 0, 0])

  // Upload 1 loses its picture here and upload 2 fails, which leaves 0 and 3. When 3 ends, it is
  // last in the list at position 1, so the editor opens there; when 0 ends later, the last picture
  // has already been offered.
  draft.remove(1)
  uploads[2]?.answer.reject({ msg: 'timeout' })
  for (const at of [1, 3, 0]) await finish(at)
  expect(platform.storage.get('c_image')).toEqual([picture('p0'), picture('p3')])
  expect(goPage.mock.calls).toEqual([['/pages_sub/community/view?idx=1']])
})

it('opens no editor from below another page', async () => {
  const { goPage, pick, finish } = open()
  await pick(1)
  vi.spyOn(platform.pages, 'current').mockReturnValue(undefined)
  await finish(0)
  expect(goPage).not.toHaveBeenCalled()
})

it('moves goods with their picture, past an unfinished upload and a deleted picture', () => {
  const { draft } = open(() => {
    keepMedia([{ thumbUrl: 'local', state: 1 }, picture('a'), picture('b')])
    for (const position of [0, 1, 2]) keepGoods(position, goods(position))
  })
  const kept = () => [0, 1, 2].map((position) => readGoods(position)?.[0]?.goodsId)
  // The unfinished first picture is dropped on restoring, so goods 1 and 2 move from positions 1
  // and 2 to 0 and 1.
  expect(kept()).toEqual([1, 2, undefined])
  draft.remove(0)
  expect([draft.media, kept()]).toEqual([[picture('b')], [2, undefined, undefined]])
})

it('a picture takes the goods that were chosen while the phone had dropped the note', () => {
  const stored = { c_image: [picture('a'), picture('b')], c_goods1: goods(7) }
  openInShop(View, '/pages_sub/community/view?idx=1', { stored })
  expect(platform.storage.get('c_image')).toMatchObject([{}, { tag: [{ type: 'goods', goodsId: 7 }] }])
})
