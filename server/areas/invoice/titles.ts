import type { InvoiceTitle } from '@/common/api/invoice'
import { type Area, type Call, endpoint, flag, id, Refusal, text } from '../../endpoint'
import { nextId } from '../../model/ids'
import { memory } from '../../world'

export const SAMPLE_TITLE = {
  company: '杭州云杉商贸有限公司',
  identifier: '91330106MA2H3K7X5D',
  email: 'finance@example.com',
}

export const titleRules = {
  company: text(/^.{1,100}$/),
  identifier: text(/^.{1,30}$/),
  email: text(/^.{1,100}$/),
}

const kept = memory(
  ({ companyId }) =>
    new Map<number, InvoiceTitle[]>([[companyId + 1, [{ title_id: 1, ...SAMPLE_TITLE, is_default: 1 }]]]),
)

const titlesOf = (call: Call<unknown>) => kept(call).get(call.userId) ?? []
const allBut = (call: Call<unknown>, title: InvoiceTitle) =>
  titlesOf(call).filter(({ title_id }) => title_id !== title.title_id)

function findTitle(call: Call<{ title_id: number }>) {
  const found = titlesOf(call).find(({ title_id }) => title_id === call.params.title_id)
  if (!found) throw new Refusal(404, '发票抬头不存在')
  return found
}

/** The default stands first, and there is only one. */
function keep(call: Call<unknown>, fields: Omit<InvoiceTitle, 'is_default'> & { is_default: boolean }) {
  const title: InvoiceTitle = { ...fields, is_default: fields.is_default ? 1 : 0 }
  const others = allBut(call, title)
  if (others.some(({ identifier }) => identifier === title.identifier))
    throw new Refusal(1, '该税号的抬头已存在')
  if (title.is_default) for (const other of others) other.is_default = 0
  kept(call).set(call.userId, title.is_default ? [title, ...others] : [...others, title])
}

export const endpoints: Area = {
  'GET /api/invoice/title/list': endpoint({ answer: (call) => titlesOf(call) }),
  'GET /api/invoice/title/detail': endpoint({
    params: { title_id: id() },
    answer: (call) => findTitle(call),
  }),
  'POST /api/invoice/title/add': endpoint({
    params: { ...titleRules, is_default: flag() },
    answer: (call) => keep(call, { ...call.params, title_id: nextId(call) }),
  }),
  'POST /api/invoice/title/update': endpoint({
    params: { ...titleRules, is_default: flag(), title_id: id() },
    answer: (call) => keep(call, { ...findTitle(call), ...call.params }),
  }),
  'POST /api/invoice/title/delete': endpoint({
    params: { title_id: id() },
    answer(call) {
      kept(call).set(call.userId, allBut(call, findTitle(call)))
    },
  }),
}
