import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { FormDefinition, LinkageCondition } from '@/common/api/form'
import { formOf, OPTIONS, SHOPS, sample, shopsSample } from '../../../tests/support/forms'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices, malformed } from '../../../tests/support/services'
import FormLayout from './layout.vue'

const [DETAIL, SAVE, EDIT, RESULT] = [
  '/api/form/record/detail',
  '/api/form/record/save',
  '/api/form/record/edit',
  '/api/form/expression/result',
] as const

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(form: FormDefinition, query = '', more: Answers = {}) {
  const answer = { data: malformed(form) }
  const answers = {
    '/api/form/:formId': answer,
    [DETAIL]: answer,
    [SAVE]: { msg: '77' },
    [EDIT]: {},
    ...more,
  }
  const phone = freshServices({ answers, token: 't', stored: { attach_data: { status: 'changed' } } })
  const { element } = mountComponent(FormLayout, phone.services, {
    url: `/pages_third/form/layout?formId=1${query}`,
  })
  await pass()
  const input = (key: string) => document.querySelector(`[data-field=${key}] input`) as HTMLInputElement
  return {
    ...phone,
    element,
    input,
    async type(key: string, text: string) {
      input(key).dispatchEvent(new Event('focus'))
      input(key).value = text
      for (const name of ['input', 'blur']) input(key).dispatchEvent(new Event(name))
      await pass()
    },
    async submit() {
      element.querySelector('form')?.dispatchEvent(new Event('submit'))
      await pass(300)
    },
  }
}

test.each<[string, Answers[typeof DETAIL], string]>([
  ['is on its way', () => new Promise(() => {}), '记录加载中，请稍候'],
  ['has failed to load', { code: 500 }, '记录未能加载，无法保存'],
  ['is missing', { data: null }, '记录未能加载，无法保存'],
])('a record that %s is not saved', async (_, answer, said) => {
  const page = await open({}, '&recordId=5', { [DETAIL]: answer })
  await page.submit()
  expect(page.sentTo(EDIT)).toEqual([])
  expect(page.feedback.toast).toHaveBeenLastCalledWith(said, expect.anything())
})

test('a record is saved once, and a prefilled form gives way to its list', async () => {
  const form = formOf([
    shopsSample('select', { value: undefined }),
    sample('check', 'c', { options: OPTIONS, multiply: true }),
  ])
  const page = await open(form, '&where=relation&auto_key=shops&auto_val=r1', {
    '/api/form/Relate/record/list': { data: malformed(SHOPS) },
  })
  const heard = vi.fn()
  page.platform.events.on('refreshRelationData', heard)
  expect(page.kept.has('attach_data')).toBe(false)
  for (const name of ['丙', '甲']) await tapText(name)
  for (let taps = 0; taps < 4; taps++) await page.submit()
  expect(page.sentTo(SAVE)).toEqual([
    { formId: '1', fieldData: { shops: SHOPS.formData?.slice(0, 1), c: ['a', 'c'] } },
  ])
  expect(heard.mock.calls).toEqual([[{ recordId: '77' }]])
  expect(page.platform.pages.redirectTo).toHaveBeenCalledExactlyOnceWith('/pages_third/form/list?id=1')
})

test.each([
  ['', '', 'z'],
  ['', '乙', 'b'],
  ['&auto_key=c&auto_val=b', '', 'b'],
  ['&auto_key=m&auto_val=b', '', 'z'],
])(
  'of a retired option, a prefilled one and a tap on one, the last counts: %s %s',
  async (query, tap, value) => {
    const page = await open(
      formOf([
        sample('check', 'c', { options: OPTIONS, defaultValue: 'z' }),
        sample('select', 'm', { options: OPTIONS, multiply: true }),
      ]),
      query,
    )
    expect(page.element.textContent?.includes('z')).toBe(!query.includes('=c'))
    if (tap) await tapText(tap)
    await page.submit()
    expect(page.sentTo(SAVE)[0]?.fieldData).toEqual({ c: value, m: query.includes('=m') ? ['b'] : '' })
  },
)

test("an error rule's message is shown as text", async () => {
  const rule = {
    ruleItems: [{ type: 6, message: '<b>不行</b>' }],
    filters: [{ key: 'a', dataType: 2, filterType: 7 }],
  }
  const page = await open(formOf([sample('text', 'a')], [rule]))
  await page.submit()
  expect(page.element.textContent).toContain('<b>不行</b>')
  expect(page.sentTo(SAVE)).toEqual([])
})

const withFormula = (onlyUpdateAtAdded = false) =>
  formOf([
    sample('number', 'days', { type: 'NUMBER' }),
    sample('text', 'note'),
    sample('number', 'pay', {
      useExpression: true,
      expressionConfig: { id: 'e', referenceKeys: ['days'], onlyUpdateAtAdded },
    }),
  ])

test('a formula takes its newest answer, and saving waits for it', async () => {
  const page = await open(withFormula(), '', {
    async [RESULT]({ params }) {
      const { days } = params.preData as { days?: number }
      await new Promise((resolve) => setTimeout(resolve, days === 1 ? 900 : 500))
      return { data: { result: days && days * 80 } }
    },
  })
  await page.type('days', '1')
  await page.type('days', '2')
  await page.type('note', '别的')
  await page.submit()
  await pass(1000)
  expect(page.sentTo(RESULT).map(({ preData }) => preData)).toEqual([{}, { days: 1 }, { days: 2 }])
  expect(page.sentTo(SAVE)).toMatchObject([{ fieldData: { days: '2', pay: 160 } }])
  expect(page.input('pay').value).toBe('160')
})

test("a formula in a sub-table's row reads that row, and the row waits for it", async () => {
  const lines = sample('subTable', 'lines', {
    subTableConfigDto: withFormula(),
    value: [{ days: 2, pay: 160 }],
  })
  const page = await open(formOf([lines]), '&recordId=5', {
    async [RESULT]({ params }) {
      await new Promise((resolve) => setTimeout(resolve, 500))
      return { data: { result: Number((params.preData as { days?: number }).days ?? 0) * 80 } }
    },
  })
  await tapText('修改')
  await page.type('days', '3')
  document.querySelector<HTMLElement>('[role=dialog] .btn')?.click()
  await pass(1000)
  await page.submit()
  expect(page.sentTo(EDIT)).toMatchObject([{ fieldData: { lines: [{ days: '3', pay: 240 }] } }])
})

test('a group goes out of sight with its last field', async () => {
  const rule = {
    ruleItems: [{ type: 2, controls: [{ key: 'b' }] }],
    filters: [{ key: 'a', dataType: 2, filterType: 8 }],
  }
  const form = formOf([sample('text', 'a'), sample('text', 'b')], [rule])
  const widgets = form.layout?.widgets ?? []
  widgets.push({ type: 'group', title: '其他', widgets: [{ widgets: widgets.splice(1) }] })
  const page = await open(form)
  const display = () => page.element.querySelector('h3')?.parentElement?.style.display
  expect(display()).toBe('')
  await page.type('a', '有')
  expect(display()).toBe('none')
})

test('what is typed reaches the rules that read it, through hidden fields and over several', async () => {
  const is = (key: string, value: string) => ({ key, dataType: 2, filterType: 3, values: [value] })
  const rule = (type: number, key: string, ...filters: LinkageCondition[]) => ({
    ruleItems: [{ type, controls: [{ key }] }],
    filters,
  })
  const rules = [
    rule(1, 'b', is('a', '1')),
    rule(2, 'c', is('b', 'x'), is('d', 'y')),
    rule(4, 'd', is('a', '2')),
  ]
  const samples = [
    sample('text', 'b', { hidden: true }),
    ...['a', 'c', 'd'].map((key) => sample('text', key)),
  ]
  const page = await open(formOf(samples, rules))
  const shown = () =>
    [...page.element.querySelectorAll('input')].map(
      (input) => input.closest<HTMLElement>('[data-field]')?.dataset.field + (input.disabled ? '-' : ''),
    )
  const steps: [string, string, string[]][] = [
    ['a', '1', ['b', 'a', 'c', 'd']],
    ['b', 'x', ['b', 'a', 'c', 'd']],
    ['d', 'y', ['b', 'a', 'd']],
    ['b', 'z', ['b', 'a', 'c', 'd']],
    ['a', '2', ['a', 'c', 'd-']],
  ]
  for (const [key, text, fields] of steps) {
    await page.type(key, text)
    expect(shown()).toEqual(fields)
  }
})

test('a formula for new records leaves a saved one alone', async () => {
  const page = await open(withFormula(true), '&recordId=5')
  await page.type('days', '1')
  expect(page.sentTo(RESULT)).toEqual([])
})

test('the server shows and hides a field', async () => {
  const rule = {
    ruleItems: [{ type: 1, controls: [{ key: 'why' }] }],
    expressionConfig: { id: 'e', referenceKeys: ['days'] },
  }
  const page = await open(
    formOf([sample('number', 'days', { type: 'NUMBER' }), sample('text', 'why')], [rule]),
    '',
    {
      [RESULT]: ({ params }) => ({
        data: malformed({ result: (params.preData as { days: number }).days !== 0 }),
      }),
    },
  )
  expect(page.input('why')).toBeNull()
  await page.type('days', '8')
  expect(page.input('why')).not.toBeNull()
})

test('a changed field empties the relation that depends on it, also right before saving', async () => {
  const associateConfig = { fieldsToShow: {}, relateRequest: true, relateFields: [{ key: 'city' }] }
  const form = formOf([sample('text', 'city', { value: '杭州' }), shopsSample('select', { associateConfig })])
  const page = await open(form, '&recordId=5', { [EDIT]: { code: 500 } })
  for (const city of ['杭州', ' 宁波 ']) {
    await page.type('city', city)
    await page.submit()
  }
  expect(page.sentTo(EDIT).map(({ fieldData }) => fieldData)).toEqual([
    { city: '杭州', shops: SHOPS.formData },
    { city: '宁波' },
  ])
})

test('a recognised card fills the fields that it names', async () => {
  const fieldMap = { startDate: 'from', endDate: 'to', name: 'name', num: 'gone' }
  const card = sample('ocr', 'card', { widget: { subType: 'idCardBack', fieldMap } })
  const page = await open(
    formOf([
      card,
      sample('date', 'from'),
      sample('date', 'to'),
      sample('text', 'name', { defaultValue: '旧' }),
    ]),
    '',
    {
      '/api/ocr/discern/card': {
        data: { success: 1, startDate: '20240501', endDate: '长期', name: 'FailInRecognition' },
      },
    },
  )
  page.services.store.upload = vi.fn().mockResolvedValue(['card.png'])
  await tapText('添加图片')
  await page.submit()
  expect(page.sentTo('/api/ocr/discern/card')).toEqual([{ url: 'card.png', side: 'back' }])
  expect(page.sentTo(SAVE)[0]?.fieldData).toEqual({
    card: ['card.png'],
    from: '2024-05-01',
    to: '2999-12-31',
    name: '',
  })
})

test('markup is shown, and its source is not edited', async () => {
  const rich = (key: string, value: string) =>
    sample('text', key, { defaultValue: value, widget: { text: 'rich' } })
  const page = await open(formOf([rich('a', '<p>合作</p>'), rich('b', '5 < 6')]))
  const edited = [...page.element.querySelectorAll('textarea')].map(({ value }) => value)
  expect(edited).toEqual(['5 < 6'])
})

test('a field that is not editable says so', async () => {
  const page = await open(
    formOf([sample('check', 'c', { options: OPTIONS, editable: false, defaultValue: 'a' })]),
  )
  await tapText('乙')
  expect(page.feedback.toast).toHaveBeenCalledWith('此字段处于不可编辑状态', { duration: 2000 })
  await page.submit()
  expect(page.sentTo(SAVE)[0]?.fieldData).toEqual({ c: 'a' })
})
