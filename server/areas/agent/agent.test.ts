import { expect, test } from 'vitest'
import { readAccount, userAccount } from '../../model/accounts'
import { catchUp } from '../../model/opening'
import { dealer } from '../../tenants/dealer'
import { callAs } from '../../testing'
import { createWorld } from '../../world'

test('only the auditor passes an application, and its funds move once', () => {
  const place = { world: createWorld(), tenant: dealer }
  catchUp(place)
  const pass = (userId: number) => () =>
    callAs({ ...place, userId }, 'POST /api/agent/apply_pass', { apply_id: 202100 })
  expect(pass(2021)).toThrow()
  expect(pass(2011)).toThrow()
  pass(2001)()
  expect(pass(2001)).toThrow()
  expect(readAccount(place, userAccount(2021, 'common')).total).toBe(20_000)
  expect(callAs({ ...place, userId: 2021 }, 'GET /api/agent/detail', {})).toMatchObject({
    level: 3,
    activated: 1,
  })
})
