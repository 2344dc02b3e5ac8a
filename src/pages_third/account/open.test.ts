/*
 * Runs the opening form as a user would, from the arrival of the stored application to the body
 * that is sent. `openForm` keeps that application back until a test calls `answer`, so typing,
 * leaving the page and choosing a bank can be placed before or after it. The timers are fake, so
 * time moves only through the helpers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { OpeningProfile } from '@/common/api/merchant'
import { HttpFailure } from '@/platform/http'
import { chooseAbove, pass, tapText } from '../../../tests/support/hands'
import { type } from '../../../tests/support/lossyLine'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import { FORMS } from './merchant/forms'
import Open from './open.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const PATIENCE_MS = 20_000
/**
 * The last assertion on `kept` searches for this number, so it must not occur in the form by
 * another route.
 */
const NUMBER = '330106199305201224'

/** The stored application comes only when it is told to. */
function openForm(typeId: number, answers?: Answers) {
  // Does nothing until the page has asked for the profile. Hence each test opens the form and lets
  // time pass before it answers.
  let answer = (_: { data: OpeningProfile }) => {}
  const url = `/pages_third/account/open?typeId=${typeId}`
  const fresh = freshServices({
    token: 'token',
    answers: {
      '/api/open/account/profile': () =>
        new Promise((resolve) => {
          // A second mount asks again and replaces this, so an answer goes to the latest request.
          answer = resolve
        }),
      '/api/open/account': {},
      ...answers,
    },
  })
  return {
    ...fresh,
    open: () => mountComponent(Open, fresh.services, { url }),
    // Wrapped in a function so that `answer` is looked up when called; handing over the variable
    // itself would fix the empty first one.
    answer: (data: OpeningProfile) => answer({ data }),
  }
}

const PERSON = { realName: '周明', idNo: NUMBER, bankAccountNumber: '6222', bankPhoneNumber: '13800138001' }
/**
 * Every field gets '1' under the name by which it is sent, then the type, the identity number, the
 * phone and the mails get fitting values. No expiry date is empty, so no paper is long term.
 */
const COMPANY: OpeningProfile = {
  ...Object.fromEntries(FORMS[2].list.flatMap(({ key, sentAs }) => key.map((one) => [sentAs ?? one, '1']))),
  openAccountType: 'company',
  legalCredentialNumber: NUMBER,
  legalPersonContactNumber: '13800138001',
  legalPersonEmail: 'a@b.cn',
  corEmail: 'a@b.cn',
}

test('a stored application that comes late leaves alone what was typed meanwhile', async () => {
  const { open, answer, sentTo } = openForm(0)
  open()
  // Twenty seconds go by without an answer, and the form must take input by then.
  await pass(PATIENCE_MS)
  await type('真实姓名', '林晓晴')
  answer({ openAccountType: 'person', ...PERSON })
  await pass()
  await tapText('提交')
  expect(sentTo('/api/open/account')).toMatchObject([{ ...PERSON, realName: '林晓晴' }])
})

test('a form that the phone had dropped goes on at its step, with the bank that was chosen meanwhile', async () => {
  const { open, answer, sentTo, kept } = openForm(2)
  const { page } = open()
  await pass()
  answer(COMPANY)
  await pass()
  await type('企业简称', '云栖')
  await tapText('下一步')
  await tapText('下一步')
  // The bank is chosen while the first page is asleep, so the choice has to reach the form that is
  // opened next.
  page.state.awake = false
  chooseAbove('bankInfo', { bankId: 7, bankName: '招商银行' })

  // Mounted with the same services, so that whatever the first form has kept is there for the
  // second.
  open()
  await pass()
  // Brings '1' for the short name and the bank again; the typed name and the chosen bank must win.
  answer(COMPANY)
  await pass()
  // There is no tap on 下一步 after reopening, so the button is found only if the form is back at its
  // third step.
  await tapText('提交')
  await tapText('继续')
  expect(sentTo('/api/open/account')).toMatchObject([
    { corporationShort: '云栖', legalCredentialNumber: NUMBER, bankId: 7, bankName: '招商银行' },
  ])
  // What is kept on the phone must leave out the identity number.
  expect(JSON.stringify([...kept])).not.toContain(NUMBER)
})

test('a card whose bank got no answer is looked up again by the tap that submits the form', async () => {
  // The first lookup sees 0 and fails; later ones get the bank.
  let lookups = 0
  const { open, answer, sentTo } = openForm(1, {
    '/api/bank/get/card/bank': () =>
      lookups++ ? { data: { bankName: '农业银行' } } : new HttpFailure('network'),
  })
  open()
  await pass()
  const stored = Object.fromEntries(FORMS[1].list.flatMap(({ key }) => key.map((one) => [one, '1'])))
  answer({
    ...stored,
    openAccountType: 'retailer',
    retailerRegNumber: '91330100MA2',
    managerContactNumber: '13800138001',
    managerEmail: 'a@b.cn',
    managerCredentialNumber: NUMBER,
    bankPhoneNumber: '13800138001',
  })
  await pass()
  await tapText('下一步')
  await tapText('下一步')
  await type('银行卡号', '6228480402560001')
  // Leaving the field starts the lookup that fails. The next one must come from the tap on 提交, as
  // nothing else asks for it.
  document.querySelector('[aria-label="银行卡号"]')?.dispatchEvent(new FocusEvent('blur'))
  await pass()
  await tapText('提交')
  await tapText('继续')
  expect(sentTo('/api/open/account')).toMatchObject([{ bankName: '农业银行' }])
})

test('numbers of a company go out without the blanks of its papers, and no key sends the form before its button', async () => {
  const { open, answer, sentTo } = openForm(2)
  open()
  await pass()
  answer(COMPANY)
  await pass()
  await type('营业执照号', '9133 0108 MA2H 3B9T 6W')
  // `dispatchEvent` returns false only when a cancelable event was cancelled, so this proves that
  // each field of the step stops Enter.
  for (const field of document.querySelectorAll('input, textarea'))
    expect(field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', cancelable: true }))).toBe(false)
  await tapText('下一步')
  await tapText('下一步')
  // Blanks are typed as printed on paper, and the body must hold the digits alone.
  await type('账户号码', '1202 0214 0990 0120 192')
  await tapText('提交')
  await tapText('继续')
  expect(sentTo('/api/open/account')).toMatchObject([
    { unifiedSocialCreditCode: '91330108MA2H3B9T6W', basicAcctNo: '1202021409900120192' },
  ])
})
