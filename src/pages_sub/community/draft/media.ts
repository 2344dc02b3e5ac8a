/*
 * Holds the media of a note draft and writes each change through to storage, so that the draft can
 * be restored. Uploads, removals and the tag editor work on one reactive array, which is changed
 * in place and shared through the store. A video's goods live apart from it, under position 0.
 */
import { computed, reactive, shallowRef } from 'vue'
import { type DraftMedium, isVideo, useUploads } from '@/areas/content/writing/uploads'
import type { NoteGoods } from '@/common/api/content/notes'
import { pageAddress } from '@/common/method/url'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { usePage } from '@/platform/pages'
import { chooserAddress, dropMedia, keepGoods, keepMedia, readGoods, restoreMedia } from './kept'

/** The pictures of the note that is being written, or its video with its goods. */
export function useNoteMedia(refuse: (message: string) => void) {
  const { store, goPage } = useApp()
  const media = reactive(restoreMedia())
  const goods = shallowRef<NoteGoods[]>([])
  const type = computed(() => (isVideo(media[0]) ? 'video' : 'image'))
  /** The picture on which the editor has last opened by itself. */
  let offered: DraftMedium | undefined

  const { entry } = usePage({
    onLoad: share,
    // Goods may have been stored anew while another page was on top, so a video's are read again
    // on each show.
    onShow() {
      if (type.value === 'video') setGoods(readGoods(0) ?? [])
    },
  })

  /** The tag editor works on this very list. */
  function share() {
    store.communityObj = { type: type.value, image: media }
  }

  function changed() {
    share()
    keepMedia(media)
  }

  function remove(position: number) {
    // Taken before the list shrinks: the comparison is by identity, and a position past the end
    // removes nothing.
    const removed = media[position]
    dropMedia(media, (medium) => medium === removed)
    if (!media.length) goods.value = []
    share()
  }

  function setGoods(list: NoteGoods[]) {
    goods.value = list
    keepGoods(0, list)
  }

  const editTags = (idx: number) => goPage(pageAddress('/pages_sub/community/view', { idx }))

  function offerEditor() {
    const last = media.at(-1)
    // The editor waits until the last picture has its uploaded address, opens once for that
    // picture, and stays shut while another page is on top.
    if (!last?.originUrl || last === offered || platform.pages.current() !== entry) return
    offered = last
    editTags(media.length - 1)
  }

  return {
    media,
    type,
    goods,
    remove,
    editTags,
    ...useUploads(media, { refuse, changed, remove, uploaded: offerEditor }),
    chooseGoods: () => goPage(chooserAddress(0)),
    removeGoods: (position: number) => setGoods(goods.value.filter((_, at) => at !== position)),
  }
}
