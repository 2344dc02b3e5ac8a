/*
 * Tests the freight logic without a page: ticking regions, the checks of the bands, and the
 * conversions to the server's numbers and back. The helpers build small inputs from short
 * notation, so that a case fits on one line.
 */
import { expect, test } from 'vitest'
import { checkAmounts } from './amounts'
import { checkStore, toStoreForm, toStoreTerms } from './bands'
import { checkExpress, toExpressForm, toExpressTerms } from './express'
import { RegionChoice } from './regions'

/**
 * The names stay empty, as the cases compare ids.
 */
const region = (d: number, ...cities: number[]) => ({ d, l: '', c: cities.map((d) => ({ d, l: '' })) })
/**
 * Province 10 stands before 9, so the expected "9,10" also shows that the ids are sorted as
 * numbers.
 */
const provinces = [region(10, 11, 12, 13), region(9, 91)]

/**
 * Finds out by the id whether a city or a province is tapped; 0 stands for the tap on all.
 */
function tap(choice: RegionChoice, id: number) {
  for (const province of provinces) {
    const city = province.c.find(({ d }) => d === id)
    if (city) choice.tapCity(province, city)
    if (province.d === id) choice.tapProvince(province)
  }
  if (!id) choice.tapAll(provinces)
}

// After the title come the ids chosen at first, those unavailable, the taps in order, and the ids
// that should result. In "what is taken stays out", 91 is dropped at the start, and the taps on 9
// and 91 do nothing, since the only city of 9 is taken.
test.for<[string, number[], number[], number[], string]>([
  ['all cities become their province', [], [], [11, 12, 13], '10'],
  ['a city leaves a whole province', [10], [], [12], '11,13'],
  ['a province with a taken city is never whole', [], [12], [10], '11,13'],
  ['a partly chosen province is cleared', [11], [], [10], ''],
  ['what is taken stays out', [91, 11], [91], [9, 91], '11'],
  ['all completes a partly chosen province', [11], [], [0], '9,10'],
  ['all clears once every province has something', [11], [91], [0], ''],
])('regions: %s', ([, chosen, unavailable, taps, ids]) => {
  const choice = new RegionChoice(chosen, unavailable)
  for (const id of taps) tap(choice, id)
  expect(choice.toIds().join()).toBe(ids)
})

/**
 * Bands are parted by spaces and written as minimum/maximum/fee; a part left out becomes an empty
 * field, as the fee in "0/3".
 */
const withBands = (text: string) => ({
  name: '同城',
  basePrice: '0.1',
  weight: [],
  distance: text.split(' ').map((band) => {
    const [rangeMin = '', rangeMax = '', fee = ''] = band.split('/')
    return { rangeMin, rangeMax, fee }
  }),
})

test.for([
  ['0/3/5 3.0/10/8', undefined],
  ['0/3/5 4/10/8', '请输入连贯数字的里程'],
  ['3/3/5', '最小里程不能大于等于最大里程'],
  ['0/1.2345/5', '请输入正确的里程数'],
  ['0/3/-1', '请输入正确的金额'],
  ['0/3', '请完善距离附加费字段'],
] as const)('the bands %s', ([bands, message]) => expect(checkStore(withBands(bands))).toBe(message))

test('amounts travel whole, and come back as they were typed', () => {
  // Plain multiplication would turn 1.005 into a fraction just below 1005.
  const form = withBands('0/1.005/19.9')
  const terms = toStoreTerms(form)
  expect(terms).toMatchObject({ basePrice: 10, distance: [{ rangeMin: 0, rangeMax: 1005, fee: 1990 }] })
  expect(toStoreForm(terms)).toEqual(form)

  // The fee of 0 has to come back as "0", not as an empty field.
  const special = [{ region_id: [10], num: 500, carriage: 0, num_added: 1005, carriage_added: 110 }]
  const express = toExpressForm({ type: 'weight', special })
  expect(express.special).toMatchObject([{ num: '0.5', carriage: '0', num_added: '1.005' }])
  expect(toExpressTerms(express).special).toEqual(special)
})

test('each rule of a template is judged by the way of charging in which it is saved', () => {
  const rule = { region_id: [10], num: '0.5', carriage: '5', num_added: '1', carriage_added: '2' }
  // The first rule is valid in both ways, so the message must come from the second, whose 0.5 is a
  // weight but no count of pieces.
  const form = { ...toExpressForm(), name: '江浙沪', special: [{ ...rule, num: '1' }, rule] }
  expect([checkExpress({ ...form, type: 'weight' }), checkExpress({ ...form, type: 'piece' })]).toEqual([
    undefined,
    '请输入整数',
  ])
})

test('the further count is tested as the first is', () => {
  const amounts = { num: '1', carriage: '0', num_added: '1.5', carriage_added: '2' }
  expect([checkAmounts(amounts, 'piece'), checkAmounts(amounts, 'weight')]).toEqual(['请输入整数', undefined])
})
