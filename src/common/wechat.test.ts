/*
 * Checks paying, launching the payment mini program, scanning and the refusal outside WeChat's
 * browser. Tests that need a part of the platform swap it in after `freshServices` and look at
 * what the method passed to it.
 */
import { expect, it, vi } from 'vitest'
import { replacePlatform } from '@/platform'
import { freshServices } from '../../tests/support/services'
import { parse_url } from './method'

const record = {
  mch_id: 'm',
  nonce_str: 'n',
  paysign: 's',
  timestamp: '1',
  package: 'prepay_id=1',
  signtype: 'MD5',
  appid: 'a',
}

it('pays with everything the server sent, under the names that the phone reads', async () => {
  const pay = vi.fn(async () => ({ errMsg: 'ok' }))
  const { services } = freshServices()
  replacePlatform({ payment: { pay } })
  // A copy, because `pay` adds fields to the record that it is given, and `record` must stay as it
  // was for the comparison below.
  const sent = { ...record }
  expect(await services.wechat.pay(sent)).toEqual({ errMsg: 'ok' })
  // The three new names repeat `mch_id`, `nonce_str` and `paysign`. They have to be there before
  // the record is turned into text, as `orderInfo` is expected to contain them.
  expect(sent).toEqual({ ...record, partnerid: 'm', noncestr: 'n', sign: 's' })
  expect(pay).toHaveBeenCalledWith({
    provider: 'wxpay',
    orderInfo: JSON.stringify(sent),
    timeStamp: '1',
    nonceStr: 'n',
    package: 'prepay_id=1',
    signType: 'MD5',
    paySign: 's',
  })
})

it('hands the record to the payment mini program, its trial version in a test build', async () => {
  const launchMiniProgram = vi.fn()
  const { services, platform } = freshServices({ config: { isOnline: false } })
  // The first service can't launch anything, so the right one must be found by its id and not by
  // its place.
  const sharing = { services: async () => [{ id: 'qq' }, { id: 'weixin', launchMiniProgram }] }
  replacePlatform({ sharing: sharing as unknown as typeof platform.sharing })
  const order = { order_id: 7, goods_name: '茶 & 杯' }
  services.wechat.payMiniPro(order)
  // `payMiniPro` hands back no promise in its type, so the launch has to be waited for.
  await vi.waitFor(() => expect(launchMiniProgram).toHaveBeenCalledOnce())
  const launch = launchMiniProgram.mock.calls[0]?.[0]
  expect(launch).toMatchObject({ id: services.store.shareId, type: 2, webUrl: services.CONFIG.shareWebUrl })
  expect(launch.path).toMatch(/^\/pages\/cart\/apppay\?obj=/)
  // The space and the ampersand in the name would break a query that isn't encoded. The record
  // must come back whole.
  expect(JSON.parse(parse_url(launch.path).obj ?? '')).toEqual(order)
})

it('tells of a cancelled scan only who asked for it', async () => {
  const { services } = freshServices()
  const left = new Error('left')
  replacePlatform({ scanner: { scan: () => Promise.reject(left), onHardwareScan: () => () => {} } })
  const success = vi.fn()
  const fail = vi.fn()
  // Without `fail` the rejection must still be caught, or it would surface as an unhandled one and
  // fail the run.
  services.wechat.scanQRCode({ success })
  services.wechat.scanQRCode({ success, fail })
  await vi.waitFor(() => expect(fail).toHaveBeenCalledWith(left))
  expect(success).not.toHaveBeenCalled()
})

it("refuses what only WeChat's own browser can do", async () => {
  const { services, feedback } = freshServices()
  // The rejection carries no reason, since the toast has already told the user.
  await expect(services.wechat.invoke('sendChatMessage')).rejects.toBeUndefined()
  expect(feedback.toast).toHaveBeenCalledWith('为了你的账户安全，请在微信上登录')
})
