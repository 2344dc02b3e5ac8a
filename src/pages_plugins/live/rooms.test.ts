/*
 * Checks the address that opens a live room in the player, and what sharing a room does with and
 * without WeChat on the device.
 */
import { expect, test, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import MiniList from './mini_list.vue'
import { ONLY_IN_MINI, playerAddress } from './rooms'

// An undefined code is left out of the path, so the word "undefined" never ends up as an invite
// code.
test.each([
  ['A1', 'pages_plugins/live/mini?id=7&invite_code=A1&header=a'],
  [undefined, 'pages_plugins/live/mini?id=7&header=a'],
])('the player is handed the room and, of the code %s, the path %s', (invite_code, path) => {
  // Reading through `searchParams` undoes the outer encoding, and `custom_params` is then JSON
  // with the shared path inside.
  const query = new URL(playerAddress(7, { invite_code, header: 'a' })).searchParams
  expect(query.get('room_id')).toBe('7')
  expect(JSON.parse(query.get('custom_params') ?? '')).toEqual({ path, pid: 1 })
})

// Without WeChat nothing is shared and one toast is shown; with it, there is one share and no
// toast.
test.each([
  [true, 1, []],
  [false, 0, [[ONLY_IN_MINI]]],
])('with WeChat there: %s, a room is shared %i times', async (hasApp, times, told) => {
  const { services, device, feedback } = freshServices({
    token: 'token',
    answers: {
      '/api/live/get_wx_live_room_list': { data: [{ roomid: 7, name: '上新夜' }] },
      '/api/user/profile': { data: { info: { user_id: 1, phone: '138' } } },
    },
  })
  device.hasApp.mockReturnValue(hasApp)
  const shareCard = vi.spyOn(services.wechat, 'shareCard')
  const { element } = mountComponent(MiniList, services)
  // The button exists only after the rooms have been answered, so it is polled for.
  const button = await vi.waitUntil(() => element.querySelector<HTMLElement>('[aria-label=分享]'))
  button.click()
  // Both counts are compared together, so a share accompanied by a toast fails as well.
  await vi.waitFor(() =>
    expect([shareCard.mock.calls.length, feedback.toast.mock.calls]).toEqual([times, told]),
  )
})
