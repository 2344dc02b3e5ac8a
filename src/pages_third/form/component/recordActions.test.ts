import { beforeEach, expect, it, vi } from 'vitest'
import type { FormDefinition } from '@/common/api/form'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import Detail from '../detail.vue'
import List from '../list.vue'

const TRIGGER = '/api/form/1/custom-button/5/trigger'
const button = { id: 5, name: '通过', clickType: 1, buttonActions: [{}] }

beforeEach(() => void vi.useFakeTimers())

it.each([
  ['list', List, '?id=1'],
  ['detail', Detail, '?formId=1&recordId=7'],
])('a button of the %s acts only on the record that its user has read', async (page, component, query) => {
  let [amount, later] = [240, 0]
  const definition = (): FormDefinition => ({
    fields: [{ key: 'amount', value: amount }],
    layout: { widgets: [{ type: 'number', field: 'amount' }] },
    viewConfigs: [{ id: 1, fieldsToShow: ['amount'] }],
  })
  const { services, feedback, sentTo } = freshServices({
    token: 'test',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'admin' } } },
      '/api/user/profile': { data: { info: { phone: '13800000000', vip_auth: 1, invitor_user_id: 3 } } },
      '/api/form/:formId': () => ({ data: definition() }),
      '/api/form/record/detail': () => ({ data: definition() }),
      '/api/form/record/list': ({ params }) => {
        const newer = Array.from({ length: later }, (_, at) => ({ recordId: `new${at}` }))
        const formData = [...newer, { recordId: '7', fieldData: { amount } }].slice(0, Number(params.num))
        return { data: { formTitle: [{ key: 'amount' }], formData } }
      },
      '/api/form/:formId/record/custom-button': ({ params }) => ({
        data: String(params.recordIds)
          .split(',')
          .map((id) => (id === '7' ? [button] : [])),
      }),
      '/api/form/:formId/record/:recordId/custom-button': { data: [button] },
      '/api/form/:formId/custom-button/:buttonId/trigger': {},
    },
  })
  const { element } = mountComponent(component, services, { url: `/pages_third/form/${page}${query}` })
  await pass()
  expect(element.textContent).toContain('240')
  amount = 4000
  await tapText('通过')
  expect(feedback.toast).toHaveBeenLastCalledWith('记录已更新，请核对后再操作')
  expect(sentTo(TRIGGER)).toEqual([])
  expect(element.textContent).toContain('4000')

  later = 9
  await tapText('通过')
  expect(sentTo(TRIGGER)).toHaveLength(1)
})
