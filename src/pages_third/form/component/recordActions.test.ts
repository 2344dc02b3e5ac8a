/*
 * Checks that buttons and removal on the list and detail pages act only on the state of a record
 * that the user has seen. The canned answers read variables that the tests change between taps,
 * which plays another user who edits or adds records. A first tap on a changed record must send
 * nothing and show the new state, and a second one goes through. The last tests do the same for a
 * button's sheet that was open when the page was loaded again.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { FormDefinition } from '@/common/api/form'
import { formOf, sample } from '../../../../tests/support/forms'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import Detail from '../detail.vue'
import List from '../list.vue'

const TRIGGER = '/api/form/1/custom-button/5/trigger'
const REMOVE = '/api/form/record/remove'
/**
 * A button of clickType 1 acts at the tap, with no question in which the user could still notice a
 * change.
 */
const button = { id: 5, name: '通过', clickType: 1, buttonActions: [{}] }

beforeEach(() => void vi.useFakeTimers())

describe.each([
  ['list', List, '?id=1'],
  ['detail', Detail, '?formId=1&recordId=7'],
])('in the %s', (page, component, query) => {
  it.each([
    [['通过'], TRIGGER, '记录已更新，请核对后再操作'],
    [['更多', '删除', '确定'], REMOVE, '内容已更新，请核对后再操作'],
  ])('%j acts only on the record that its user has read', async (taps, path, told) => {
    let [amount, later] = [240, 0]
    // Built at each request, so both the form and the record show the amount of that moment.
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
          // New records stand before record 7, and the list is cut to the number asked for. With
          // nine of them, record 7 comes tenth, and a request for fewer than ten rows would not
          // contain it.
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
        [REMOVE]: {},
      },
    })
    const { element } = mountComponent(component, services, { url: `/pages_third/form/${page}${query}` })
    await pass()
    expect(element.textContent).toContain('240')
    const press = async () => {
      for (const text of taps) await tapText(text)
    }
    // The page still shows 240 while the server already has 4000.
    amount = 4000
    await press()
    expect(feedback.toast).toHaveBeenLastCalledWith(told)
    expect(sentTo(path)).toEqual([])
    // The refusal must also bring the new amount to the screen, or the next tap would again act on
    // something unread.
    expect(element.textContent).toContain('4000')

    // Records that were merely added above must not count as a change of record 7, so this press
    // goes through.
    later = 9
    await press()
    expect(sentTo(path)).toHaveLength(1)
  })
})

// What was typed into the sheet returns in both cases. Only opening the sheet unasked depends on
// whether the amount is still 240.
it.each([
  ['opens by itself', 240],
  ['waits for another tap once the record has changed', 4000],
])('after a reload, the sheet of a button %s', async (_, later) => {
  let amount = 240
  const writeFields = [{ fieldKey: 'note', editable: true }]
  const write = { writeObject: { type: 1 }, writeType: { type: 1, writeFields } }
  const { services, feedback } = freshServices({
    token: 'test',
    answers: {
      '/api/form/record/detail': () => ({
        data: formOf([sample('number', 'amount', { value: amount }), sample('text', 'note')]),
      }),
      '/api/form/:formId/record/:recordId/custom-button': { data: [{ ...button, clickType: 3, write }] },
    },
  })
  async function open() {
    const { element } = mountComponent(Detail, services, {
      url: '/pages_third/form/detail?formId=1&recordId=7',
    })
    await pass()
    // Looks the input up at each call, because the sheet appears only after a tap, or not at all.
    return () => element.querySelector<HTMLInputElement>('[data-field=note] input')
  }
  const before = await open()
  await tapText('通过')
  Object.assign(before() ?? {}, { value: '同意' })
  before()?.dispatchEvent(new Event('input'))
  await pass()

  amount = later
  // Mounting the page a second time with the same services plays the reload, so whatever survives
  // was kept outside the component.
  const after = await open()
  if (later !== 240) {
    expect(feedback.toast).toHaveBeenLastCalledWith('记录已更新，请核对后再操作')
    // The sheet stays closed so that the user reads the new amount first. The tap that follows
    // opens it with the typed text.
    expect(after()).toBeNull()
    await tapText('通过')
  }
  expect(after()?.value).toBe('同意')
})
