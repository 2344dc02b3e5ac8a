// Checked by `npm run types`, never run.
import type { Id, Paging } from '@/common/api'
import { type Area, endpoint, flag, id, listOf, optional, paged, paging, text } from '../../server/endpoint'

declare module '@/common/api' {
  interface Calls {
    'GET /api/typed/rows': {
      params: Paging & { shopId: Id; word?: string }
      data: { name: string; state?: 0 | 1 }[]
    }
    'POST /api/typed/rows': { params: Id[] }
    'POST /api/typed/row': { params: { name: string; note?: string } }
  }
}

const ROWS = 'GET /api/typed/rows'
const shopId = id()
const answer = () => []

export const right: Area[] = [
  {
    [ROWS]: endpoint({
      params: { ...paging, shopId },
      answer: ({ params }) => paged([{ name: '', state: 1 }], params),
    }),
  },
  {
    [ROWS]: endpoint({
      params: { shopId, word: optional(text()) },
      answer: async () => [{ name: '' }],
    }),
  },
  {
    'POST /api/typed/rows': endpoint({
      params: { body: listOf(id()) },
      answer: ({ params }) => void params.body.length,
    }),
    'POST /api/typed/row': endpoint({ params: { name: text() }, ignored: ['note'], answer() {} }),
  },
]

export const wrong: Area[] = [
  // @ts-expect-error: no such call
  { 'GET /api/typed/rosw': endpoint({ answer }) },
  // @ts-expect-error: a needed parameter has no rule
  { [ROWS]: endpoint({ answer }) },
  // @ts-expect-error: a field that is sent would be lost unnoticed
  { 'POST /api/typed/row': endpoint({ params: { name: text() }, answer() {} }) },
  // @ts-expect-error: no such parameter
  { [ROWS]: endpoint({ params: { shopId, wrod: optional(text()) }, answer }) },
  // @ts-expect-error: it may be left out
  { [ROWS]: endpoint({ params: { shopId, word: text() }, answer }) },
  // @ts-expect-error: a rule of another type
  { [ROWS]: endpoint({ params: { shopId: flag() }, answer }) },
  // @ts-expect-error: no answer
  { [ROWS]: endpoint({ params: { shopId }, answer() {} }) },
  // @ts-expect-error: a field is missing
  { [ROWS]: endpoint({ params: { shopId }, answer: () => paged([{}], {}) }) },
  // @ts-expect-error: no such field
  { [ROWS]: endpoint({ params: { shopId }, answer: () => paged([{ name: '', stat: 1 }], {}) }) },
  // @ts-expect-error: it answers with no data
  { 'POST /api/typed/rows': endpoint({ params: { body: listOf(id()) }, answer: () => 1 }) },
]
