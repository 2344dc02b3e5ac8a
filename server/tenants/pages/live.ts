/*
 * Builds the home page, 601, of a company that sells in live rooms. It is fixed content: the page
 * function takes no setting, so neither tenant nor time changes it.
 */
import { hero } from '../../media'
import { entries, head, heroes, messages, type Pages, search } from './parts'

/**
 * Opened by the first banner and by the first entry.
 */
const ROOMS = '/pages_sub/live/live_list'

export const livePages: Pages = {
  // The category id 300 is written by hand in the goods block's link and in its query; both must
  // name the same category of the tenant's catalogue. That block calls hero directly, which takes
  // a list of icons, while heroes splits a string.
  601: () => ({
    name: '星浪直播',
    configContent: {
      title: { hideTitle: 1, isSticky: 0 },
      bottomRight: [{ type: 'cart' }],
      flow: [
        search([{ type: 'search' }, messages]),
        heroes(
          ['lipstick video-camera sparkles', '新品直播首发', '美妆专场 · 直播间专享价', 'violet', ROOMS],
          [
            'lotion-bottle rose droplet',
            '换季护肤课',
            '主播亲测 · 边看边买',
            'pink',
            '/pages/home/good?id=100',
          ],
        ),
        entries(
          4,
          ['直播广场', 'live-fill', 'pink', ROOMS],
          ['直播预告', 'calendar-schedule-fill', 'violet', '/pages_sub/live/pre_list'],
          ['精彩回放', 'play-circle-fill', 'blue', '/pages_sub/live/playback'],
          ['领券中心', 'coupon-3-fill', 'red', '/pages_third/me/coupon_receive'],
        ),
        { type: 'seckill', ...head('直播间秒杀'), mode: 'big', num: 1 },
        { type: 'moment', ...head('主播种草'), col: 2.5 },
        {
          type: 'goods',
          ...head('家清专场'),
          img: hero(['bubbles', 'soap', 'sponge'], '囤货正当时', '家庭清洁 · 一站购齐', 'teal'),
          link: '/pages/home/good?id=300',
          col: 2,
          num: 4,
          query: { condition: 'cat_id', cat_id: 300 },
        },
        { type: 'series' },
      ],
    },
  }),
}
