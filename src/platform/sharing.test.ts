import { expect, onTestFinished, test, vi } from 'vitest'
import { tapIn } from '../../tests/support/hands'
import { device } from './device'
import { createPages } from './pages'
import { createSharing, type ShareContent } from './sharing'

// Only this flag changes. With it `share` offers a copy instead of asking for an outcome.
vi.mock('./release', async (original) => ({ ...(await original<object>()), hasStandIns: false }))

const page = '/pages/index?url=%2Fpages%2Fgoods%2Fdetail'
const card = { id: '', type: 0, title: '茶', imageUrl: '', path: page, webUrl: 'https://m.test/' } as const

test.each<[Omit<ShareContent, 'scene'>, string, string]>([
  [{ type: 'miniProgram', title: '茶', miniProgram: card }, '复制链接', `https://m.test/#${page}`],
  [{ type: 'web', title: '茶', href: 'https://a.test/1' }, '复制链接', 'https://a.test/1'],
  [{ type: 'video', mediaUrl: '/tea.mp4' }, '复制链接', `${window.location.origin}/tea.mp4`],
  [{ type: 'text', summary: '好茶' }, '复制文案', '好茶'],
])('what customers share goes on their clipboard, at their tap: %j', async (content, button, text) => {
  const copy = vi.spyOn(device, 'copy').mockResolvedValue()
  onTestFinished(() => copy.mockRestore())
  // Not awaited yet: it settles only after the tap below.
  const sharing = createSharing(createPages()).share({ scene: 'session', ...content })
  await vi.waitFor(() => expect(document.body.textContent).toContain('到微信中发送'))
  expect(copy).not.toHaveBeenCalled()
  tapIn(document.body, button)
  await sharing
  expect(copy.mock.calls).toEqual([[text]])
  // Otherwise the next row could find this dialog's text and button.
  document.querySelector('.phone-layer')?.remove()
})
