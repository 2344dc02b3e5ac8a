/*
 * Holds the words, addresses and tag styles with which moves of codes are shown. The tag lookup
 * joins a prefix for the app's purpose to the word of the move.
 */
import type { CodeMove } from '@/common/api/code'
import type { FreeScanMode } from '@/common/api/code/free'
import { pageAddress } from '@/common/method'

export const MODE_NAMES: Record<FreeScanMode, string> = { out: '出货', distribution: '分销', return: '退货' }

/** The storage key through which the chosen agent reaches the scanning page. */
export const CHOSEN_AGENT = 'agent_info'

export const recordAddress = (type: FreeScanMode) => pageAddress('/pages_sub/fake/selfWilledRecord', { type })

const NEUTRAL = { border: true, bgColor: 'var(--paper)', borderColor: 'var(--ink-4)', color: 'var(--ink-3)' }

const TAGS = {
  sell: { word: '订单', look: { type: 'warning' } },
  distribution: { word: '分销', look: { type: 'warning' } },
  out: { word: '销售', look: { type: 'gold' } },
  self: { word: '自用', look: NEUTRAL },
  return: { word: '退货', look: { type: 'danger' } },
  pos: { word: 'pos', look: { type: 'warning' } },
} as const

const PREFIXES: Record<string, string> = { agent: '门店-', dealer: '经销-' }

/** None for a move that we don't know. */
export function moveTag(move?: CodeMove, appPurpose = '') {
  // A missing move passes through as undefined, and so does one without an entry, so callers have
  // to expect no tag.
  const tag = move && TAGS[move]
  // For example, 'sell' with 'agent' reads 门店-订单; any purpose without a prefix leaves the bare
  // word.
  return tag && { text: (PREFIXES[appPurpose] ?? '') + tag.word, look: tag.look }
}
