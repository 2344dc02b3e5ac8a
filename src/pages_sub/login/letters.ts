import type { CountryCodeItem } from '@/common/api/account'

export const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

/** The first character of each letter in the order of the Chinese dictionary; none begins with I, U or V. */
const FIRSTS = Object.entries({
  A: '阿',
  B: '八',
  C: '嚓',
  D: '哒',
  E: '妸',
  F: '发',
  G: '旮',
  H: '哈',
  J: '讥',
  K: '咔',
  L: '垃',
  M: '妈',
  N: '拏',
  O: '噢',
  P: '妑',
  Q: '七',
  R: '呥',
  S: '仨',
  T: '他',
  W: '屲',
  X: '夕',
  Y: '丫',
  Z: '帀',
})
/** Peru is the one country whose first character has another sound there. */
const PERU = '秘鲁'

const { compare } = new Intl.Collator('zh-CN')

function letterOf(name: string): string {
  if (name.startsWith(PERU)) return 'B'
  const latin = name.charAt(0).toUpperCase()
  if (LETTERS.includes(latin)) return latin
  return FIRSTS.findLast(([, first]) => compare(first, name) <= 0)?.[0] ?? 'A'
}

interface Section {
  letter: string
  list: CountryCodeItem[]
}

/** The countries under the letters that their names begin with. */
export function toSections(countries: readonly CountryCodeItem[]): Section[] {
  const sections = LETTERS.map((letter): Section => ({ letter, list: [] }))
  const sorted = [...countries].sort((one, other) => compare(one.countryName, other.countryName))
  for (const country of sorted) sections[LETTERS.indexOf(letterOf(country.countryName))]?.list.push(country)
  return sections.filter(({ list }) => list.length)
}

export const findCountries = (countries: readonly CountryCodeItem[], text: string) =>
  countries.filter(({ countryName, isoCode }) => `${countryName}${isoCode}`.includes(text))

const BAR_PADDING = 15
const ROW_HEIGHT = 18

/** The letter at a distance, in pixels, from the top of the index bar. */
export const letterAt = (distance: number): string | undefined =>
  LETTERS[Math.floor((distance - BAR_PADDING) / ROW_HEIGHT)]
