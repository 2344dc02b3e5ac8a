import { grantCredit, userAccount } from '../../model/accounts'
import { worldOpened } from '../../model/signal'

// The dealer who owns a shop may overdraw the second pool.
worldOpened.listen((place) => {
  const pool = place.tenant.pools[1]
  if (pool) grantCredit(place, userAccount(place.tenant.companyId + 4, 'pool', pool.id), 2_000_000)
})
