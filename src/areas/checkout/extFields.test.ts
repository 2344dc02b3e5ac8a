/*
 * Mounts the extra order fields against canned server answers and checks what they show, what they
 * write into `modelValue` and what `validateFields` reports. The first test covers fields copied
 * from an earlier order, the next two a field list that failed or is late, and the last which
 * kinds of field get a text input.
 */
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import ExtFields from './extFields.vue'

test('fields copied from the shipped order are locked, but for a required one that is empty', async () => {
  const field = (fieldName: string, required: number) => ({
    fieldName,
    frontFieldName: fieldName,
    visible: 1,
    required,
  })
  const { services } = freshServices({
    token: 'test',
    answers: {
      '/api/page/extends/fields': { data: [field('用途', 1), field('日期', 1), field('包装', 0)] },
      '/api/order/detail': { data: { order_profile: { 用途: '送礼' } } },
    },
  })
  services.store.homeConfig = { app: { purpose: 'agent' } }
  const modelValue = reactive({})
  // The `sourceOrderId` is what ties the fields to an earlier order, whose `order_profile` has a
  // value for the first field only.
  const props = { modelValue, specilObj: { sourceOrderId: 7 } }
  const { element, exposed } = mountComponent<InstanceType<typeof ExtFields>>(ExtFields, services, { props })
  await vi.waitUntil(() => element.textContent?.includes('送礼'))
  // Just one button is left. The first field has its copied value, and the third is empty but not
  // required, so both are locked; the second is required and empty, so it must stay open to a
  // choice.
  expect([...element.querySelectorAll('button')].map((one) => one.textContent?.replace(/\s/g, ''))).toEqual([
    '日期请选择',
  ])
  expect(modelValue).toEqual({ 用途: '送礼', 日期: '', 包装: '' })
  expect(await exposed.validateFields()).toBe('请选择日期')
})

test('an order is not sent without the required fields that the network had kept away', async () => {
  // The first request fails and later ones succeed, so the message expected below can only come
  // from a list that was asked for again.
  const answer = vi.fn().mockReturnValueOnce(new HttpFailure('network'))
  answer.mockReturnValue({ data: [{ fieldName: '用途', frontFieldName: '用途', visible: 1, required: 1 }] })
  const { services } = freshServices({ token: 'test', answers: { '/api/page/extends/fields': answer } })
  const { exposed } = mountComponent<InstanceType<typeof ExtFields>>(ExtFields, services, {
    props: { modelValue: {} },
  })
  await vi.waitUntil(() => answer.mock.calls.length)
  // One turn of the event loop lets the failure reach the component. Without it, validation could
  // meet a request still under way, which is the case of the next test.
  await new Promise((resolve) => setTimeout(resolve))
  expect(await exposed.validateFields()).toBe('请选择用途')
})

test('an order is not sent without the required fields that are still on their way', async () => {
  const answer = { data: [{ fieldName: '用途', frontFieldName: '用途', visible: 1, required: 1 }] }
  const { services, sentTo } = freshServices({
    token: 'test',
    answers: { '/api/page/extends/fields': answer },
  })
  const { exposed } = mountComponent<InstanceType<typeof ExtFields>>(ExtFields, services, {
    props: { modelValue: {} },
  })
  // Called right after mounting, with no wait, so the list has not been shown yet.
  expect(await exposed.validateFields()).toBe('请选择用途')
  // A single request shows that validation waited for the one under way and didn't send its own.
  expect(sentTo('/api/page/extends/fields')).toHaveLength(1)
})

test('whatever is neither a date nor a choice can be typed', async () => {
  const ranges = [{ name: '红' }]
  const fields = [
    { frontType: 'phone' },
    { frontType: 'email', ranges: [] },
    { frontType: 'date' },
    { frontType: 'option', ranges },
    {},
  ]
  const data = fields.map((field, at) => ({ ...field, fieldName: `${at}`, visible: 1 }))
  const { services } = freshServices({ token: 'test', answers: { '/api/page/extends/fields': { data } } })
  const { element } = mountComponent(ExtFields, services, { props: { modelValue: {} } })
  await vi.waitUntil(() => element.querySelector('.row'))
  // An empty `ranges` offers no choice, so the email is typed like the phone. The date, the option
  // with a range and the field without a `frontType` have no input.
  expect([...element.querySelectorAll('.row')].map((row) => !!row.querySelector('input'))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
})
