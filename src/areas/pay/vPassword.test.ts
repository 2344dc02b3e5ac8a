/*
 * Drives the mounted password keypad through typing and taps, and watches the promise that `show`
 * leads to, the filled cells and the requests sent. `open` mounts it, asks for a password and
 * gives each test these handles. Time is faked, so the delay of the verification passes only when
 * a test lets it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { md5 } from '@/common/md5'
import { pass, tapText, typePassword } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import VPassword from './vPassword.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const VERIFY = '/api/user/pay/success'
const RIGHT = md5('123456')

async function open(answers: Answers = {}, props = {}) {
  const fresh = freshServices({
    token: 'token',
    answers: {
      // Answers after 100 ms, which leaves time to look at the keypad while a check is pending. A
      // test's own `answers` come later in the object and can replace this.
      [VERIFY]: ({ params }) =>
        new Promise((answer) => setTimeout(answer, 100, params.payPassword === RIGHT ? {} : { code: 1 })),
      ...answers,
    },
  })
  const { exposed, element } = mountComponent<InstanceType<typeof VPassword>>(VPassword, fresh.services, {
    props,
  })
  const asked = exposed.show()
  await pass()
  return { ...fresh, asked, keypad: exposed, filled: () => element.querySelectorAll('.filled').length }
}

test('only an accepted password is handed on; a refused one leaves empty cells', async () => {
  const { asked, filled, sent } = await open()
  await typePassword('000000')
  // Typed while the first check is pending: the cells stay at six, and the count of two requests
  // at the end shows that this sends none.
  await typePassword('0000001')
  expect(filled()).toBe(6)
  await pass(100)
  expect([asked.state(), filled()]).toEqual(['notyet', 0])
  // Spaces are dropped and digits after the sixth ignored, which leaves 123456.
  await typePassword(' 123 45678')
  await pass(100)
  expect(await asked.promise()).toBe(RIGHT)
  expect(sent.filter(({ path }) => path === VERIFY)).toHaveLength(2)
})

test('the saved password of the login, which the browser fills in, is neither taken nor sent', async () => {
  const { filled, sent } = await open()
  const input = document.querySelector('input') as HTMLInputElement
  for (const event of [new Event('input'), new InputEvent('input', { inputType: 'insertReplacementText' })]) {
    input.value = 'login-2026'
    input.dispatchEvent(event)
    await pass(200)
  }
  expect([filled(), input.value, sent.filter(({ path }) => path === VERIFY)]).toEqual([0, '', []])
})

test('a password that is accepted after its dialog has closed answers no later question', async () => {
  const { asked, keypad } = await open()
  await typePassword()
  await tapText('关闭')
  const next = keypad.show()
  await pass(200)
  // Closing rejects the first question with `true`; the late acceptance must not settle the
  // second, which has had no input.
  await expect(asked.promise()).rejects.toBe(true)
  expect(next.state()).toBe('notyet')
})

test('a user without a password is led to set one', async () => {
  const { asked, pages } = await open({ '/api/password/state': { data: { payment: false } } })
  await tapText('去设置')
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages_sub/login/password')
  expect([asked.state(), document.querySelector('input')]).toEqual(['notyet', null])
})

test('for a caller that verifies by itself, the server is asked nothing', async () => {
  const { asked, sent } = await open({}, { fromOther: true })
  await typePassword('654321')
  expect([await asked.promise(), sent]).toEqual([md5('654321'), []])
})
