/*
 * Checks what a saved card form gives back and to whom: the cvn is dropped, another user gets
 * empty fields, and so does the same user after a logout.
 */
import { expect, test } from 'vitest'
import { freshServices } from '../../../../tests/support/services'
import { emptyForm, savedForm, saveForm } from './form'

test('a typed card comes back only for its user, and not after a logout', () => {
  const { services } = freshServices({ token: 'token', answers: { '/api/user/logout': {} } })
  saveForm(1, { ...emptyForm(), id_card: '3301', cvn: '123' })
  expect(savedForm(1)).toEqual({ username: '', id_card: '3301', bank_card_no: '' })
  expect(savedForm(2).id_card).toBe('')
  services.token.logout()
  expect(savedForm(1).id_card).toBe('')
})
