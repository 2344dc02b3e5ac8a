/*
 * Checks which message a sub-account form fails with. Each row changes a valid form and names the
 * first message expected, or undefined if it passes; with name and account both empty, the name is
 * reported.
 */
import { expect, it } from 'vitest'
import { validate } from '@/common/method'
import { subAccountRules } from './rules'

const filled = { name: '王会计', account: 'caiwu01', password: 'abc123', cpword: 'abc123' }

it.each([
  [true, {}, undefined],
  [true, { name: '', account: '' }, '请输入姓名'],
  [true, { account: 'cai_wu' }, '请输入6到15位英文或数字'],
  [true, { account: 'caiwu' }, '请输入6到15位英文或数字'],
  [true, { password: 'a'.repeat(21) }, '密码格式不对，请重新输入'],
  [true, { cpword: '' }, '请确认密码'],
  [false, { cpword: 'abc124' }, '两次密码输入不一致，请重新输入'],
  [false, { account: '_', password: '' }, undefined],
])('new: %s, with %j: %s', async (isNew, typed, message) => {
  const form = { ...filled, ...typed }
  expect(await validate(form, subAccountRules(form, isNew)).catch(String)).toBe(message)
})
