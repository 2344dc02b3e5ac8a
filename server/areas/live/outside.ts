/*
 * Serves lives that run on other platforms, and the rooms of the mini program, from fixed tables.
 * findExternal looks a live up by id, and findWatchable adds the checks on its state and channel.
 * The links and the password that users pass on carry an invite code, so that a visit can be
 * traced to its sharer. Start times are worked out from the place's clock at each call.
 */
import type { ExternalLive } from '@/common/api/live/outside'
import { type Area, type Call, endpoint, id, optional, paged, paging, Refusal, text } from '../../endpoint'
import { avatar, square, terms } from '../../media'
import { HOUR, now, onTheHour, timeText } from '../../model/clock'
import { findPerson, me, people } from '../../people'
import { drawCode } from '../../qrCode'
import type { Place } from '../../world'
import { originOf } from '../pay/charge'

/**
 * A room's id is its position here plus one, so new rows belong at the end.
 */
const MINI_ROOMS: [name: string, icon: string, liveStatus: number][] = [
  ['小程序专场：今日好物限时购', 'shopping-bags', 101],
  ['明晚八点，新品抢先看', 'wrapped-gift', 102],
  ['会员日全程回顾', 'crown', 103],
  ['主播稍后回来', 'hot-beverage', 105],
  ['春季上新会', 'tulip', 107],
]

/**
 * WAITING has to stay 0, because findWatchable tells it from TAKEN_OFF by truthiness.
 */
const [WAITING, WATCHABLE, TAKEN_OFF] = [0, 1, 2]

/** Numbered from 1. */
const LIVES: [channel: string, title: string, icon: string, anchor: string, state: number, hours?: number][] =
  [
    [
      'douyin',
      '品牌官方号：年终大促，全场第二件半价，整点还有免单抽',
      'party-popper',
      '品牌官方号',
      WATCHABLE,
      2,
    ],
    ['kuaishou', '老铁福利场，工厂价直发', 'package', '阿强严选', WATCHABLE, 26],
    ['douyin', '每天都在播的好物小店', 'lipstick', '小鹿爱分享', WATCHABLE],
    ['kuaishou', '新年礼盒首发', 'wrapped-gift', '阿强严选', WAITING, 120],
    ['douyin', '双十二返场', 'fire', '品牌官方号', TAKEN_OFF, -300],
  ]

/**
 * Ids follow the row order of LIVES. The hours are an offset from the clock's full hour: 26 lies a
 * day and two hours ahead, -300 twelve and a half days back. A row without hours has neither a
 * start time nor an avatar.
 */
const externalLives = (place: Place): ExternalLive[] =>
  LIVES.map(([liveChannel, liveTitle, icon, anchorName, liveState, hours], at) => ({
    id: at + 1,
    liveChannel,
    liveTitle,
    liveState,
    liveCover: square(icon, at),
    anchorName,
    anchorAvatar: hours ? avatar(liveChannel === 'douyin' ? 'woman' : 'man') : '',
    startTime: hours ? timeText(onTheHour(now(place)) + hours * HOUR) : undefined,
  }))

function findExternal(call: Call<{ id: number }>): ExternalLive {
  const live = externalLives(call).find((one) => one.id === call.params.id)
  if (!live) throw new Refusal(404, '直播不存在')
  return live
}

/**
 * Existence is checked first, then the state, then the channel if one is given. Live 4 is still
 * waiting, 5 was taken off, and 99 doesn't exist, so each gets its own refusal.
 */
function findWatchable(call: Call<{ id: number }>, channel?: string): ExternalLive {
  const live = findExternal(call)
  if (live.liveState !== WATCHABLE) throw new Refusal(1, live.liveState ? '直播已下架' : '直播未上架')
  if (channel && live.liveChannel !== channel) throw new Refusal(1, '直播平台不符')
  return live
}

const invited = { id: id(), inviteCode: optional(text()) }

/** A link without a code is the company's own. */
function findSharer(call: Call<{ inviteCode?: string }>) {
  const { inviteCode } = call.params
  // An empty code counts as none. A code that matches nobody is refused and doesn't fall back to
  // the company.
  const sharer = inviteCode
    ? people(call).find(({ info }) => info.invite_code === inviteCode)
    : findPerson(call, call.tenant.companyId)
  if (!sharer) throw new Refusal(404, '邀请码不存在')
  return sharer.info
}

export const endpoints: Area = {
  'GET /api/live/get_wx_live_room_list': endpoint({
    login: 'optional',
    params: paging,
    answer: ({ params }) =>
      paged(
        MINI_ROOMS.map(([name, icon, liveStatus], at) => ({
          roomid: at + 1,
          name,
          shareImg: square(icon, at),
          liveStatus,
        })),
        params,
      ),
  }),
  'GET /api/kwai/list': endpoint({
    params: paging,
    // Of the five rows, the first three are listed.
    answer: (call) =>
      paged(
        externalLives(call).filter(({ liveState }) => liveState === WATCHABLE),
        call.params,
      ),
  }),
  'GET /api/kwai/share/trans/page': endpoint({
    params: invited,
    answer(call) {
      const { nickname, avatar } = findSharer(call)
      // Uses findExternal, so the page also opens for a live that is waiting or taken off. The
      // sharer is looked up first, so a wrong code is refused before a wrong id.
      return { ...findExternal(call), invitorName: nickname, invitorAvatar: avatar }
    },
  }),
  'GET /api/douyin/password': endpoint({
    params: invited,
    answer(call) {
      const { id, anchorName } = findWatchable(call, 'douyin')
      // The live's id and the sharer's code stand between the hash marks, joined by a hyphen.
      return {
        password: `【${anchorName}】正在直播，复制口令打开抖音 ##${id}-${findSharer(call).invite_code}##`,
      }
    },
  }),
  'GET /api/kwai/liveLink/get': endpoint({
    params: invited,
    answer(call) {
      const { id } = findWatchable(call, 'kuaishou')
      return {
        kwaiLink: `${originOf(call)}${terms('快手直播')}?live=${id}&from=${findSharer(call).invite_code}`,
      }
    },
  }),
  'GET /api/live/share/record': endpoint({
    params: { id: id() },
    // Runs the checks for their refusals and drops the live, so success answers with nothing.
    answer: (call) => void findWatchable(call, 'douyin'),
  }),
  'GET /api/kwai/shareLink/get': endpoint({
    params: { id: id() },
    answer(call) {
      // Takes a live of either channel. The code is the caller's own, not one passed in, and
      // without one the link ends in a slash.
      const shortLink = `https://s.velmora.example/live/${findWatchable(call).id}/${me(call).info.invite_code ?? ''}`
      // The QR code is drawn from the same link, so both lead to one address.
      return { shortLink, qrcode: drawCode(shortLink) }
    },
  }),
}
