/*
 * Mounts the field editor of a form on its own and plays the page around it, by writing its
 * updates back into the widgets. The first group chooses a value in a sheet or as a page above
 * would, and checks whether the relation field that depends on it is emptied. The others type or
 * paste text as phones deliver it and check which value the field holds or inserts.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { reactive } from 'vue'
import { platform } from '@/platform'
import { parseAddress } from '@/platform/pages'
import { formOf, OPTIONS, type Sample, SHOPS, sample, shopsSample } from '../../../../tests/support/forms'
import { chooseAbove, pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import { RELATION_DATA, type RelationChooserInput } from '../utils/choosers'
import { Layout } from '../utils/layout'
import { handleRelation } from '../utils/relations'
import { getAllItem, type Widget } from '../utils/widgets'
import CommonForm from './commonForm.vue'

beforeEach(() => void vi.useFakeTimers())

/**
 * The chooser hands back rows in this prepared form, not the raw records of SHOPS.
 */
const [east, west] = handleRelation(SHOPS, { fieldsToShow: { name: {} } })

function onShopPage(...rows: (typeof east)[]) {
  // The field leaves its asker in the window storage when it opens the chooser, so this must run
  // after the field was tapped.
  const { asker } = platform.windowStorage.get<RelationChooserInput>(RELATION_DATA) ?? {}
  chooseAbove(
    'passingRelationData',
    rows.filter((row) => row !== undefined),
    [],
    asker,
  )
}

function onLevelPage(label: string, value: number) {
  const [address = ''] = vi.mocked(platform.pages.navigateTo).mock.lastCall ?? []
  // The level chooser gets its asker through the address instead, as encoded JSON in obj.
  const { asker } = JSON.parse(decodeURIComponent(parseAddress(address).query.obj ?? ''))
  chooseAbove('cascaderData', { asker }, [{ label, value }])
}

/**
 * Returns a function so that a table row can name the taps, which are made only once the sheet is
 * open.
 */
const inSheet =
  (...taps: string[]) =>
  async () => {
    for (const text of taps) await tapText(text)
  }

/**
 * Holds the first shop alone, so choosing both shops is a change, and so is choosing the other.
 */
const held = { ...SHOPS, formData: SHOPS.formData?.slice(0, 1) }
const joint = shopsSample('selectJoint', {
  value: held,
  widget: { showType: 'selectJoint', selectJoint: { jointContent: [{ type: 2, value: 'name' }] } },
})
const trade = sample('cascader', 'trade', { value: [{ value: '1', label: '零售' }] })
const time = sample('datetime', 'time', { value: '2026-01-05 08:30:15' })
const level = sample('select', 'level', { options: OPTIONS, multiply: true, value: ['a'] })

// The last column tells whether the dependent visits stay. Equality goes by meaning: the held
// level '1' equals the chosen 1, two shops in reverse order are the same shops, and 08:30:15
// confirmed in the sheet counts as the same minute.
it.each<[string, Sample, () => unknown, boolean]>([
  ['the same shop', shopsSample('select', { value: held }), () => onShopPage(east), true],
  ['another shop', shopsSample('select', { value: held }), () => onShopPage(west), false],
  ['the same shops', shopsSample('table', { multiply: true }), () => onShopPage(west, east), true],
  [
    'one shop more',
    shopsSample('table', { value: held, multiply: true }),
    () => onShopPage(east, west),
    false,
  ],
  ['the same line', joint, inSheet('确认'), true],
  ['no line any more, though it is barred by now', joint, inSheet('东店', '确认'), false],
  ['the same level', trade, () => onLevelPage('零售', 1), true],
  ['another level', trade, () => onLevelPage('零售', 2), false],
  ['the same minute', time, inSheet('确定'), true],
  ['the same option', level, inSheet('确定'), true],
  ['another option', level, inSheet('乙', '确定'), false],
])('choosing %s', async (_, field, choose, keepsVisits) => {
  // The list bars every shop by now. The one already held must still be open to being taken out,
  // as the joint row with 东店 needs.
  const { services } = freshServices({
    token: 'test',
    answers: {
      '/api/form/Relate/record/list': {
        data: { ...SHOPS, formData: SHOPS.formData?.map((record) => ({ ...record, allowSelect: false })) },
      },
    },
  })
  // This makes visits depend on the field under test.
  const relateFields = [{ key: field.key, type: 1 }]
  const visits = shopsSample('table', {
    key: 'visits',
    associateConfig: { relateRequest: true, relateFields },
  })
  const form = formOf([field, { ...visits, widget: { ...visits.widget, field: 'visits' } }])
  // Without reactive, the values written by onUpdate would not reach the mounted editor.
  const allItem = reactive(getAllItem(Layout.handleData(form, { formId: 1, recordId: 7, whereFrom: '' })))
  const { element } = mountComponent(CommonForm, services, {
    props: {
      item: allItem[field.key],
      allItem,
      onUpdate: ({ field: key = '', value }: Widget) => Object.assign(allItem[key] ?? {}, { value }),
    },
  })
  const before = allItem.visits?.value
  ;[...element.querySelectorAll<HTMLElement>('[data-field] button')].at(-1)?.click()
  await pass()
  await choose()
  // An emptied relation field holds an empty string, not an empty list.
  expect(allItem.visits?.value).toEqual(keepsVisits ? before : '')
})

const MOBILE = { pattern: '^1\\d{10}$' }
// Text is tidied only if the whole of it then fits. 1,234.50 元 becomes 1234.50, but 12元5 and 58 68
// stay as typed, since joining them would make up a number. Text fields follow their pattern: 138
// 5757 000 is one digit short and keeps its spaces, and without a pattern nothing is touched.
it.each<[string, Sample['restrains'], string, string]>([
  ['number', {}, '１２，０００.５', '12000.5'],
  ['number', {}, '1,234,567.89', '1234567.89'],
  ['number', {}, '￥1,234.50', '1234.50'],
  ['number', {}, '1,234.50 元', '1234.50'],
  ['number', {}, '约 300', '约 300'],
  ['number', {}, '12元5', '12元5'],
  ['number', {}, '58 68', '58 68'],
  ['number', {}, '6222 0212 3456 7890', '6222021234567890'],
  ['text', MOBILE, '138 5757 0001', '13857570001'],
  ['text', MOBILE, '+86 138-5757-0001', '13857570001'],
  ['text', MOBILE, '138 5757 000', '138 5757 000'],
  ['text', { pattern: '^\\d{17}[\\dX]$' }, '330102 19900307 123X', '33010219900307123X'],
  ['text', { pattern: '^\\d{16}$', limit: true, max: 16 }, '6222 0212 3456 7890', '6222021234567890'],
  ['text', { pattern: '^\\S+$' }, '文三路 9 号', '文三路 9 号'],
  ['text', {}, '138 5757 0001', '138 5757 0001'],
])('a %s with %j that is left as "%s" holds "%s"', async (type, restrains, typed, held) => {
  const form = formOf([sample(type, 'entry', { restrains })])
  const { entry } = reactive(getAllItem(Layout.handleData(form, { formId: 1, whereFrom: '' })))
  const { element } = mountComponent(CommonForm, freshServices().services, {
    props: { item: entry, onUpdate: ({ value }: Widget) => Object.assign(entry ?? {}, { value }) },
  })
  const input = element.querySelector('input') as HTMLInputElement
  // Focus has to come first, so that the field knows what it held before and can tell that it was
  // changed.
  input.dispatchEvent(new Event('focus'))
  // As a phone cuts what is pasted.
  input.value = input.maxLength > 0 ? typed.slice(0, input.maxLength) : typed
  for (const name of ['input', 'blur']) input.dispatchEvent(new Event(name))
  // Nothing is awaited here, so the tidied value must be written during the blur event itself.
  expect(entry?.value).toBe(held)
})

// Of two copied table cells only the first is taken, and a unit is dropped where it is the field's
// own.
it.each([
  ['240\t80', '', '240'],
  ['0.25 kg', 'kg', '0.25'],
])('of a pasted "%s", a number field in "%s" takes %s', (copied, unit, number) => {
  const insert = vi.fn()
  document.execCommand = insert
  // The stub is put on the document as its own property, and removing it keeps it from reaching
  // later tests.
  onTestFinished(() => void Reflect.deleteProperty(document, 'execCommand'))
  const form = formOf([sample('number', 'entry', { unit })])
  const { entry } = getAllItem(Layout.handleData(form, { formId: 1, whereFrom: '' }))
  const { element } = mountComponent(CommonForm, freshServices().services, { props: { item: entry } })
  const clipboardData = { getData: () => copied }
  // A plain event carries no clipboard, so the data is attached by hand.
  const paste = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData })
  element.querySelector('input')?.dispatchEvent(paste)
  expect(insert.mock.lastCall).toEqual(['insertText', false, number])
})
