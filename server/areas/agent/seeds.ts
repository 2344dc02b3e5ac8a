/*
 * Fills a new world of a dealer tenant with applications in different states: one passed, one
 * rejected and two just filed. They are filed from the oldest to the newest through the same model
 * functions that the routes use.
 */
import { fileApplication, passApplication, rejectApplication } from '../../model/applications'
import { ago, DAY, HOUR } from '../../model/clock'
import { worldOpened } from '../../model/signal'
import { me } from '../../people'
import type { Place } from '../../world'
import { FIELDS } from './form'

/**
 * In the order of FIELDS, after the name that join puts first. That makes nine values for ten
 * fields, so the last one, the image, is left empty.
 */
const ANSWERS = [
  '330106199305201228',
  33,
  '女',
  '浙江省',
  '杭州市',
  '西湖区',
  '朋友圈,实体门店',
  '2021-03-08',
]

/** An application has the id of its user, times 100. */
function join(place: Place, userId: number, level: number, conditionId?: number) {
  const values = [me({ ...place, userId }).info.nickname, ...ANSWERS]
  const answers = FIELDS.map(({ fieldId, title }, at) => ({ fieldId, name: title, value: values[at] ?? '' }))
  const filed = { id: userId * 100, userId, level, conditionId, answers }
  return fileApplication(place, { ...filed, kind: userId === 2008 ? 'open' : 'join', inviterId: 2001 })
}

worldOpened.listen((place) => {
  if (place.tenant.config.app?.purpose !== 'dealer') return
  ago(place, 6 * DAY, () => {
    // Becomes again what the company's seeds say, this time with the application that the first purchase needs.
    me({ ...place, userId: 2008 }).agent = undefined
    // Has to run after the agent is cleared above, since the application is what makes this user
    // an agent again.
    passApplication(place, join(place, 2008, 3))
  })
  ago(place, 2 * DAY, () => rejectApplication(join(place, 2022, 4), '身份证号与姓名不符，请核对后重新填写'))
  // Filed directly and not through join, because an upgrade has no form; its id still follows the
  // rule of user id times 100.
  ago(place, DAY, () => fileApplication(place, { id: 201300, kind: 'upgrade', userId: 2013, level: 3 }))
  ago(place, 3 * HOUR, () => join(place, 2021, 3, 32))
})
