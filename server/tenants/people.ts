/*
 * Makes the people a tenant starts with and the money they hold. person fills a complete profile
 * from a few given facts; usualPeople calls it for nine users with ids counted from first, then
 * fills in missing inviters. usualFunds refers to the same ids, so both must be given the same
 * first.
 */
import type { UserProfile } from '@/common/api/account'
import type { SavedAddress } from '@/common/api/address'
import type { AgentRecord } from '@/common/api/dealer'
import { avatar } from '../media'
import type { Funds, Person } from './tenant'

interface Given {
  /** An icon. */
  face: string
  /**
   * Without one, both phone and primary are empty strings.
   */
  phone?: string
  /**
   * Laid over the default profile field by field.
   */
  info?: Partial<Person['info']>
  identity?: UserProfile['identity']
  agent?: AgentRecord
  addresses?: SavedAddress[]
  /**
   * Laid over the finished person last, whole fields at a time: an info given here would replace
   * the entire profile, so single profile fields belong in info above.
   */
  more?: Partial<Person>
}

/**
 * The main user's list. The shop owner's list reuses the second and third entries as the same
 * objects, so a change to one would show in both.
 */
const addresses: SavedAddress[] = [
  {
    addr_id: 301,
    name: '林晓晴',
    phone: '13800138001',
    province: '浙江省',
    city: '杭州市',
    county: '西湖区',
    detail: '文三路478号华星时代广场B座1203室',
    default: 1,
    addr_type: 'mine',
    longitude: '120.126',
    latitude: '30.276',
  },
  {
    addr_id: 302,
    name: '林建国',
    phone: '13905710002',
    province: '浙江省',
    city: '绍兴市',
    county: '越城区',
    detail: '鲁迅中路235号咸亨新村6幢2单元501',
    default: 0,
    addr_type: 'customer',
    longitude: '120.587',
    latitude: '29.998',
  },
  // The county has been joined to another one since.
  {
    addr_id: 303,
    name: '周雨桐',
    phone: '13757100003',
    province: '浙江省',
    city: '杭州市',
    county: '下城区',
    detail: '延安路511号元通大厦8楼',
    default: 0,
    addr_type: 'customer',
    longitude: '',
    latitude: '',
  },
]

/**
 * Stands in for the first of the addresses above, so that the owner's list also has exactly one
 * default.
 */
const shopkeepersAddress: SavedAddress = {
  addr_id: 304,
  name: '陈掌柜',
  phone: '13800138004',
  province: '浙江省',
  city: '杭州市',
  county: '西湖区',
  detail: '古翠路76号怡泰大厦1楼',
  default: 1,
  addr_type: 'mine',
  longitude: '120.118',
  latitude: '30.284',
}

/**
 * Defaults come first and the given facts after them, so the latter win. No invitor_user_id is set
 * here, though the default nickname and picture are those of the company's own user; usualPeople
 * adds the id, other callers pass one.
 */
export function person(user_id: number, nickname: string, given: Given): Person {
  const { face, phone = '', identity = 'buyer' } = given
  return {
    info: {
      user_id,
      nickname,
      avatar: avatar(face),
      phone,
      primary: phone,
      user_state: 1,
      gender: 2,
      invite_code: `YX${user_id}`,
      can_invite: 1,
      open_user_id: `open-${user_id}`,
      // The one with nothing yet has not bound WeChat either.
      open: user_id % 10 === 8 ? undefined : `wx-${user_id}`,
      vip_level: 1,
      level_name: '普通会员',
      vip_auth: 1,
      vip_allow_buy: 1,
      invitor_nickname: '官方客服',
      invitor_avatar: avatar('woman-office-worker'),
      invitor_required: 0,
      invitor_default: 0,
      ...given.info,
    },
    identity,
    permission: { order: 1, operate: 1, invite: 1 },
    addresses: given.addresses ?? [],
    agent: given.agent,
    ...given.more,
  }
}

/**
 * The users that every tenant has. By their last digit: 0 the company itself, 1 the main user, 2 one without a phone, 3 a frozen
 * one, 4 the owner of a shop, 5 one who still has to bind an inviter, 6 one whose membership waits for its
 * activation, 7 one who may neither buy nor move money, 8 one with nothing yet. 3 and 7 are the main user's team.
 */
export function usualPeople(first: number): Person[] {
  // Must repeat the main user's name and face from the list below, since nothing links them.
  const inMainTeam = {
    invitor_user_id: first + 1,
    invitor_nickname: '林晓晴',
    invitor_avatar: avatar('woman'),
  }
  // The main user has to stay first, as a tenant's first person is taken for that; the company
  // itself comes last.
  const people = [
    person(first + 1, '林晓晴', {
      face: 'woman',
      phone: '13800138001',
      info: { vip_level: 3, level_name: '金卡会员', birthday: '1993-05-20' },
      addresses,
    }),
    person(first + 2, '微信用户', { face: 'cat-face' }),
    person(first + 3, '周大伟', {
      face: 'man',
      phone: '13800138003',
      info: { user_state: 2, ...inMainTeam },
    }),
    person(first + 4, '陈掌柜', {
      face: 'man-cook',
      phone: '13800138004',
      identity: 'seller',
      addresses: [shopkeepersAddress, ...addresses.slice(1)],
    }),
    person(first + 5, '新朋友小雅', {
      face: 'girl',
      phone: '13800138005',
      info: { invitor_user_id: null, invitor_nickname: '', invitor_avatar: '', invitor_required: 1 },
    }),
    person(first + 6, '赵敏', {
      face: 'woman-teacher',
      phone: '13800138006',
      info: { vip_auth: 0 },
    }),
    person(first + 7, '孙立', {
      face: 'man-technologist',
      phone: '13800138007',
      info: { vip_allow_buy: 0, ...inMainTeam },
      more: { permission: { order: 0, operate: 0, invite: 0 } },
    }),
    person(first + 8, '吴桐', {
      face: 'person',
      phone: '13800138008',
      info: { vip_level: 0, level_name: '', can_invite: 0 },
    }),
    person(first, '官方客服', { face: 'woman-office-worker', phone: '13800138000' }),
  ]
  // Only undefined is filled. The null of the user who still has to bind an inviter must survive,
  // so a looser test would break that case. With first 1000: 1001 gets 1000, 1003 keeps 1001, 1005
  // keeps null, and 1000 becomes its own inviter.
  for (const { info } of people) if (info.invitor_user_id === undefined) info.invitor_user_id = first
  return people
}

/**
 * Only the main user and the shop owner start with money; the shop's account is a separate entry
 * under its owner's id.
 */
export const usualFunds = (first: number): Funds[] => [
  { userId: first + 1, type: 'common', amount: 128_650 },
  { userId: first + 1, type: 'points', amount: 2680 },
  { userId: first + 4, type: 'common', amount: 2_586_000 },
  { userId: first + 4, type: 'shop', amount: 936_000 },
  { userId: first + 4, type: 'points', amount: 12_450 },
]
