/*
 * Checks the country index without a page: sorting into sections, searching, and turning a touch
 * into a letter.
 */
import { expect, it } from 'vitest'
import { findCountries, letterAt, toSections } from './letters'

const country = (countryName: string, isoCode = '') => ({ countryName, isoCode, countryCode: '' })

it('puts every country under the letter that its name begins with', () => {
  const names =
    '阿富汗 秘鲁 朝鲜 德国 俄罗斯 法国 冈比亚 韩国 加拿大 卡塔尔 罗马尼亚 马里 挪威 葡萄牙 日本 苏丹 泰国 瓦努阿图 希腊 牙买加 中国香港'
  // The names are reversed first, so their order in the result is the work of the sorting. None
  // falls under O or Q, and empty sections are left out.
  const sections = toSections(
    names
      .split(' ')
      .reverse()
      .map((name) => country(name)),
  )
  expect(sections.map(({ letter }) => letter).join('')).toBe('ABCDEFGHJKLMNPRSTWXYZ')
  expect(sections.flatMap(({ list }) => list.map(({ countryName }) => countryName)).join(' ')).toBe(names)
})

it('finds names and dialling digits', () => {
  const countries = [country('中国大陆', '86'), country('中国台湾', '886'), country('美国', '1')]
  const find = (text: string) => findCountries(countries, text).map(({ isoCode }) => isoCode)
  // Digits match anywhere, so '86' finds 886 too; an empty text finds all.
  expect([find('86'), find('国大'), find('')]).toEqual([['86', '886'], ['86'], ['86', '886', '1']])
})

// Row B starts at 15 + 18 = 33. Z, the 26th, ends before 15 + 26 * 18 = 483.
it.each([
  [14, undefined],
  [15, 'A'],
  [33, 'B'],
  [482, 'Z'],
  [483, undefined],
])('names the letter %i pixels below the top of the bar', (distance, letter) => {
  expect(letterAt(distance)).toBe(letter)
})
