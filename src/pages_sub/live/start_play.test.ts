import { expect, it, vi } from 'vitest'
import { chooseAbove } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import StartPlay from './start_play.vue'

it('a preview is there to edit however often the phone drops the page, with what was chosen meanwhile', async () => {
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
  chooseAbove('chooseLiveCoupon', ['1', '2'])
  await reads(open(), '已添加2张')
  await reads(open(), '已添加2张')
})
