/*
 * Keeps each seller's tasks in memory and makes them up from fixed seeds on first request. The
 * seeds hold days and places relative to today and to the seller; seedsOf turns these into ids and
 * times, and tasksOf stores the result. Callers share the stored objects, so a change made through
 * one call is seen by the next.
 */
import type { TaskMaterial } from '@/common/api/task'
import { photo, square } from '../../media'
import { beginningOf, DAY, HOUR, now } from '../../model/clock'
import { customersOf } from '../../model/customers'
import { memory, type Place } from '../../world'

export interface Task {
  id: number
  taskId: number
  title: string
  content: string
  customerId?: number
  material?: TaskMaterial
  createTime: number
  /** The last second of the task's day. */
  deadline: number
  isCompleted: boolean
  textCopies: number
}

type Seller = Place & { userId: number }

const GREETING = { content: '生日快乐！我们为您准备了一张生日礼券，本月到店即可使用，期待您的光临。' }
const NEWS = {
  content: '本周新品到店啦！\n会员尝鲜享九折，数量有限，先到先得。',
  image: ['red-apple', 'shopping-bags', 'wrapped-gift'].map((icon, view) => photo('square', icon, view)),
  shareLink: { type: 1, links: [{ url: '/pages/goods/index' }] },
}
const SHOP = {
  shareLink: {
    type: 2,
    links: [
      { url: '/pages/goods/index', businessImage: square('shopping-bags'), businessName: '品牌旗舰店' },
    ],
  },
}

/** `day` counts from today, `customer` is a place among those with whom the seller began. */
const SEEDS: (Pick<Task, 'title' | 'content' | 'material'> & {
  /**
   * 0 is today, 3 three days ahead, and a negative day gives a task whose deadline has already
   * passed.
   */
  day: number
  customer?: number
  done?: true
})[] = [
  {
    day: 0,
    title: '生日关怀',
    content: '客户本周过生日，请送上祝福并提醒使用礼券',
    customer: 0,
    material: GREETING,
  },
  { day: 0, title: '新品推广', content: '把本周新品发到朋友圈', customer: 1, material: NEWS },
  { day: 0, title: '分享店铺', content: '把店铺分享给三位客户', material: SHOP },
  { day: 0, title: '整理客户标签', content: '为本月新增的客户补全标签', done: true },
  { day: 1, title: '售后回访', content: '询问上次购买的商品是否满意', customer: 0 },
  {
    day: 3,
    title: '会员日预告',
    content: '通知会员',
    material: { content: '本月会员日全场双倍积分，记得来哦！' },
  },
  { day: 6, title: '沉睡客户唤醒', content: '客户已有两个月没有到店，请电话联系', customer: 2 },
  { day: -1, title: '到货通知', content: '客户预订的商品已到店', customer: 1, done: true },
  { day: -2, title: '新客欢迎', content: '向新客户介绍会员权益', customer: 3 },
]

function seedsOf(seller: Seller): Task[] {
  const customers = customersOf(seller)
  if (!customers.length) return []
  // Looks for the id, not the position in the array, so customers added later don't shift the
  // match. Place 0 of seller 5001 is customer 500101.
  const findFirst = (place: number) => customers.find(({ id }) => id === seller.userId * 100 + place + 1)
  // day, customer and done are taken out so that only title, content and material are spread into
  // the task. For day 0 the deadline is the start of tomorrow less 1000 ms, thus 23:59:59 today.
  // The first task is 1 hour old, the second 10.
  return SEEDS.map(({ day, customer, done, ...told }, at) => ({
    ...told,
    id: seller.userId * 100 + at + 1,
    taskId: 801 + at,
    customerId: customer === undefined ? undefined : findFirst(customer)?.id,
    createTime: now(seller) - (at * 9 + 1) * HOUR,
    deadline: beginningOf('day', now(seller) + (day + 1) * DAY) - 1000,
    isCompleted: !!done,
    textCopies: 0,
  }))
}

const bySeller = memory(() => new Map<number, Task[]>())

/** Whoever has customers has tasks. */
export function tasksOf(seller: Seller): Task[] {
  // Built once per seller, so ids, deadlines and completion stay put afterwards. The array
  // returned is the stored one: copy it before sorting.
  const tasks = bySeller(seller).get(seller.userId) ?? seedsOf(seller)
  bySeller(seller).set(seller.userId, tasks)
  return tasks
}
