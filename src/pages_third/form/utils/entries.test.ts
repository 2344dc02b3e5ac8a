/*
 * Checks how a list changed by the user is merged with what others have made of it meanwhile.
 * Lists are written as letters, one per entry, and builders turn these into rows, addresses, files
 * or related records. For each case meet draws the field as it was before, as entered and as it is
 * now, runs putBackBeside, and reads the letters back together with whether the list was reported
 * as shared.
 */
import { expect, it } from 'vitest'
import { formOf, type Sample, sample } from '../../../../tests/support/forms'
import { putBackBeside } from './entries'
import { Layout } from './layout'
import { cellsOf } from './widgets'

/** A list of parts, each named by a letter, as one answer of the server has it. */
type ListOf = (letters: string, answer?: string) => unknown

const lines: ListOf = (letters) => [...letters].map((name) => ({ name, tax: '' }))
/**
 * The answer is part of the address, so the same picture differs as text between two answers and
 * can't be matched by its raw value.
 */
const photos: ListOf = (letters, answer) =>
  [...letters].map((name) => `https://a.cn/1/${name}?sign=${answer}`)
const files: ListOf = (letters, answer) =>
  [...letters].map((name) => ({ fileName: name, ext: '.pdf', url: `https://a.cn/1/${name}?sign=${answer}` }))
const visits: ListOf = (letters) => ({
  titleKey: 'name',
  formTitle: [{ key: 'name', name: '主题', type: 'text' }],
  formData: [...letters].map((name) => ({ recordId: name, fieldData: { name } })),
})

const LINES = sample('subTable', 'list', {
  type: 'SUB_TABLE',
  subTableConfigDto: formOf([sample('text', 'name'), sample('number', 'tax')]),
})
const PHOTOS = sample('image', 'list', { type: 'PHOTO' })
const FILES = sample('attachments', 'list', { type: 'ATTACHMENT' })
const VISITS = sample('relation', 'list', {
  type: 'ASSOCIATION_FORM',
  multiply: true,
  associateConfig: { fieldsToShow: { name: {} } },
})
const CARDS: Sample = { ...VISITS, widget: { ...VISITS.widget, showType: 'table' } }

/**
 * Ignoring case lets the pattern find fileName as well as name, and capitals such as B. Only one
 * of the two groups matches; join writes the other as nothing.
 */
const lettersOf = (value: unknown) =>
  (value as unknown[])
    .map((part) => /name":"([a-z])|\/1\/(.)/i.exec(JSON.stringify(part))?.slice(1).join(''))
    .join('')

function meet(field: Sample, listed: ListOf, [before, mine, now]: (string | undefined)[]) {
  function draw(letters = '', answer = 'old') {
    const form = formOf([{ ...field, value: listed(letters, answer) as Sample['value'] }])
    return cellsOf(Layout.handleData(form, { formId: 1, isEdit: true, whereFrom: '' }).flat())
  }
  const widgets = draw(now, 'new')
  // Without a known earlier value the key is left out, so the field counts as left alone and the
  // entered list stands unmerged.
  const held = before === undefined ? {} : { list: draw(before)[0]?.value }
  const shared = putBackBeside(widgets, { list: draw(mine)[0]?.value }, held)
  // The merged list is written into the widget itself, so its letters are read after putBackBeside
  // has run.
  return [shared.length === 1, lettersOf(widgets[0]?.value)]
}

// Entries are matched one for one. For aa, a, aab one a was taken out here, so a single a leaves
// aab and ab remains. A corrected line counts as one removed and one added: ab, aB, abc loses b
// and gains B at the end, giving acB.
it.each([
  ['others have added a line, too', ['ab', 'abc', 'abd'], [true, 'abdc']],
  ['others have taken a line out', ['ab', 'abc', 'b'], [true, 'bc']],
  ['a line was taken out here', ['ab', 'b', 'abc'], [true, 'bc']],
  ['a line was corrected here', ['ab', 'aB', 'abc'], [true, 'acB']],
  ['others have added the same line', ['a', 'ab', 'ab'], [true, 'abb']],
  ['a second one like the first was added here', ['a', 'aa', 'ab'], [true, 'aba']],
  ['one of two equal lines was taken out here', ['aa', 'a', 'aab'], [true, 'ab']],
  ['nobody else has touched the list', ['ab', 'bc', 'ab'], [false, 'bc']],
  ['it was sent, and may have been saved', [undefined, 'abc', 'ab'], [false, 'abc']],
])('where %s, a list of %j shows %j', (_, lists, shown) => {
  expect(meet(LINES, lines, lists)).toEqual(shown)
})

// Fields limited to one entry, be it by multiply, max or maxNum, are replaced as a whole and keep
// abc.
it.each([
  ['pictures', PHOTOS, photos, [true, 'abdc']],
  ['files', FILES, files, [true, 'abdc']],
  ['related records', VISITS, visits, [true, 'abdc']],
  ['cards of related records', CARDS, visits, [true, 'abdc']],
  ['a single related record', { ...VISITS, multiply: false }, visits, [false, 'abc']],
  ['a single picture', { ...PHOTOS, restrains: { limit: true, max: 1 } }, photos, [false, 'abc']],
  ['a single file', { ...FILES, attachmentsConfig: { maxNum: 1 } }, files, [false, 'abc']],
  ['what a formula fills', { ...LINES, useExpression: true }, lines, [false, 'abc']],
])('of %s, whose addresses are signed anew, shows %j', (_, field, listed, shown) => {
  expect(meet(field, listed, ['ab', 'abc', 'abd'])).toEqual(shown)
})
