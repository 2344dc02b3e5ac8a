/*
 * Checks `getPosterBase` against faked answers: which backgrounds each kind of poster gets, what
 * is asked of the server, and how failures come back. The table runs each kind twice, with posters
 * from the company and with none.
 */
import { expect, test } from 'vitest'
import { freshServices } from '../../../../tests/support/services'
import { getPosterBase } from './base'

const sharer = { nickname: '小满', avatar: 'me.png', qrcode: 'code.png' }
const posters = [{ pic: 'a.png', style: 'style2', describe: '扫码' }]
const own = [{ url: 'a.png', style: 'style2', describe: '扫码' }]
const plain = [{ url: '', style: 'style1' }]

// A row gives the kind, its subject, the parameters that the kind adds, and the backgrounds
// expected with and without the company's own. For `live` both are plain, as the company's aren't
// used there.
test.each([
  ['shop', { shop_id: '1' }, { type: '0' }, own, plain],
  ['invitation', { shop_id: '1' }, { type: '1' }, own, plain],
  [
    'goods',
    { goods_id: '7', shop_id: '1', crowd_id: '' },
    { type: '2' },
    own,
    [{ url: '/static/image/post_good.png', style: 'style1' }],
  ],
  [
    'note',
    { id: '9', seeding_type: '1' },
    { type: '3', category: 'recommendZone' },
    own,
    [{ url: '/static/image/post_good.png', style: 'style1' }],
  ],
  ['live', { company_id: '1', notice_id: '4' }, { type: '4' }, plain, plain],
] as const)(
  'a visitor gets the %s poster, with and without backgrounds',
  async (kind, subject, fixed, withOwn, without) => {
    for (const [data, bgimg] of [
      [posters, withOwn],
      [null, without],
    ] as const) {
      const { services, sent } = freshServices({
        answers: { '/api/poster/list': { data: { ...sharer, data } } },
      })
      expect(await getPosterBase(services, kind, subject)).toEqual({ ...sharer, bgimg })
      // Numbers arrive as strings, and an empty `crowd_id` is sent too.
      expect(sent.at(-1)?.params).toEqual({ ...subject, ...fixed, page: '1', num: '5' })
    }
  },
)

test('a login that has lapsed gets no poster, whose code would name no inviter', async () => {
  let isLapsed = false
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/poster/list': { data: sharer },
      '/api/user/profile': () =>
        isLapsed ? { code: -23, msg: '请先登录' } : { data: { info: { user_id: 7 } } },
    },
  })
  // Fills `userInfo`, without which the profile wouldn't be asked for again. The second ask fails
  // and rejects the whole, although the poster list has an answer.
  await services.store.getProfile()
  isLapsed = true
  await expect(getPosterBase(services, 'shop', { shop_id: 1 })).rejects.toMatchObject({ msg: '请先登录' })
  expect(services.store.userInfo).toBeNull()
})

test('a failure is left to the share sheet', async () => {
  const { services, feedback } = freshServices({
    answers: { '/api/poster/list': { code: 404, msg: '店铺不存在' } },
  })
  await expect(getPosterBase(services, 'shop', { shop_id: 1 })).rejects.toMatchObject({ msg: '店铺不存在' })
  // The request is sent with `noAlert`, so the message isn't shown here.
  expect(feedback.toast).not.toHaveBeenCalled()
})
