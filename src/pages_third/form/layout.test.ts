/*
 * Fills in and saves whole forms on the layout page and looks at what reaches the server. Canned
 * answers hold the record in variables that tests change while the page is open, which plays
 * colleagues. Mounting the page again with the same services plays a phone that has dropped it, so
 * drafts have to come back and be merged with the record as it is by then. Other tests delay,
 * refuse or lose an answer, to check that no wrong amount is saved and nothing is booked twice.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { AttachmentItem, FieldData, FormDefinition } from '@/common/api/form'
import { HttpFailure } from '@/platform/http'
import { parseAddress } from '@/platform/pages'
import { CLAIM, LEAVE, ORDER, ORDER_OF_LINES, QUESTIONS } from '../../../tests/support/designedForms'
import { formOf, type Sample, sample } from '../../../tests/support/forms'
import { chooseAbove, pass, tapIn, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Layout from './layout.vue'
import type { RelationChooserInput } from './utils/choosers'
import type { RelationRow } from './utils/widgets'

const SAVE = '/api/form/record/save'

/** A record whose only field is a sub-table. */
const withRows = (value: FieldData[], row: Sample[]) =>
  formOf([
    sample('subTable', 'lines', {
      type: 'SUB_TABLE',
      value,
      subTableConfigDto: { formId: 9, ...formOf(row) },
    }),
  ])

function type(element: HTMLElement, key: string, text: string) {
  // The last match is taken, so with several inputs of one key on the page the text goes into the
  // one that stands furthest down. If there is none, nothing happens.
  const field = [...element.querySelectorAll<HTMLInputElement>(`[data-field=${key}] input`)].at(-1)
  if (field) field.value = text
  field?.dispatchEvent(new Event('input'))
}

async function enter(element: HTMLElement, key: string, text: string) {
  type(element, key, text)
  await pass()
}

it('sends a record whose answer was lost again only once its user has looked for it, also corrected', async () => {
  const fields = [{ key: 'note', name: '事由', defaultValue: '出差' }]
  const layout = { widgets: [{ type: 'text', text: 'singleline', field: 'note' }] }
  // The first save times out, so nobody knows whether it was booked. The second is answered
  // normally.
  const replies = [new HttpFailure('timeout'), { msg: '12' }]
  const { services, feedback, pages, sentTo } = freshServices({
    token: 'test',
    answers: {
      '/api/form/:formId': { data: { name: '费用报销', fields, layout } },
      [SAVE]: () => replies.shift() ?? {},
    },
  })
  // The user declines at first: nothing is sent again, and the list of records opens so that they
  // can look for the lost one.
  feedback.modal.mockResolvedValue(false)
  const { element } = mountComponent(Layout, services, { url: '/pages_third/form/layout?formId=1' })
  const submit = async (question: string) => {
    // This test runs on the real clock, so it polls until the form is no longer busy before it
    // taps again.
    await vi.waitFor(() => expect(element.querySelector('[aria-busy=true]')).toBeNull())
    // Drops the earlier calls, or the wait below could be met by the previous question. The set
    // reply of the dialog is kept.
    feedback.modal.mockClear()
    tapIn(element, '提交')
    await vi.waitFor(() => expect(feedback.modal.mock.lastCall?.[0].content).toContain(question))
  }

  await submit('没有收到“提交费用报销”的结果')
  await submit('上一次“提交费用报销”没有收到结果')
  // Two submits, but one request: the second tap only asked.
  expect([sentTo(SAVE).length, pages.navigateTo.mock.lastCall]).toEqual([1, ['/pages_third/form/list?id=1']])
  feedback.modal.mockResolvedValue(true)
  // The corrected text makes it a different record, yet the question must come again, since the
  // lost one may have been saved with the old text.
  type(element, 'note', '出差两天')
  await submit('上一次“提交费用报销”没有收到结果')
  await vi.waitFor(() => expect(feedback.toast.mock.lastCall?.[0]).toBe('已提交'))
  expect(sentTo(SAVE)).toHaveLength(2)
})

describe('a form that a company has designed', () => {
  afterEach(() => void vi.useRealTimers())

  /** A text for a field, or the name of what is tapped. */
  type Step = [key: string, text: string] | string

  // Opens the form, takes the steps in order and sends it. With a query the page edits an existing
  // record, whose button reads 保存 instead of 提交. Callers get the visible text, the messages and
  // the field values of the first save, which are undefined if none was sent.
  async function submit(form: FormDefinition, steps: Step[], query = '') {
    vi.useFakeTimers()
    const { services, feedback, sent } = freshServices({
      token: 'test',
      answers: {
        '/api/form/:formId': { data: form },
        '/api/form/record/detail': { data: form },
        '/api/form/expression/result': ({ params }) => {
          // Plays the server's formula as the product of the values sent, such as 12.5 and 4 to
          // 50. A lone factor gives 0, so a formula that is asked for with a value missing shows
          // up in the amounts.
          const factors = Object.values(params.preData as FieldData).map(Number)
          return { data: { result: factors.length < 2 ? 0 : factors.reduce((one, other) => one * other) } }
        },
        [SAVE]: {},
        '/api/form/record/edit': {},
      },
    })
    const { element } = mountComponent(Layout, services, {
      url: `/pages_third/form/layout?formId=1${query}`,
    })
    await pass()
    for (const step of steps) {
      if (typeof step === 'string') await tapText(step)
      else {
        await enter(element, ...step)
      }
    }
    await tapText(query ? '保存' : '提交')
    const messages = [...element.querySelectorAll('.error')].map(({ textContent }) => textContent)
    // Messages inside the form win over a toast. A refusal by a rule is therefore seen as a list,
    // and a missing field or a success as a single text.
    return {
      shown: element.querySelector('form')?.textContent,
      told: messages.length ? messages : feedback.toast.mock.lastCall?.[0],
      fieldData: sent.find(({ path }) => /save|edit/.test(path))?.params.fieldData,
    }
  }

  // Adds a line, gives its count and saves the line, not yet the form.
  const order = (count: string): Step[] => ['新增一行', ['count', count], '保存']

  // At 12.5 a piece, 400 come to 5000 and pass, while 401 come to 5012.5 and need a reason. Lines
  // of 200 and 201 reach the same 5012.5 only when added up, and 801 make 10012.5, which is above
  // the limit of 10000. Where two limits are broken, both messages are expected, in this order.
  it.each<[string, FormDefinition, Step[], unknown]>([
    ['needs a count', ORDER, [], '数量不能为空'],
    ['lets a small order pass', ORDER, [['count', '400']], '已提交'],
    ['asks why an order is large', ORDER, [['count', '401']], '大单说明不能为空'],
    ['counts lines together', ORDER_OF_LINES, [...order('200'), ...order('201')], '大单说明不能为空'],
    ['bounds a total', ORDER_OF_LINES, order('801'), ['单笔不超过1万元']],
    ['lets a leave pass', LEAVE, [['days', '15']], '已提交'],
    ['tells one limit', LEAVE, [['days', '0.2']], ['请假不足半天']],
    ['tells each limit', LEAVE, ['年假', ['days', '16']], ['年假最多10天', '最多15天']],
    ['needs what a rule has unlocked', LEAVE, ['病假', ['days', '4']], '病假证明不能为空'],
    ['needs what is open', QUESTIONS, ['用过', '门店'], '联系方式不能为空'],
    ['needs what an answer has brought', QUESTIONS, ['用过', '其他渠道'], '渠道名称不能为空'],
    ['needs nothing that a rule has locked', QUESTIONS, ['没有'], '已提交'],
    ['bounds a number', CLAIM, [['amount', '0']], '金额-最小值：0.01'],
    ['bounds what is empty', CLAIM, ['招待', ['amount', '201']], ['招待须关联客户', '200元以上须附票据']],
  ])('%s', async (_, form, steps, told) => {
    expect((await submit(form, steps)).told).toEqual(told)
  })

  it('works an order out from what it shows, and sends that as it was', async () => {
    const one = await submit(ORDER, [['count', '4']])
    // The price of 12.5 is only shown, so it goes out as it came, empty, although the amount of 50
    // was worked out from it.
    expect(one.fieldData).toMatchObject({ price: '', count: '4', amount: 50 })

    const { shown, fieldData } = await submit(ORDER_OF_LINES, [...order('4'), ...order('100')])
    expect(shown).toContain('香薰12.5450')
    // The lines come to 50 and 1250, so the total reads 1300 and the deposit is half of it, 650.
    // The total itself is sent empty, because it too is only shown.
    expect(shown).toContain('¥1,300.00')
    expect(fieldData).toMatchObject({
      lines: [{ price: '', amount: 50 }, { amount: 1250 }],
      total: '',
      dearest: '',
      deposit: 650,
    })
  })

  // A refusal is final, so the form is saved at the first tap. After a breakdown the user is told
  // once, and the next tap saves.
  it.each([
    ['the server refuses it', { code: 1, msg: '公式有误' }, ['已提交']],
    [
      'the server breaks down over it, and the user knows',
      { status: 500, body: '' },
      ['有数据未能重新算出，请核对后再点一次', '已提交'],
    ],
  ])('saves no amount that belongs to another count, unless %s', async (_, last, told) => {
    vi.useFakeTimers()
    // Keyed by the count that is sent, so a test can decide for one count how the server answers,
    // also later on.
    const replies: Record<string, object> = {
      4: { data: { result: 50 } },
      4000: new HttpFailure('network'),
      5: last,
    }
    const { services, feedback, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/:formId': { data: ORDER },
        '/api/form/expression/result': ({ params }) =>
          replies[(params.preData as FieldData).count as string] ?? {},
        [SAVE]: {},
      },
    })
    const { element } = mountComponent(Layout, services, { url: '/pages_third/form/layout?formId=1' })
    await pass()
    const submit = async (count?: string) => {
      // Without a count the form is submitted as it stands, which is how a user simply tries
      // again.
      if (count) await enter(element, 'count', count)
      await tapText('提交')
      return feedback.toast.mock.lastCall?.[0]
    }
    await enter(element, 'count', '4')
    // The amount of 50 still belongs to the count of 4. Saving it with 4000 would record a wrong
    // order, so the save stops when the formula cannot be reached.
    expect(await submit('4000')).toBe('有数据未能算出，请检查网络后重试')
    replies[4000] = { data: { result: 50_000 } }
    // The second tap asks for the amount again although nothing was typed. It is 50000 now, and
    // the form's own rule for large orders applies.
    expect(await submit()).toBe('大单说明不能为空')
    expect(sentTo(SAVE)).toEqual([])
    // Going back to 4 first gives the form a valid amount of 50 again, which must not be saved
    // unnoticed with the count of 5.
    await enter(element, 'count', '4')
    await enter(element, 'count', '5')
    for (const text of told) expect(await submit()).toBe(text)
    // Of the taps above, only the last one may have saved.
    expect(sentTo(SAVE)).toHaveLength(1)
  })

  it('saves the amount of the last count, although that of an earlier one comes later', async () => {
    vi.useFakeTimers()
    const { services, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/:formId': { data: ORDER },
        async '/api/form/expression/result'({ params }) {
          const count = Number((params.preData as FieldData).count)
          // The answer for 4 takes half a second and that for 5 comes at once, so they arrive in
          // the opposite order of the questions.
          await new Promise((resolve) => setTimeout(resolve, count === 4 ? 500 : 0))
          return { data: { result: count * 10 } }
        },
        [SAVE]: {},
      },
    })
    const { element } = mountComponent(Layout, services, { url: '/pages_third/form/layout?formId=1' })
    await pass()
    await enter(element, 'count', '4')
    await enter(element, 'count', '5')
    await tapText('提交')
    await pass(500)
    // The result for 5 is 50. Had the late answer won, it would be 40.
    expect(sentTo(SAVE)[0]?.fieldData).toMatchObject({ count: '5', amount: 50 })
  })

  it('comes back with what was entered, over the record as others have left it', async () => {
    vi.useFakeTimers()
    // Amount and fee share one formula, so one can be left to it while the other is overwritten by
    // hand.
    const product = { useExpression: true, expressionConfig: { id: 'e', referenceKeys: ['price', 'count'] } }
    const record = { note: '原备注', price: 10, count: 2, amount: 20, fee: 20 }
    const { services, pages, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/record/detail': () => ({
          data: formOf([
            sample('text', 'note', { value: record.note }),
            ...(['price', 'count'] as const).map((key) =>
              sample('number', key, { type: 'NUMBER', value: record[key] }),
            ),
            ...(['amount', 'fee'] as const).map((key) =>
              sample('number', key, { type: 'NUMBER', value: record[key], ...product }),
            ),
          ]),
        }),
        '/api/form/expression/result': ({ params }) => {
          const { price, count } = params.preData as typeof record
          return { data: { result: price * count } }
        },
        '/api/form/record/edit': {},
      },
    })
    async function open() {
      const { element } = mountComponent(Layout, services, {
        url: '/pages_third/form/layout?formId=1&recordId=7',
      })
      await pass()
      return element
    }
    const before = await open()
    // An untouched form may be left freely. Only the first entry makes the page hold the user
    // back.
    expect(pages.hold).not.toHaveBeenCalled()
    await enter(before, 'count', '3')
    expect(pages.hold).toHaveBeenCalled()
    // Typed after the formula has set the fee to 30, so 25 is the user's own decision and has to
    // survive the reload.
    await enter(before, 'fee', '25')

    // Changes a field that the user has not touched, just before the page is built anew.
    record.note = '同事的备注'
    await open()
    await tapText('保存')
    // The untouched note is the colleague's, count and fee are as typed, and amount is 10 times 3.
    // Entered numbers are sent as text, the computed one as a number.
    expect(sentTo('/api/form/record/edit')[0]?.fieldData).toEqual({
      note: '同事的备注',
      price: 10,
      count: '3',
      amount: 30,
      fee: '25',
    })
    await open()
    await tapText('保存')
    // The save has ended the draft, so the page starts again from the record, which here still
    // says 2.
    expect(sentTo('/api/form/record/edit')[1]?.fieldData).toMatchObject({ count: 2 })
  })

  // A save carries all fields, also the hidden and the locked ones. If it sent them as they were
  // loaded, it would undo a verdict or a loan that was changed meanwhile.
  it('puts back nothing that others have changed while it was open', async () => {
    vi.useFakeTimers()
    const record = { verdict: '', loan: 200, days: 3 }
    const { services, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/record/detail': () => ({
          data: formOf([
            sample('text', 'verdict', { value: record.verdict, hidden: true }),
            sample('number', 'loan', { value: record.loan, editable: false }),
            sample('number', 'days', { value: record.days }),
          ]),
        }),
        '/api/form/record/edit': {},
      },
    })
    const { element } = mountComponent(Layout, services, {
      url: '/pages_third/form/layout?formId=1&recordId=7',
    })
    await pass()
    await enter(element, 'days', '4')
    // The days are changed on both sides. The user's 4 is kept over the colleague's 5, because the
    // user has typed it.
    Object.assign(record, { verdict: '驳回', loan: 0, days: 5 })
    await tapText('保存')
    expect(sentTo('/api/form/record/edit')).toMatchObject([
      { fieldData: { verdict: '驳回', loan: 0, days: '4' } },
    ])
  })

  it('keeps the record from which it was begun when the phone has dropped the page', async () => {
    vi.useFakeTimers()
    const record = (recordId: string) => ({ recordId, fieldData: {} })
    // The chooser's rows and the records sent differ in shape: a row also holds what is shown, and
    // only its formData is saved.
    const row = (id: string) => [{ ...record(id), value: id, formData: record(id) }] as RelationRow
    const { services, sentTo, windowStorage } = freshServices({
      token: 'test',
      answers: {
        '/api/form/:formId': {
          data: formOf([sample('relation', 'claims', { type: 'ASSOCIATION_FORM', multiply: 1 })]),
        },
        '/api/form/Relate/record/list': { data: { formData: [record('7')] } },
        [SAVE]: {},
      },
    })
    async function open() {
      // The address names the record to begin with, and it does so again at each mount. The second
      // time it must neither replace the choice of two records nor be taken for a change by
      // somebody else.
      const url = '/pages_third/form/layout?formId=1&auto_key=claims&auto_val=7'
      const { element } = mountComponent(Layout, services, { url })
      await pass()
      return element
    }
    const before = await open()
    // Opening the chooser is what leaves the asker in the window storage, without which the choice
    // could not be addressed.
    before.querySelector<HTMLElement>('[data-field=claims] button')?.click()
    const { asker } = windowStorage.get('relation_data') as RelationChooserInput
    chooseAbove('passingRelationData', [row('7'), row('8')], [], asker)
    await pass()
    expect((await open()).textContent).not.toContain('他人')
    await tapText('提交')
    // Record 7 appears once although both the address and the choice name it.
    expect(sentTo(SAVE)).toMatchObject([{ fieldData: { claims: [record('7'), record('8')] } }])
  })

  describe('whose lines a colleague has added to', () => {
    const names = (...all: string[]) => all.map((name) => ({ name }))
    const asked = '他人也修改了“费用明细”，请核对后再保存'

    // Leaves a claim with 高铁 open, to which the user has added 酒店 in a line that is saved in the
    // form but not yet on the server. Tests then change claim.lines as a colleague would, queue
    // replies for the save, or open the page again.
    async function openClaim() {
      vi.useFakeTimers()
      const claim = { lines: names('高铁') }
      const replies: object[] = []
      const { services, feedback, sentTo } = freshServices({
        token: 'test',
        answers: {
          '/api/form/record/detail': () => {
            // The field gets a name of its own, because the question to the user quotes it.
            const form = withRows(claim.lines, [sample('text', 'name')])
            return {
              data: { ...form, fields: form.fields?.map((field) => ({ ...field, name: '费用明细' })) },
            }
          },
          '/api/form/record/edit': () => replies.shift() ?? {},
        },
      })
      async function open() {
        const mounted = mountComponent(Layout, services, {
          url: '/pages_third/form/layout?formId=1&recordId=7',
        })
        await pass()
        return mounted
      }
      const { element } = await open()
      await tapText('新增一行')
      await enter(element, 'name', '酒店')
      // The row.
      await tapText('保存')
      const sent = () =>
        sentTo('/api/form/record/edit').map(({ fieldData }) => (fieldData as FieldData).lines)
      return { claim, replies, open, element, sent, feedback }
    }

    it('shows both lines, and sends them once they were checked', async () => {
      const { claim, element, sent } = await openClaim()
      // The colleague's line is seen only when the form is about to be saved, so it is the save
      // that has to fetch the record and compare.
      claim.lines = names('高铁', '餐费')
      await tapText('保存')
      expect(element.textContent).toContain(asked)
      // Merging alone is not enough: the user must see the merged lines before they are sent, so
      // the first tap stops here.
      expect(sent()).toEqual([])
      await tapText('知道了')
      await tapText('保存')
      // The colleague's line comes before the user's own.
      expect(sent()).toEqual([names('高铁', '餐费', '酒店')])
    })

    it('says so when the phone has dropped the page in between', async () => {
      const { claim, open, sent } = await openClaim()
      // The colleague has also taken 高铁 out. The user has not touched that line, so it must not
      // return with the draft.
      claim.lines = names('餐费')
      const { element } = await open()
      expect(element.textContent).toContain(asked)
      await tapText('知道了')
      await tapText('保存')
      expect(sent()).toEqual([names('餐费', '酒店')])
    })

    it('shows both also after a refusal, which has changed nothing', async () => {
      const { claim, replies, sent } = await openClaim()
      // A refusal with a code is a clear answer: nothing was booked, and the line still counts as
      // unsaved.
      replies.push({ code: 400, msg: '金额过大' })
      await tapText('保存')
      claim.lines = names('高铁', '餐费')
      // The first tap meets the colleague's line and asks, the next closes the question, and only
      // the last sends.
      for (const text of ['保存', '知道了', '保存']) await tapText(text)
      expect(sent()).toEqual([names('高铁', '酒店'), names('高铁', '餐费', '酒店')])
    })

    it.each([
      ['', false],
      [', also when the phone has dropped the page since', true],
    ])('books no line twice that was saved although its answer was lost%s', async (_, isDropped) => {
      const { claim, replies, open, sent } = await openClaim()
      replies.push(new HttpFailure('timeout'))
      await tapText('保存')
      // The server did book the line, and the record now holds it. Taking it for a colleague's
      // line would add the user's own to it and give 酒店 twice.
      claim.lines = names('高铁', '酒店')
      if (isDropped) await open()
      await tapText('保存')
      // Sending the same two lines again is harmless, since an edit replaces the lines of the
      // record.
      expect(sent()).toEqual([names('高铁', '酒店'), names('高铁', '酒店')])
    })
  })

  const file = (id: string) => ({ fileName: id, ext: '.pdf', url: `https://a.cn/${id}` })
  const [old, mine, theirs] = ['1/old', '1/mine', '1/theirs'].map(file)
  // These two addresses differ only after the question mark. Files compared without their query
  // would look the same, and taking one out could not be told from keeping it.
  const [first, second] = ['get?id=1', 'get?id=2'].map(file)

  // The columns are the limit, the files on the record, those the attachment page was opened with,
  // those it gave back, and those expected. In the first row the user added mine to old while a
  // colleague added theirs, so all three stay. With a limit of 1 the user's file takes the place
  // of the other.
  it.each([
    ['what a colleague has added stays', 5, [old, theirs], [old], [old, mine], [old, theirs, mine]],
    ['the only one that it takes is replaced', 1, [theirs], [old], [mine], [mine]],
    ['the very file that was taken out is gone', 5, [first, second], [first, second], [first], [first]],
  ])('of the files of a page that the phone had dropped, %s', async (...row) => {
    const [, maxNum, value, before, attach, papers] = row
    vi.useFakeTimers()
    // This is the field to which the stored files belong. They are already waiting when the form
    // is mounted, as if the attachment page had left them there.
    const field = { formId: 1, recordId: '7', fieldKey: 'papers', page: 1 }
    const { services, sentTo } = freshServices({
      token: 'test',
      stored: { attach_data: { ...field, before, attach, status: 'changed' } },
      answers: {
        '/api/form/record/detail': {
          data: formOf([
            sample('attachments', 'papers', {
              attachmentsConfig: { maxNum },
              value: value as AttachmentItem[],
            }),
          ]),
        },
        '/api/form/upload/secretkey': { data: { papers: 'sign' } },
        '/api/form/record/edit': {},
      },
    })
    mountComponent(Layout, services, { url: '/pages_third/form/layout?formId=1&recordId=7' })
    await pass()
    await tapText('保存')
    // Nothing was tapped but the save, so the files were taken over when the page was shown.
    expect(sentTo('/api/form/record/edit')).toMatchObject([{ fieldData: { papers } }])
  })

  it('saves what was put back to its old value after an answer was lost', async () => {
    vi.useFakeTimers()
    let note = '旧'
    const replies = [new HttpFailure('timeout'), {}]
    const { services, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/record/detail': () => ({ data: formOf([sample('text', 'note', { value: note })]) }),
        '/api/form/record/edit': ({ params }) => {
          // The value is stored before the reply is chosen, so the first save takes effect
          // although its answer never comes.
          note = String((params.fieldData as FieldData).note)
          return replies.shift() ?? {}
        },
      },
    })
    const { element } = mountComponent(Layout, services, {
      url: '/pages_third/form/layout?formId=1&recordId=7',
    })
    await pass()
    for (const text of ['新', '旧']) {
      await enter(element, 'note', text)
      await tapText('保存')
    }
    // 旧 equals what the page had loaded, but the server holds 新 by now. Leaving the second save
    // out as unchanged would keep the wrong text.
    expect([sentTo('/api/form/record/edit').length, note]).toEqual([2, '旧'])
  })

  it('is saved at the second tap where the server breaks down over a formula', async () => {
    vi.useFakeTimers()
    const formula = { useExpression: true, expressionConfig: { id: 'e', referenceKeys: ['count'] } }
    const { services, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/record/detail': {
          data: formOf([
            sample('number', 'count', { value: 2 }),
            sample('number', 'amount', { value: 20, ...formula }),
          ]),
        },
        '/api/form/expression/result': { status: 500, body: '' },
        '/api/form/record/edit': {},
      },
    })
    mountComponent(Layout, services, { url: '/pages_third/form/layout?formId=1&recordId=7' })
    await pass()
    // The value doubles as the number of saves expected after the tap: none after the first, which
    // warns, and one after the second.
    for (const saved of [0, 1]) {
      await tapText('保存')
      expect(sentTo('/api/form/record/edit')).toHaveLength(saved)
    }
  })

  it('closes unasked once what was entered has been taken out again', async () => {
    vi.useFakeTimers()
    const options = [{ name: '加急', value: 'a' }]
    const { services, pages } = freshServices({
      token: 'test',
      answers: {
        '/api/form/:formId': { data: formOf([sample('check', 'marks', { multiply: true, options })]) },
      },
    })
    // Stands for the function that pages.hold gives back and that lets the page go again.
    const isFree = vi.fn()
    pages.hold.mockReturnValue(isFree)
    mountComponent(Layout, services, { url: '/pages_third/form/layout?formId=1' })
    await pass()
    await tapText('加急')
    expect(pages.hold).toHaveBeenCalledOnce()
    expect(isFree).not.toHaveBeenCalled()
    await tapText('加急')
    // The ticked and unticked box equals the untouched one, so an emptied choice must compare
    // equal to the value the form began with.
    expect(isFree).toHaveBeenCalledOnce()
  })

  it('goes on with the row that was being filled, wherever others have moved it', async () => {
    vi.useFakeTimers()
    const rows = (...names: string[]) => names.map((name) => ({ name }))
    // The rows carry no id, so a row can be found again only by what it holds.
    let lines = rows('甲', '乙')
    const { services, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/record/detail': () => ({
          data: withRows(lines, [sample('text', 'name'), sample('text', 'note')]),
        }),
        '/api/form/record/edit': {},
      },
    })
    async function open() {
      const url = '/pages_third/form/layout?formId=1&recordId=7'
      const { element } = mountComponent(Layout, services, { url })
      await pass()
      return element
    }
    const before = await open()
    await tapText('修改')
    await enter(before, 'note', '加急')
    // 乙 moves from the second to the third place. A draft that remembered the place alone would
    // now go to 甲.
    lines = rows('丙', '甲', '乙')
    const after = await open()
    // The row is open again without a tap, with the text that had not been saved even within the
    // form.
    expect(after.querySelector<HTMLInputElement>('[data-field=note] input')?.value).toBe('加急')
    // The row's, then the form's.
    for (const _tap of [1, 2]) await tapText('保存')
    expect(sentTo('/api/form/record/edit')[0]?.fieldData).toMatchObject({
      lines: [{ name: '丙' }, { name: '甲' }, { name: '乙', note: '加急' }],
    })
  })

  // The choice is made for 乙. In the first case 甲 was replaced but 乙 is still there, and in the
  // second 乙 itself has gone, so the choice has to be dropped.
  it.each([
    ['for that row', ['丙', '乙'], '零售'],
    ['for no other, once that row has gone', ['丙', '甲'], ''],
  ])('takes what was chosen for a row %s', async (_, names, trade) => {
    vi.useFakeTimers()
    let lines = [{ name: '甲' }, { name: '乙' }]
    const row = [sample('text', 'name'), sample('cascader', 'trade', { type: 'LAYER_RELATION' })]
    const { services, pages } = freshServices({
      token: 'test',
      answers: {
        '/api/form/record/detail': () => ({
          data: withRows(lines, row),
        }),
      },
    })
    async function open() {
      const mounted = mountComponent(Layout, services, {
        url: '/pages_third/form/layout?formId=1&recordId=7',
      })
      await pass()
      return mounted
    }
    const { page, element, unmount } = await open()
    await tapText('修改')
    element.querySelector<HTMLElement>('[data-field=trade] button')?.click()
    await pass()
    // The asker is in the address of the chooser and is read before the page goes away.
    const { obj = '' } = parseAddress(pages.navigateTo.mock.lastCall?.[0] ?? '').query
    unmount()
    // With its page gone and asleep, nobody can take the choice at once, so it must wait for the
    // page that comes next.
    page.state.awake = false
    chooseAbove('cascaderData', JSON.parse(decodeURIComponent(obj)), [{ label: '零售', value: 1 }])

    lines = names.map((name) => ({ name }))
    const after = await open()
    // If the row was found again, it is open already. Otherwise another row is opened by hand, to
    // see that it has not received the choice.
    if (!after.element.querySelector('[data-field=trade]')) await tapText('修改')
    // An empty field shows its placeholder, which is what is looked for when no choice may arrive.
    expect(after.element.querySelector('[data-field=trade]')?.textContent).toContain(trade || '请输入')
  })

  it('leaves an amount that was worked out for a new row as it is until its count changes', async () => {
    vi.useFakeTimers()
    const number = (key: string, more?: Partial<Sample>) => sample('number', key, { type: 'NUMBER', ...more })
    // With onlyUpdateAtAdded the formula is meant for new rows. The saved amount of 20 differs on
    // purpose from what it would give for a count of 2, which is 30, so an unwanted calculation
    // would be noticed.
    const expressionConfig = { id: 'e', referenceKeys: ['count'], onlyUpdateAtAdded: true }
    const row = [
      number('count'),
      number('amount', { useExpression: true, expressionConfig }),
      sample('text', 'note'),
    ]
    const { services, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/form/record/detail': { data: withRows([{ count: 2, amount: 20 }], row) },
        '/api/form/expression/result': ({ params }) => ({
          data: { result: Number((params.preData as FieldData).count) * 15 },
        }),
        '/api/form/record/edit': {},
      },
    })
    const url = '/pages_third/form/layout?formId=1&recordId=7'
    async function open() {
      const { element } = mountComponent(Layout, services, { url })
      await pass()
      return element
    }
    async function save() {
      // The row, then the form.
      for (const _tap of [1, 2]) await tapText('保存')
      // The latest save counts, because the test saves twice.
      return sentTo('/api/form/record/edit').at(-1)?.fieldData
    }
    const noted = await open()
    await tapText('修改')
    await enter(noted, 'note', '加急')
    // Only the note was changed, so 20 stays although the row was opened and saved.
    expect(await save()).toMatchObject({ lines: [{ amount: 20, note: '加急' }] })

    const counted = await open()
    await tapText('修改')
    await enter(counted, 'count', '3')
    // Reloading in the middle of the row must not lose the fact that its count has changed, or the
    // amount would fall back to 20.
    await open()
    // Three times 15 gives 45, so the changed count does set the formula going.
    expect(await save()).toMatchObject({ lines: [{ count: '3', amount: 45 }] })
  })

  it('works a saved order out anew', async () => {
    const held: FieldData = { price: 12.5, count: 4, amount: 50 }
    // Turns the designed form into a saved record. A field without a held value keeps its default.
    const fields = ORDER.fields?.map((field) => ({
      ...field,
      value: (held[field.key] as number) ?? field.defaultValue,
    }))
    const { fieldData } = await submit({ ...ORDER, fields }, [['count', '8']], '&recordId=7')
    // Here the price is 12.5 in the record itself and is sent as such, unlike in a new order, and
    // 8 times 12.5 replaces the saved 50 with 100.
    expect(fieldData).toMatchObject({ price: 12.5, count: '8', amount: 100 })
  })
})
