/*
 * Decides which levels may be chosen for each purpose and lists them. The list route and
 * checkOffered read the same table of rules, so a level that is listed for a caller also passes
 * the check.
 */
import type { AgentLevel, LevelPurpose } from '@/common/api/agent'
import { type Area, type Call, endpoint, oneOf, Refusal } from '../../endpoint'
import { activeDealer } from '../../model/dealers'
import { LEVELS, type Level } from '../../model/levels'

/**
 * Without a level this is 0, below every real level number, so no upgrade would be offered.
 */
const ownLevel = (call: Call<unknown>) => activeDealer(call).agent.level ?? 0

/**
 * A smaller number is a higher level. For a dealer at level 2, upgrade offers 1, open offers 3 and
 * below, and join offers 2 and below. apply_join doesn't look at the caller, who need not be a
 * dealer; it only leaves out level 1.
 */
const OFFERS: Record<LevelPurpose, (level: number, call: Call<unknown>) => boolean> = {
  apply_join: (level) => level > 1,
  upgrade: (level, call) => level < ownLevel(call),
  open: (level, call) => level > ownLevel(call),
  join: (level, call) => level >= ownLevel(call),
}

export function checkOffered(call: Call<unknown>, purpose: LevelPurpose, level: number) {
  if (!OFFERS[purpose](level, call)) throw new Refusal(403, '不能选择该级别')
}

export const toAgentLevel = ({ level, name, conditions }: Level): AgentLevel => ({
  level,
  name,
  conditions: conditions.map(({ id, title, isClosed, needsVoucher }) => ({
    condition_id: id,
    title,
    selectable: !isClosed,
    need_pay_evd: !!needsVoucher,
  })),
})

export const endpoints: Area = {
  'GET /api/agent/level/list': endpoint({
    params: { type: oneOf<LevelPurpose>('apply_join', 'upgrade', 'open', 'join') },
    answer: (call) => LEVELS.filter(({ level }) => OFFERS[call.params.type](level, call)).map(toAgentLevel),
  }),
}
