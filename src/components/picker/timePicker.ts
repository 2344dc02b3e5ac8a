import { ref, shallowRef } from 'vue'
import { serverDate } from '@/common/clock'
import { partsOf } from '@/common/method/instant'
import {
  buildTimeWheel,
  chosenRow,
  formatTime,
  moveTo,
  startOf,
  type TimeChoice,
  type TimeColumn,
  type TimeLimit,
  type TimePart,
  type TimeSettings,
} from './timeWheel'

export interface TimeOptions {
  /** True starts now, a time text there; with `timeRange`, the start and the end. */
  time: boolean | string | string[]
  /** Also decides which columns show. */
  timeFormat?: string
  /** Tabs above the wheel; each key is a format. */
  timeTabs?: readonly { key: string; title: string }[]
  timeRange?: boolean
  /** Nothing after today can be chosen. */
  timeLimitNow?: boolean
  /** For the time of a record: the years go back to the last ten, not to the oldest birthday. */
  isRecent?: boolean
  limit?: TimeLimit
  /** Moves the wheel there; in a format of weeks, the week's first and last day. */
  selectTime?: string | readonly string[]
}

const DEFAULT_FORMAT = 'yyyy-MM-dd hh:mm'

/**
 * The state of the time wheel. Its positions and its tab stay from one opening to the next; only
 * `selectTime` moves them.
 */
export function createTimePicker() {
  const wheel = shallowRef<{ columns: TimeColumn[]; choice: TimeChoice }>({ columns: [], choice: {} })
  const format = ref('')
  const tabs = shallowRef<TimeOptions['timeTabs']>([])
  /** The start and the end in range mode, and which of them the wheel sets. */
  const range = shallowRef<string[]>()
  const edited = ref(0)

  let settings: TimeSettings
  let given: TimeOptions['time']

  function turn(choice: TimeChoice) {
    wheel.value = buildTimeWheel(settings, choice)
  }

  function open(options: TimeOptions) {
    const { time, timeFormat = DEFAULT_FORMAT, timeTabs = [], selectTime = '' } = options
    const keys = timeTabs.map(({ key }) => key)
    if (!keys.includes(timeFormat) || !keys.includes(format.value)) format.value = timeFormat
    tabs.value = timeTabs
    given = time
    range.value = options.timeRange && Array.isArray(time) ? [...time] : undefined

    const now = serverDate()
    const [initial] = [time].flat()
    settings = {
      format: format.value,
      start: typeof initial === 'string' && initial ? startOf(initial, now) : partsOf(now),
      untilNow: options.timeLimitNow,
      yearsBack: options.isRecent ? 10 : undefined,
      limit: options.limit,
      now,
    }
    turn(wheel.value.choice)
    const shown = range.value?.[edited.value] || selectTime
    if (selectTime[0]) turn(moveTo(shown, settings, wheel.value.choice))
  }

  /** Writes the wheel's time into the end that is edited. */
  function write() {
    if (range.value) range.value = range.value.with(edited.value, String(text()))
  }

  function pick(part: TimePart, at: number | undefined) {
    turn({ ...wheel.value.choice, [part]: at })
    write()
  }

  function edit(end: number) {
    edited.value = end
    const time = range.value?.[end]
    if (time) turn(moveTo(time, settings, wheel.value.choice))
  }

  function chooseTab(key: string) {
    format.value = key
    settings = { ...settings, format: key }
    if (range.value) range.value = ['', '']
    edited.value = 0
    turn(wheel.value.choice)
  }

  const text = () => formatTime(format.value, wheel.value.columns, wheel.value.choice)

  /** Why the choice can't be taken. */
  function refusal(): string | undefined {
    const { columns, choice } = wheel.value
    const isOutside = columns.some((column) => column.shown && chosenRow(column, choice)?.disabled)
    if (isOutside) return '只能在限制范围内选择'
    const [start, end] = range.value ?? []
    if (start && end && start > end) return '开始时间不能大于结束时间'
  }

  /** The time; in range mode the caller's own pair, filled. */
  function answer() {
    return range.value ? Object.assign(given as string[], range.value) : text()
  }

  return { wheel, format, tabs, range, edited, open, write, pick, edit, chooseTab, refusal, answer }
}
