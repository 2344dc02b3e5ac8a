/*
 * Checks the rules of the signer's form: which rows count for which signer, and how a phone is
 * read out of a link.
 */
import { expect, test } from 'vitest'
import { checkSigner, phoneOf, signingBody } from './signer'

const merchant = { merchantId: 'M1', merchantName: '晴川' }
/**
 * The identity number is too short to pass, so it shows whether the agent's rows are checked at
 * all.
 */
const agent = { agentName: '周', agentIdNumber: '123', agentPhoneNumber: '13800138002' }

test("an agent's rows are checked and sent only while an agent signs", async () => {
  expect(await checkSigner({ ...merchant, ...agent, signedType: 'agent' })).toBe('经办人身份证不正确')
  expect(await checkSigner({ ...merchant, ...agent, signedType: 'legal' })).toBeUndefined()
  expect(signingBody({ ...merchant, ...agent, signedType: 'legal' })).toEqual({
    ...merchant,
    signedType: 'legal',
  })
})

// Both "phone=" and "&code" must be there; a link that lacks either gives an empty text.
test.each([
  ['https://sign.example/?phone=13800138001&code=', '138-0013-8001'],
  ['https://sign.example/?phone=13800138001', ''],
  ['https://sign.example/?id=1&code=', ''],
])('the phone of %s', (link, phone) => expect(phoneOf(link)).toBe(phone))
