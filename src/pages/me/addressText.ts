import type { RegionNode } from '@/common/api/common'
import { familyNames } from './familyNames'

interface AddressParts {
  name: string
  phone: string
  province: string
  city: string
  /** The county. */
  area: string
  detail: string
}

interface Region {
  name: string
  /** The name as people write it, such as "浙江" or "杭州". */
  short: string
  province: string
  city: string
}

interface RegionLists {
  provinces: Region[]
  cities: Region[]
  areas: Region[]
}

/** Where a text names regions: the position, the length and how many levels it names there. */
interface Found {
  at: number
  length: number
  levels: number
  /** One level alone counts only when it is written out. */
  isFull: boolean
  province: string
  city: string
  area: string
}

const PEOPLE =
  '(?:壮族|回族|维吾尔|土家族|苗族|藏族|羌族|彝族|蒙古族|蒙古(?=自治州)|哈尼族|傣族|白族|景颇族|傈僳族|布依族|侗族|朝鲜族|哈萨克|柯尔克孜)'
const ENDING = new RegExp(`(?:省|市|地区|盟|${PEOPLE}*自治[区州]|特别行政区)$`)
const SALUTATION = /先生|小姐|同志|哥哥|姐姐|妹妹|弟弟|妈妈|爸爸|爷爷|奶奶|姑姑|舅舅/
/** What follows it is the name, whatever it looks like. */
const NAME_LABEL = /(?:(?:收货人|收件人|联系人)(?:姓名)?|姓名|名字)(?:\s*[:：]\s*|\s+)/g
const NAME_MARK = '\u0001'
const LABEL =
  /(?:(?:收货|收件|详细|联系|所在)?(?:地址|地区)|(?:收货人|收件人|联系人)?(?:手机|联系|电话)?(?:号码|电话|手机号?|方式))\s*[:：]/g
/** Between the parts of an address. */
const GAP = /^[\s,，、;；|/-]*(?:市辖区)?[\s,，、;；|/-]*/
const PIECES = /[\s,，、;；|。]+/
/** A marketplace lends the receiver a number with an extension, which a second number or a room is not. */
const MOBILE =
  /(^|\D)(?:\+?86[-\s]?)?(1[3-9]\d[-\s]?\d{4}[-\s]?\d{4})(?:\s?[-转]\s?(\d{3,4})(?!-?\d|[号室]))?(?!\d)/
/** A number of Hong Kong, Macao or Taiwan, or one of a fixed line. */
const OTHER_PHONE =
  /(^|[^\d-])(?:\+?(?:852|853|886)[-\s]?)?(\d{4}[-\s]?\d{4}|0?9\d{2}-?\d{3}-?\d{3}|0\d{2,3}-?\d{7,8})(?![\d-])/
const POSTCODE = /(^|[\s,，、;；])\d{6}(?=$|[\s,，、;；])/
const PLACE = /[路街道巷弄号村镇乡苑园楼室栋幢座厦店城府湾庭居阁郡邸墅院馆场寓]$/
const LONGEST_NAME = 3
/** Such a name may be longer by one. */
const DOUBLE_FAMILY_NAME = /^(?:欧阳|司马|上官|诸葛|司徒|东方|皇甫|尉迟|慕容|令狐|公孙|夏侯|端木)/
const WIDE_DIGITS = /[０-９＋]/g

const listsOf = new WeakMap<readonly RegionNode[], RegionLists>()

/** Names serve as the regions' ids. The tree is the same for the whole run, so it is read once. */
function regionLists(tree: readonly RegionNode[]): RegionLists {
  const toRegion = (name: string, province: string, city: string): Region => ({
    name,
    short: name.replace(ENDING, ''),
    province,
    city,
  })
  const known = listsOf.get(tree)
  if (known) return known
  const lists: RegionLists = {
    provinces: tree.map(({ l }) => toRegion(l, l, '')),
    cities: tree.flatMap(({ l, c }) => (c ?? []).map((city) => toRegion(city.l, l, city.l))),
    areas: tree.flatMap(({ l, c }) =>
      (c ?? []).flatMap((city) => (city.c ?? []).map((area) => toRegion(area.l, l, city.l))),
    ),
  }
  listsOf.set(tree, lists)
  return lists
}

/** The region that a text begins with; the longest name counts. */
function readRegion(text: string, regions: readonly Region[], allowShort = true) {
  let best: { region: Region; written: string } | undefined
  for (const region of regions) {
    const written = [region.name, ...(allowShort ? [region.short] : [])].find((name) => text.startsWith(name))
    if (written && written.length > (best?.written.length ?? 0)) best = { region, written }
  }
  return best
}

/** Reads regions from one position on: each level may be missing as long as the next one tells it. */
function readRegions(text: string, at: number, { provinces, cities, areas }: RegionLists): Found | undefined {
  const found: Found = { at, length: 0, levels: 0, isFull: false, province: '', city: '', area: '' }
  let rest = text.slice(at)

  function take(match: ReturnType<typeof readRegion>) {
    if (!match) return
    found.levels++
    found.isFull ||= match.written === match.region.name
    const gap = GAP.exec(rest.slice(match.written.length))?.[0].length ?? 0
    rest = rest.slice(match.written.length + gap)
    return match.region
  }

  /** "吉林市" is the city, not its province in short, and "九龙城区" is not in the city "九龙". */
  function readAbove(regions: readonly Region[], lower: readonly Region[]) {
    const match = readRegion(rest, regions)
    if (!match) return
    const lengthBelow = (from: string) => readRegion(from, lower, false)?.written.length ?? 0
    // Chongqing's counties lie in a city named "县". Elsewhere, and without one of them, a street begins so.
    const isStreet =
      match.written.length === 1 && !(found.province && lengthBelow(rest.slice(1).replace(GAP, '')))
    return isStreet || lengthBelow(rest) > match.written.length ? undefined : match
  }

  found.province = take(readAbove(provinces, [...cities, ...areas]))?.province ?? ''
  const isWithin = ({ province }: Region) => !found.province || province === found.province
  const city = take(readAbove(cities.filter(isWithin), areas.filter(isWithin)))
  if (city) Object.assign(found, { province: city.province, city: city.city })

  // A municipality bears the name of its province, and some of its counties belong to another entry.
  const isCounty = (area: Region) =>
    isWithin(area) && (!city || city.name === city.province || area.city === city.city)
  const candidates = areas.filter((area) => isCounty(area) && rest.startsWith(area.name))
  if (new Set(candidates.map(({ province, city }) => province + city)).size === 1) {
    const area = take(readRegion(rest, candidates, false))
    if (area) Object.assign(found, { province: area.province, city: area.city, area: area.name })
  }
  found.length = text.length - at - rest.length
  return found.levels > 1 || found.isFull ? found : undefined
}

/** The place that names the most regions, and of several the first. */
function findRegions(text: string, all: RegionLists): Found | undefined {
  let best: Found | undefined
  for (let at = 0; at < text.length; at++) {
    const found = readRegions(text, at, all)
    if (found && found.levels > (best?.levels ?? 0)) best = found
  }
  return best
}

/** The candidate when it can be a person's name, else an empty text. */
export function checkName(candidate: string): string {
  if (SALUTATION.test(candidate)) return candidate
  const isName = candidate.length >= 2 && candidate.length <= 4 && familyNames.has(candidate.charAt(0))
  return isName ? candidate : ''
}

const toPieces = (text: string) => text.split(PIECES).filter(Boolean)

/** Takes the phone out of a text. Its extension becomes a code such as "[1234]", which the text may hold, too. */
function takePhone(text: string): { phone: string; code: string; rest: string } {
  const match = MOBILE.exec(text) ?? OTHER_PHONE.exec(text)
  if (!match) return { phone: '', code: '', rest: text }
  const [whole, before = '', number = '', extension] = match
  const code = extension ? `[${extension}]` : ''
  const rest = text.replace(whole, `${before}\n`)
  return { phone: number.replace(/\D/g, ''), code, rest: code ? rest.replaceAll(code, '') : rest }
}

/** Splits a pasted text into the parts of an address. Gives nothing when it holds none. */
export function splitAddressText(text: string, tree: readonly RegionNode[]): AddressParts | undefined {
  const written = text.replace(WIDE_DIGITS, (sign) => sign.normalize('NFKC'))
  const { phone, code, rest } = takePhone(written.replace(NAME_LABEL, `\n${NAME_MARK}`).replace(LABEL, '\n'))
  const plain = rest.replace(POSTCODE, '$1').trim()
  const found = findRegions(plain, regionLists(tree))
  const before = toPieces(plain.slice(0, found?.at ?? 0))
  const after = toPieces(plain.slice(found ? found.at + found.length : 0))

  // What stands behind the regions is rather the place; a name comes last there, and never alone.
  const isShort = (piece: string) => piece.length <= LONGEST_NAME + Number(DOUBLE_FAMILY_NAME.test(piece))
  const canBeName = (piece: string) =>
    SALUTATION.test(piece) || (isShort(piece) && !/\d/.test(piece) && !PLACE.test(piece))
  const trailing = found && after.length === 1 ? [] : after.filter(canBeName).reverse()
  const pieces = [...before, ...after]
  const named =
    pieces.find((piece) => piece.startsWith(NAME_MARK)) ?? [...before, ...trailing].find(checkName) ?? ''
  const name = named.replace(NAME_MARK, '')
  const street = [...before.filter((piece) => PLACE.test(piece)), ...after]
    .filter((piece) => piece !== named)
    .join(' ')
  // A phone's field has no room for the extension.
  const detail = street && street + code

  if (!phone && !found && !name && !detail) return undefined
  const { province = '', city = '', area = '' } = found ?? {}
  return { name, phone, province, city, area, detail }
}
