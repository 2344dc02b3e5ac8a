/*
 * Mounts the page that edits a live preview and checks that entries outlast the page being dropped
 * and built anew. Each `open` mounts another page on the same services, so what a later page knows
 * beyond the server's record comes from what these have kept. The update test plays a colleague by
 * altering the record between steps.
 */
import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { chooseAbove, tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import StartPlay from './start_play.vue'

it('a preview is there to edit however often the phone drops the page, with what was chosen meanwhile', async () => {
  // The first request never settles, so the first page is left while it still loads. The calls
  // after it get the record.
  const detail = vi.fn().mockReturnValueOnce(new Promise(() => {}))
  detail.mockReturnValue({ data: { id: 5, roomTitle: '上新', unpushCouponIds: [1] } })
  const { services } = freshServices({
    token: 'token',
    answers: { '/api/live/preacquaint/detail': detail },
  })
  const open = () => mountComponent(StartPlay, services, { url: '/pages_sub/live/start_play?type=2&id=5' })
  const reads = ({ element }: ReturnType<typeof open>, text: string) =>
    vi.waitFor(() => {
      expect(element.querySelector('textarea')?.value).toBe('上新')
      expect(element.textContent).toContain(text)
    })

  open()
  await vi.waitFor(() => expect(detail).toHaveBeenCalledOnce())
  const untouched = open()
  await reads(untouched, '已添加1张')
  untouched.page.state.awake = false
  // The record still lists one coupon, so a count of 2 can come only from this choice. It is read
  // by two new pages in turn, as the first must not use it up.
  chooseAbove('chooseLiveCoupon', ['1', '2'])
  await reads(open(), '已添加2张')
  await reads(open(), '已添加2张')
})

it("a preview is saved with what was entered here over a colleague's changes, also after a reload", async () => {
  const UPDATE = '/api/live/preacquaint/update'
  const record = { id: 5, roomTitle: '上新', roomPic: 'a.png', roomDesc: '', liveTime: '2999-01-01 20:00' }
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/live/preacquaint/detail': () => ({ data: { ...record } }),
      [UPDATE]: ({ params }) => {
        // The update is stored before the failure is returned, so the server has the change though
        // the page is told of a timeout. Answering `detail` with a copy keeps a page's loaded
        // record apart from this one.
        Object.assign(record, params)
        return new HttpFailure('timeout')
      },
    },
  })
  const open = () => mountComponent(StartPlay, services, { url: '/pages_sub/live/start_play?type=2&id=5' })
  const title = ({ element }: ReturnType<typeof open>) =>
    vi.waitUntil(() => element.querySelector<HTMLTextAreaElement>('[aria-label=直播间名称]'))
  async function enter(page: ReturnType<typeof open>, text: string) {
    const field = await title(page)
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  async function save({ element }: ReturnType<typeof open>) {
    // The count is taken before the tap; waiting for one more makes the last request surely the
    // one of this save.
    const before = sentTo(UPDATE).length
    tapIn(element, '保存')
    await vi.waitFor(() => expect(sentTo(UPDATE)).toHaveLength(before + 1))
    return sentTo(UPDATE).at(-1)
  }

  const first = open()
  await enter(first, '上新夜')
  // The page loaded the first of January. As only the title was edited here, the save must carry
  // the colleague's second.
  record.liveTime = '2999-01-02 20:00'
  expect(await save(first)).toMatchObject({ roomTitle: '上新夜', liveTime: '2999-01-02 20:00' })

  // The answer was lost, and the title is put back.
  await enter(first, '上新')
  first.page.state.awake = false
  record.liveTime = '2999-01-03 20:00'
  const second = open()
  await title(second)
  // By now the server holds '上新夜' from the save that seemed to fail. The new page must still send
  // the title put back before the reload, along with the newest time.
  expect(await save(second)).toMatchObject({ roomTitle: '上新', liveTime: '2999-01-03 20:00' })
})
