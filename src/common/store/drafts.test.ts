/*
 * Checks that drafts outlast a logout for their writer alone: whether the stored keys are still
 * there is decided when the next profile arrives, of user 1 or of user 2.
 */
import { expect, it } from 'vitest'
import { platform } from '@/platform'
import { freshServices } from '../../../tests/support/services'
import type { UserProfile } from '../api/account'

/**
 * c_goods8 is one of the generated keys, c_goods0 to c_goods9.
 */
const KEYS = ['dy_content', 'c_image', 'c_goods8', 'ex_title', 'ex_image']
const profileOf = (user_id: number) => ({ info: { user_id } }) as UserProfile

it.each([
  ['their writer', 1, KEYS],
  ['another user', 2, []],
])('drafts after a logout, when %s logs in', (_, next, kept) => {
  const { store, token } = freshServices().services
  store.changUserInfo(profileOf(1))
  for (const key of KEYS) platform.storage.set(key, 'private')
  token.logout()
  store.changUserInfo(profileOf(next))
  expect(KEYS.filter((key) => platform.storage.get(key))).toEqual(kept)
})
