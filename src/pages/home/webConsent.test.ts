import { expect, test } from 'vitest'
import { md5 } from '@/common/md5'
import { freshServices } from '../../../tests/support/services'
import { fillIfAgreed } from './webConsent'

const info = { phone: '138', invite_code: '', open_user_id: 'op1' }

test.each([
  [
    'https://a.cn/?p={_phone_}&u={_open_user_id_}',
    'a.cn\n将获得您的手机号、微信用户标识。',
    'https://a.cn/?p=138&u=op1',
  ],
  ['https://a.cn/?p=_md5({_phone_})_', 'a.cn\n将获得您的手机号。', `https://a.cn/?p=${md5('138')}`],
  ['https://shop.cn:{_phone_}@b.cn/', 'b.cn\n', 'https://shop.cn:138@b.cn/'],
  ['https://b.cn\\@shop.cn/{_phone_}', 'b.cn\n', 'https://b.cn\\@shop.cn/138'],
  ['https://shоp.cn/{_phone_}', 'xn--', 'https://shоp.cn/138'],
  // The empty code puts a placeholder together that the question doesn't name.
  ['https://a.cn/{_open_user_id_}/{_pho{_invite_code_}ne_}', '您的微信用户标识。', 'https://a.cn/op1/'],
])('%s is filled only after a question that names the site', async (address, question, filled) => {
  const { feedback } = freshServices()
  expect(await fillIfAgreed(address, info)).toBe(filled)
  expect(feedback.modal.mock.calls[0]?.[0].content).toContain(question)
  feedback.modal.mockResolvedValue(false)
  expect(await fillIfAgreed(address, info)).toBe(await fillIfAgreed(address, undefined))
})

test.each([
  ['nothing that the user has', 'https://a.cn/?i={_invite_code_}', 'https://a.cn/?i='],
  ['a placeholder in the host', 'https://shop.cn{_phone_}.b.cn/', 'https://shop.cn.b.cn/'],
  ['a digest in the host', 'https://_md5({_phone_})_.b.cn/', `https://${md5('')}.b.cn/`],
  [
    'the app as a go-between',
    '/#/pages/home/webview?src=//b.cn/{_phone_}',
    '/#/pages/home/webview?src=//b.cn/',
  ],
  ['no web page', 'javascript://{_phone_}', 'javascript://'],
])('%s: no question, and nothing is told', async (_, address, shown) => {
  const { feedback } = freshServices()
  expect(await fillIfAgreed(address, info)).toBe(shown)
  expect(feedback.modal).not.toHaveBeenCalled()
})
