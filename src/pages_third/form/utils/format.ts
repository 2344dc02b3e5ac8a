import type { AttachmentItem, FormField, LayerPathItem, RecordSet, SummaryConfig } from '@/common/api/form'
import { formatMoney } from '@/common/filters/money'
import { isEmpty } from '@/common/method/form'
import { partsOf, readInstant } from '@/common/method/instant'
import { buZero } from '@/common/method/time'
import { listOf, type Widget } from './widgets'

/** A widget, a cell of a related record, or a row of a list's card. */
type Shown = Pick<Widget, 'type' | 'value' | 'customField'>

/** A longer number, such as a card's, would lose its last digits. */
const canCount = (number: number) => Math.abs(number) <= Number.MAX_SAFE_INTEGER

/** A text as the number that it is; one that is too long stays a text. */
export const exactNumber = (value: unknown) => (canCount(Number(value)) ? Number(value) : value)

/** A number with the separators and decimals of its field. What is no number stays as it is. */
export function formatNumber(value: unknown, { customField: field }: { customField?: FormField }): unknown {
  const scale = field?.restrains?.scale
  const number = Number(value ?? 0)
  if ((!field?.showThousandFlag && scale === undefined) || !canCount(number)) return value
  const decimals = isEmpty(scale) || !(Number(scale) >= 0) ? null : Math.min(Number(scale), 20)
  return formatMoney(number, 1, decimals, ',', field?.showThousandFlag ? 3 : null)
}

export function withUnit(text: unknown, config?: SummaryConfig | null): string {
  const unit = config?.unit ?? ''
  return config?.unitType === 1 ? `${unit}${text}` : `${text}${unit}`
}

const joined = ({ value }: Shown) => (Array.isArray(value) ? value.join(', ') : value)
const firstPicture = ({ value }: Shown) => listOf(value)[0] ?? ''
/** A list names its records itself; a set knows where their titles are. */
function titles({ value }: Shown) {
  const { formData, titleKey = '' } = value as RecordSet
  const all = formData?.map(({ fieldData }) => fieldData?.[titleKey])
  return (all ?? listOf<{ title?: string } | null>(value).map((record) => record?.title)).join(', ')
}

const isObject = (value: unknown): value is object => !!value && typeof value === 'object'

/** Whether a value can be read as it is: no record, layer, file or row. */
export const isPlain = (value: unknown) => ![value].flat().some(isObject)

/** What tells the entries of a list apart. Another table's field may hold any, and isn't told its type. */
const MARKS = {
  label: 'cascader',
  fileName: 'attachments',
  title: 'relation',
  recordId: 'relation',
  formData: 'relation',
}

function shownType({ type, value }: Shown) {
  if (isPlain(value) || (type && type !== 'otherTable')) return type
  const first = [value].flat().find(isObject) ?? {}
  return Object.entries(MARKS).find(([mark]) => mark in first)?.[1] ?? 'subTable'
}

const FORMATS = new Map<string | undefined, (shown: Shown) => unknown>(
  Object.entries({
    number: (shown: Shown) => formatNumber(shown.value, shown),
    check: joined,
    select: joined,
    area: ({ value }: Shown) => listOf(value).join('-'),
    summary: (shown: Shown) => withUnit(formatNumber(shown.value, shown), shown.customField?.summaryConfig),
    image: firstPicture,
    ocr: firstPicture,
    relation: titles,
    autoRelation: titles,
    cascader: ({ value }: Shown) =>
      listOf<LayerPathItem | null>(value)
        .map((level) => level?.label)
        .join('-'),
    subTable: ({ value }: Shown) => `${listOf(value).length}行`,
    attachments({ value }: Shown) {
      const [first, ...more] = listOf<Partial<AttachmentItem>>(value)
      return more.length ? `${more.length + 1}个附件` : `${first?.fileName ?? ''}${first?.ext ?? ''}`
    },
  }),
)

/** The display text of a value as the lists of records hold it; of pictures, the first one's address. */
export function dataFormat(shown: Shown): string {
  if (shown.value === 0) return '0'
  if (isEmpty(shown.value)) return ''
  return String(FORMATS.get(shownType(shown))?.(shown) ?? shown.value)
}

const DATE_PARTS: Record<string, (date: Date) => number> = {
  M: (date) => partsOf(date).month,
  d: (date) => partsOf(date).day,
  h: (date) => partsOf(date).hour,
  H: (date) => partsOf(date).hour,
  m: (date) => partsOf(date).minute,
  s: (date) => partsOf(date).second,
  q: (date) => Math.ceil(partsOf(date).month / 3),
  S: (date) => date.getMilliseconds(),
}

/** A date text in a pattern such as "yyyy-MM-dd hh:mm". Nothing for one that can't be read. */
export function dateFtt(pattern: string, text?: string | null): string {
  const date = new Date(readInstant(text ?? ''))
  if (Number.isNaN(date.getTime())) return ''
  return Object.entries(DATE_PARTS).reduce(
    (written, [letter, read]) =>
      written.replace(new RegExp(`${letter}+`), (run) =>
        run.length > 1 ? buZero(read(date)) : `${read(date)}`,
      ),
    pattern.replace(/y+/, (run) => String(partsOf(date).year).slice(-run.length)),
  )
}

/** The picture that stands for an attachment; without one, `vPicture` draws its default. */
export function getAttachImgUrl(item: Partial<AttachmentItem>, kind?: string): string {
  const address = (kind === 'video' ? item.thumbnail : item.url) ?? ''
  return /^https?:\/\//i.test(address) ? address : ''
}

/** How a time is picked, and what is put behind the picked text. */
export const TIME_PICKS = {
  date: { title: '选择日期', timeFormat: 'yyyy-MM-dd', seconds: '' },
  datetime: { title: '选择日期时间', timeFormat: 'yyyy-MM-dd hh:mm', seconds: ':00' },
  time: { title: '选择时间', timeFormat: 'hh:mm', seconds: ':00' },
} as const
