/*
 * Presses a custom button of a record and looks at what it sends, opens and reports. The press
 * helper mounts the dialog over canned answers, taps twice and hands back the posted requests and
 * the done callback, which stands for showing the record anew. Tests then confirm a question or a
 * fill form, often after changing the canned record in between, to separate the user's own changes
 * from those of others. Buttons that lead to another page are checked by their address alone.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { FieldData, FormDefinition } from '@/common/api/form'
import type { CustomButton } from '@/common/api/form/buttons'
import { HttpFailure } from '@/platform/http'
import { formOf, sample } from '../../../../tests/support/forms'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { type Answers, freshServices } from '../../../../tests/support/services'
import BtnDialog from './btnDialog.vue'

const TRIGGER = '/api/form/:formId/custom-button/:buttonId/trigger'
const LAYOUT = '/pages_third/form/layout'

/**
 * The note is hidden and not editable here, so a fill form that shows it must go by the button's
 * own writeFields. The shop field refers to two records, which gives both a first record to open
 * and a list to pass on.
 */
const record: FormDefinition = {
  fields: [
    { key: 'note', name: '意见', value: '旧', hidden: true, editable: false },
    { key: 'link', value: 'https://a.cn/?p={_phone_}' },
    { key: 'none' },
    {
      key: 'shop',
      associateConfig: { formId: 2 },
      value: { formData: [{ recordId: '20' }, { recordId: '21' }] },
    },
  ],
  layout: {
    widgets: [
      { type: 'text', text: 'singleline', field: 'note' },
      { type: 'text', field: 'link' },
    ],
  },
}

beforeEach(() => void vi.useFakeTimers())

/**
 * A test's own answers are spread last and so replace the usual ones for the same path.
 */
async function press(button: Omit<CustomButton, 'id'>, answers: Answers = {}) {
  const fresh = freshServices({
    token: 'test',
    answers: {
      '/api/form/record/detail': { data: record },
      '/api/form/:formId': { data: { fields: [{ key: 'visits', associateConfig: { formId: 3 } }] } },
      '/api/form/record/edit': {},
      [TRIGGER]: {},
      ...answers,
    },
  })
  const { exposed } = mountComponent<InstanceType<typeof BtnDialog>>(BtnDialog, fresh.services)
  const done = vi.fn()
  const tap = () => exposed.trigger({ id: 5, ...button }, { formId: 1, recordId: '10' }).done(done)
  // Both taps come before anything has been answered, so each test that uses this helper also
  // shows that a double tap does not act twice.
  for (const _tap of [1, 2]) tap()
  await pass()
  // Reads are left out, so an empty list means that nothing was changed or triggered, although the
  // record was fetched.
  const posted = () =>
    fresh.sent.filter(({ method }) => /post/i.test(method)).map(({ path, params }) => [path, params])
  return { ...fresh, tap, done, posted }
}

const writeFields = [{ fieldKey: 'note', required: true, editable: true }]
/**
 * With 1 and 1 the fill form opens in place and edits this record. The other pairs used below lead
 * to the layout page instead: 2 as the second number adds a record, and 2 with 1 opens the related
 * one.
 */
const write = (object: number, type: number, addRelationFieldKey?: string) => ({
  clickType: 3,
  write: {
    writeObject: { type: object, relationFieldKey: 'shop' },
    writeType: { type, writeFields, addRelationFieldKey },
  },
})

function enter(text: string, key = 'note') {
  const input = document.querySelector(`[data-field=${key}] input`) as HTMLInputElement
  input.value = text
  // Setting the value from code raises no event, so without this the form would not notice the
  // text.
  input.dispatchEvent(new Event('input'))
}

it('triggers once for two taps, and only when confirmed', async () => {
  const { posted, done } = await press({ clickType: 2, buttonActions: [{ inputs: ['note'] }] })
  expect(posted()).toEqual([])
  await tapText('确定')
  expect(posted()).toEqual([['/api/form/1/custom-button/5/trigger', { note: '旧', recordId: '10' }]])
  expect(done).toHaveBeenCalledOnce()
})

// A timeout leaves open whether the server has acted, so the user is told that no result came and
// the record is still fetched again.
it('shows the record anew when it is unknown what a button has done', async () => {
  const { done, feedback } = await press(
    { name: '出库', clickType: 1, buttonActions: [{}] },
    { [TRIGGER]: new HttpFailure('timeout') },
  )
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('没有收到“出库”的结果')
  expect(done).toHaveBeenCalledOnce()
})

it('checks and saves a fill form, sends the saved values on, and is done although that fails', async () => {
  const button = { ...write(1, 1), buttonActions: [{ inputs: ['note', 'link'] }] }
  // The trigger is refused with code 1 after the save has gone through. Done must be called all
  // the same, since the record has changed by then.
  const { posted, done, feedback } = await press(button, { [TRIGGER]: { code: 1, msg: '不行' } })
  async function confirm(text: string) {
    enter(text)
    await tapText('确认')
  }
  await confirm('')
  expect(feedback.toast).toHaveBeenCalledWith('意见不能为空', { duration: 3000 })
  await confirm('新')
  // The edit carries just the field that was filled, while the trigger gets its inputs with the
  // saved value: note is already 新, and link comes from the record untouched.
  expect(posted()).toEqual([
    ['/api/form/record/edit', { formId: 1, recordId: '10', partUpdate: true, fieldData: { note: '新' } }],
    [
      '/api/form/1/custom-button/5/trigger',
      { note: '新', link: 'https://a.cn/?p={_phone_}', recordId: '10' },
    ],
  ])
  expect(done).toHaveBeenCalledOnce()
})

const withNote = (value: string) => ({
  data: { ...record, fields: record.fields?.map((one) => (one.key === 'note' ? { ...one, value } : one)) },
})

it.each([
  ['leaves what another reviewer has written', write(1, 1), '确认'],
  ['does nothing to what has changed behind its question', { clickType: 2 }, '确定'],
])('%s, and has the record shown anew', async (_, button, choice) => {
  // The answer below is a function so that it reads this variable at every request. Changing it
  // later plays another user who edits while the dialog is open.
  let note = ''
  const { posted, done, feedback } = await press(
    { ...button, buttonActions: [{}] },
    { '/api/form/record/detail': () => withNote(note) },
  )
  if (choice === '确认') enter('同意')
  note = '发票抬头不对'
  await tapText(choice)
  expect(feedback.toast).toHaveBeenLastCalledWith('记录已更新，请核对后再操作')
  // Nothing is posted, neither the edit nor the trigger, but done is called so that the user gets
  // to see the new state.
  expect([posted(), done.mock.calls.length]).toEqual([[], 1])
})

it('keeps what was corrected after the answer to its fill form was lost', async () => {
  let note = ''
  const { tap, posted } = await press(write(1, 1), {
    '/api/form/record/detail': () => withNote(note),
    '/api/form/record/edit': ({ params }) => {
      // The note is stored before the failure is returned, so the save has worked and only its
      // answer is lost.
      note = String((params.fieldData as FieldData).note)
      return new HttpFailure('timeout')
    },
  })
  // At 驳回 the record already holds 同意, which differs from what the form was opened with. That
  // change is the user's own and must not be taken for somebody else's.
  for (const text of ['同意', '驳回']) {
    enter(text)
    await tapText('确认')
  }
  tap()
  await pass()
  await tapText('确认')
  // The third confirmation posts nothing more: the count stays at two and the record keeps 驳回.
  expect([posted().length, note]).toEqual([2, '驳回'])
})

it.each([
  ['at the next press', 5, '谈了两个小时'],
  ["on the record's own page, too", 5, '谈了两个小时'],
  ['for the same button alone', 6, ''],
])('has what was typed back %s, but not over what others have written', async (place, id, note) => {
  // Tests change these values between requests to play other users. The photo and the verdict both
  // change after the form was opened, which stops the first confirmation.
  const held = { note: '', verdict: '', photo: '' }
  const button = {
    ...write(1, 1),
    write: {
      writeObject: { type: 1 },
      writeType: {
        type: 1,
        writeFields: ['note', 'verdict'].map((fieldKey) => ({ fieldKey, editable: true })),
      },
    },
  }
  const { services, tap, posted } = await press(button, {
    '/api/form/record/detail': () => ({
      data: formOf([
        sample('text', 'note', { value: held.note }),
        sample('text', 'verdict', { value: held.verdict }),
        sample('image', 'photo', { type: 'PHOTO', value: [held.photo] }),
      ]),
    }),
  })
  enter('谈了两个小时')
  enter('同意', 'verdict')
  Object.assign(held, { verdict: '不同意', photo: 'https://a.cn/1/a.png' })
  await tapText('确认')
  // The second way clears the document and mounts a new dialog, so the typed text must outlive the
  // component. It also swaps the types, with formId '1' for 1 and recordId 10 for '10', which must
  // still mean the same record.
  if (place === 'at the next press') tap()
  else {
    document.body.replaceChildren()
    const { exposed } = mountComponent<InstanceType<typeof BtnDialog>>(BtnDialog, services)
    exposed.trigger({ id, ...button }, { formId: '1', recordId: 10 })
  }
  await pass()
  await tapText('确认')
  // The note comes back for button 5 and stays empty for button 6. The typed 同意 is given up in
  // both cases, because others have set the verdict to 不同意 meanwhile. A single entry shows that
  // the first confirmation saved nothing.
  expect(posted()).toMatchObject([['/api/form/record/edit', { fieldData: { note, verdict: '不同意' } }]])
})

it('can no longer be called off while its fill form is being saved', async () => {
  const { services, posted } = await press(write(1, 1), {
    '/api/form/record/edit': () => new Promise((resolve) => setTimeout(() => resolve({}), 500)),
  })
  await tapText('确认')
  // The edit is under way for 500 ms, and the loading layer has to cover the dialog for just that
  // long.
  expect([posted().length, services.loading.visible]).toEqual([1, true])
  await pass(500)
  expect(services.loading.visible).toBe(false)
})

it('has the record shown anew only once the button has acted on it', async () => {
  const { done } = await press(
    { ...write(1, 1), buttonActions: [{}] },
    { [TRIGGER]: () => new Promise((resolve) => setTimeout(() => resolve({}), 500)) },
  )
  await tapText('确认')
  // Calling done before the trigger is answered would fetch the record in the state it had before
  // the button acted.
  expect(done).not.toHaveBeenCalled()
  await pass(500)
  expect(done).toHaveBeenCalledOnce()
})

it("works a fill form's formula out from the record before it saves", async () => {
  const expressionConfig = { id: 'e', referenceKeys: ['link'] }
  const fields = record.fields?.map((one) =>
    one.key === 'note' ? { ...one, useExpression: true, expressionConfig } : one,
  )
  const { posted } = await press(write(1, 1), {
    '/api/form/record/detail': { data: { ...record, fields } },
    async '/api/form/expression/result'({ params }) {
      // The result is still on its way when the form is confirmed, so the save has to wait for it.
      // The answer echoes preData, which shows that link was read from the record although the
      // fill form does not hold it.
      await new Promise((resolve) => setTimeout(resolve, 500))
      return { data: { result: JSON.stringify(params.preData) } }
    },
  })
  await tapText('确认')
  await pass(500)
  expect(posted().at(-1)?.[1]).toMatchObject({ fieldData: { note: '{"link":"https://a.cn/?p={_phone_}"}' } })
})

/**
 * Each parameter takes its value from the record's field of that name. The link is passed as src,
 * the others under their own key.
 */
const opens = (redirectUrl: string, ...fields: string[]) => ({
  clickType: 4,
  redirect: {
    mobile: {
      redirectUrl,
      redirectParams: fields.map((value) => ({
        paramKey: value === 'link' ? 'src' : value,
        valueType: 1,
        value,
      })),
    },
  },
})

// An empty field still gives its parameter, as in none=, and shop joins its two record ids to
// 20,21 before encoding. An address that has a query already is continued with &. Where no target
// form can be found, as for none, no page opens.
it.each([
  [write(1, 2, 'shop'), `${LAYOUT}?formId=2&where=cusBtnOneTwo`],
  [write(2, 1), `${LAYOUT}?formId=2&recordId=20&where=cusBtnTwoOne`],
  [write(2, 2, 'visits'), `${LAYOUT}?formId=3&where=cusBtnOneTwo`],
  [opens(LAYOUT, 'none', 'shop', 'note'), `${LAYOUT}?none=&shop=20%2C21&note=%E6%97%A7`],
  [opens(`${LAYOUT}?formId=2`, 'note'), `${LAYOUT}?formId=2&note=%E6%97%A7`],
  [opens(LAYOUT), LAYOUT],
  [write(1, 2, 'none'), undefined],
  [
    { clickType: 5, redirect: { mobile: { redirectParams: [{ paramKey: 'orderNo', value: 'N1' }] } } },
    undefined,
  ],
  [{ clickType: 1 }, undefined],
])('button %# leads to %s and changes nothing', async (button, address) => {
  const { pages, posted, done } = await press(button)
  // Without a navigation there is no first call, so undefined is what the rows without an address
  // compare with.
  expect(vi.mocked(pages.navigateTo).mock.calls[0]?.[0]).toBe(address)
  expect(posted()).toEqual([])
  expect(done).not.toHaveBeenCalled()
})

// Passing a field's content to the web page view must not make the app count that address among
// its trusted ones.
it('does not vouch for a link that somebody has typed into the record', async () => {
  const { services } = await press(opens('/pages/home/webview', 'link'))
  expect(services.isTrusted('https://a.cn/?p={_phone_}')).toBe(false)
})
