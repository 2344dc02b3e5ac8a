/*
 * When a place opens for a tenant whose app has the purpose 'admin', plants two orders paid into
 * its shop's 'zhongjin' account. The completed one becomes a settled bill and the shipped one a
 * pending bill.
 */
import { shopAccount } from '../../model/accounts'
import { ago, DAY } from '../../model/clock'
import { worldOpened } from '../../model/signal'
import { plantOrder } from '../order/seeds'

// The admin company's shop collects some orders through 中金 itself.
worldOpened.listen((place) => {
  const { config, companyId } = place.tenant
  if (config.app?.purpose !== 'admin') return
  const collected = { channel: 'zhongjin', payee: shopAccount(companyId + 2, 'zhongjin') } as const
  ago(place, 5 * DAY, () => plantOrder(place, { ...collected, state: 'completed' }, 80))
  ago(place, DAY, () => plantOrder(place, { ...collected, state: 'shipped' }, 81))
})
