import { buildTenant } from './build'
import { care } from './catalogue'
import { liveCentre } from './centres/live'
import { livePages } from './pages/live'

/** Brands that sell in live rooms. */
export const live = buildTenant({
  code: 'velmora-live',
  first: 6000,
  brand: '星浪直播',
  emblem: 'video-camera',
  purpose: 'live',
  color: '7a3cf0',
  tabs: [
    ['page_601', '直播'],
    ['goods', '好物'],
    ['dynamics', '素材'],
    ['me', '我的'],
  ],
  pages: livePages,
  catalogue: care,
  mine: {
    withdraw: { uploadBtn: '上传推广凭证' },
    login: { multiBrand: 1 },
    real: { idRequiredCard: 1, nameRequieAddress: 1 },
    ...liveCentre,
  },
})
