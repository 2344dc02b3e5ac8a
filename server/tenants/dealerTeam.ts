import { avatar } from '../media'
import { DAY } from '../model/clock'
import { findLevel } from '../model/levels'
import { person } from './people'
import type { Person, Tie } from './tenant'

export const tie = (daysAgo: number, superiorId?: number, referrerId = superiorId): Tie => ({
  superiorId,
  referrerId,
  joinedTime: Date.now() - daysAgo * DAY,
})

/** The last two digits of an id end the phone number too. */
const invited = (id: number, name: string, face: string, more?: Partial<Person>) =>
  person(id, name, { face, phone: `138001380${id % 100}`, info: { invitor_user_id: 2000 }, more })

const TEAM: [id: number, name: string, face: string, level: number, tie: Tie][] = [
  [2011, '王海燕', 'woman-teacher', 3, tie(320, 2001)],
  [2012, '李志强', 'man-technologist', 3, tie(210, 2001)],
  [2013, '欧阳晨曦（滨江旗舰体验店）', 'woman-office-worker', 4, tie(96, 2001)],
  [2014, '张小萌', 'girl', 4, tie(150, 2011, 2001)],
  [2015, '刘洋', 'man', 4, tie(64, 2011)],
  [2016, '何静', 'woman', 4, tie(21, 2012)],
  [2017, '郑凯', 'man-cook', 5, tie(12, 2014)],
  [2018, '许诺', 'cat-face', 5, tie(3, 2014, 2001)],
  [2019, '高远', 'person', 5, tie(0, 2001)],
]

const team = TEAM.map(([id, name, face, level, tie]) => {
  const agent = { activated: 1, level, level_name: findLevel(level).name, name, shop_id: 2001, deposit: null }
  return invited(id, name, face, { agent, tie })
})

/** The main user has invited them. 2021 has applied, 2022 was rejected, 2023 joins by a purchase. */
const candidates = [
  invited(2021, '沈佳宜', 'girl'),
  invited(2022, '钱多多', 'man'),
  invited(2023, '唐果', 'woman', { joinsByPurchase: true }),
]
for (const { info } of candidates)
  Object.assign(info, { invitor_user_id: 2001, invitor_nickname: '林晓晴', invitor_avatar: avatar('woman') })

/** Three levels of dealers below the main user, and some who want to become one. */
export const dealerTeam = [...team, ...candidates]
