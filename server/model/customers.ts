import { Refusal } from '../endpoint'
import { avatar } from '../media'
import { findPerson } from '../people'
import { memory, type Place } from '../world'
import { DAY, dayParts, dayText, now, timeOf } from './clock'

export interface Customer {
  id: number
  sellerId: number
  /** None: the customer has no account. */
  userId?: number
  /** 1: the seller's own; 2: the company's, in the seller's care. */
  belongType: 1 | 2
  alias: string
  nickname: string
  avatar: string
  phone: string
  source: string
  joinTime: number
  bindTime: number
  upgradeTime?: number
  /** What else is known, by the field's key. */
  details: Record<string, string>
}

type Seller = Place & { userId: number }

/** Users 1 and 4 of each company have customers. Their ids are the seller's, times 100, plus 1, 2, 3… */
export const seededSellers = ({ tenant }: Place) => [tenant.companyId + 1, tenant.companyId + 4]

/** Customers with an account: the user's last digit, whose they are, and the seller's name for them. */
const USERS = [
  [6, 1, '赵老师'],
  [1, 1, ''],
  [4, 1, ''],
  [7, 2, '孙经理（云栖科技）'],
  [5, 1, ''],
  [3, 2, ''],
] as const

const CONTACTS =
  '王思远 李若楠 张一鸣 刘芳 杨雨欣 黄志强 徐静 胡文博 朱丽华 高翔 何佳怡 郭建军 马晓燕 罗晨 梁诗涵 宋子豪 唐悦'
const FACES = ['man', 'woman', 'man-technologist', 'woman-teacher', 'person', 'girl']
const SOURCES = ['扫码进店', '好友分享', '门店登记', '群分享']

function seedsOf(place: Place, sellerId: number): Customer[] {
  const users = USERS.flatMap(([digit, belongType, alias]) => {
    const info = findPerson(place, place.tenant.companyId + digit)?.info
    if (!info || info.user_id === sellerId) return []
    const { user_id: userId, nickname = '', avatar = '', phone = '' } = info
    return [{ userId, belongType, alias, nickname, avatar, phone }]
  })
  const contacts = CONTACTS.split(' ').map((nickname, at) => ({
    belongType: 1 as const,
    alias: '',
    nickname,
    avatar: avatar(FACES[at % FACES.length] ?? 'person'),
    phone: String(13905712000 + at * 37),
  }))
  return [...users, ...contacts].map((known, at) => {
    const bindTime = now(place) - (20 + at * 9) * DAY
    return {
      ...known,
      id: sellerId * 100 + at + 1,
      sellerId,
      source: SOURCES[at % SOURCES.length] ?? '',
      joinTime: bindTime - 5 * DAY,
      bindTime,
      upgradeTime: at < 3 ? bindTime + 10 * DAY : undefined,
      details: at % 2 ? {} : { ...DETAILS, ...bornFor(place, 28 + at, 1 + at * 40) },
    }
  })
}

/** Somebody of an age whose next birthday is so many days away. */
function bornFor(place: Place, age: number, daysAway: number) {
  const { year, month, day } = dayParts(now(place) + daysAway * DAY)
  return { age: String(age), birthday: dayText(timeOf(year - age - 1, month, day)) }
}

const DETAILS: Customer['details'] = {
  email: 'kehu@example.com',
  job: '教师',
  province: '浙江省',
  city: '杭州市',
  county: '西湖区',
}

const kept = memory((): { list?: Customer[] } => ({}))

/** The customers of all sellers, the newest first. */
export function customers(place: Place): Customer[] {
  const held = kept(place)
  held.list ??= seededSellers(place).flatMap((sellerId) => seedsOf(place, sellerId))
  return held.list
}

export const customersOf = (seller: Seller) =>
  customers(seller).filter(({ sellerId }) => sellerId === seller.userId)

/** Of another seller's customer, not even the existence is told. */
export function findCustomer(seller: Seller, customerId: number): Customer {
  const found = customersOf(seller).find(({ id }) => id === customerId)
  if (!found) throw new Refusal(404, '客户不存在')
  return found
}

/** The seller's customer who has this account. */
export const customerByUser = (seller: Seller, userId?: number) =>
  userId ? customersOf(seller).find((customer) => customer.userId === userId) : undefined

export const nameOf = ({ alias, nickname }: Customer) => alias || nickname
