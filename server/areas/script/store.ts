/*
 * Holds the script libraries of a place, one for each owner, and searches them. A library is made
 * from seed texts when it is first asked for and kept from then on. Callers get the stored groups
 * and change them directly, while search works on copies and adds marked-up texts for the hits.
 */
import type { ScriptGroup } from '@/common/api/script'
import { nextId } from '../../model/ids'
import { escapeText } from '../../webPage'
import { memory, type Place } from '../../world'

export interface Script {
  content_id: number
  title: string
  text_body: string
  /**
   * Holds NOT_PINNED, or the time of pinning. Search only looks at whether it is pinned, not at
   * how late.
   */
  to_top_timestamp: number
}

export interface Group {
  tag_id: number
  tag_name: string
  list: Script[]
}

export const NOT_PINNED = -1
/** Stands for the company among the owners of libraries. */
export const COMPANY = 0

/** The texts by their group and title. */
type Seed = Record<string, Record<string, string>>

const COMPANY_SEED: Seed = {
  欢迎语: {
    新客欢迎: '您好，我是您的专属顾问，很高兴为您服务！有任何问题随时找我。',
    入群欢迎: '欢迎加入会员群！每周三有群内专享优惠，记得关注群公告。',
  },
  售后服务: {
    退换货说明: '签收后7天内可申请退换货：\n1. 打开订单详情\n2. 点击申请售后\n我们会在24小时内处理。',
    物流查询: '您的订单已发出，可在订单详情中查看物流进度。',
  },
}
const OWN_SEED: Seed = {
  日常问候: {
    早安: '早上好！今天店里到了新品，有空来看看呀。',
    生日祝福: '生日快乐！愿您天天开心，生日礼券已放进您的账户。',
    回访: '上次带回去的东西用着还满意吗？',
  },
  活动邀约: {},
}

const libraries = memory(() => new Map<number, Group[]>())

/**
 * The first call for an owner builds the groups and stores them; later calls give the same array,
 * so what callers add or remove stays. Seed groups without texts, such as the second one of a
 * user, start with an empty list.
 */
export function libraryOf(place: Place, owner: number): Group[] {
  const groups =
    libraries(place).get(owner) ??
    Object.entries(owner === COMPANY ? COMPANY_SEED : OWN_SEED).map(([tag_name, texts]) => ({
      tag_id: nextId(place),
      tag_name,
      list: Object.entries(texts).map(([title, text_body]) => newScript(place, { title, text_body })),
    }))
  libraries(place).set(owner, groups)
  return groups
}

export const newScript = (place: Place, words: Pick<Script, 'title' | 'text_body'>): Script => ({
  ...words,
  content_id: nextId(place),
  to_top_timestamp: NOT_PINNED,
})

export const isPinned = ({ to_top_timestamp }: Script) => to_top_timestamp !== NOT_PINNED

/**
 * Gives undefined without a hit, which search uses as its test. The text is split before escaping:
 * escaped first, a search for "amp" would hit inside the "&amp;" that stands for a plain "&".
 * Upper and lower case count as different.
 */
function withHits(text: string, match: string) {
  if (!text.includes(match)) return undefined
  return text
    .split(match)
    .map(escapeText)
    .join(`<span style="color:#e5392b">${escapeText(match)}</span>`)
}

/** A group that is found by its name keeps all its scripts. */
export function search(groups: Group[], match?: string): ScriptGroup[] {
  // toSorted makes a new array, so the stored order stays, and scripts of the same kind keep their
  // order among themselves.
  const ordered = groups.map((group) => ({
    ...group,
    list: group.list.toSorted((a, b) => Number(isPinned(b)) - Number(isPinned(a))),
  }))
  // Also stops an empty search text, which would otherwise split the texts between all their
  // characters.
  if (!match) return ordered
  // Groups without a hit in their name or scripts are left out. In a group found by a script
  // alone, the scripts without a hit are dropped.
  return ordered.flatMap((group) => {
    const active_tag_name = withHits(group.tag_name, match)
    const list = group.list
      .map((script) => ({
        ...script,
        active_title: withHits(script.title, match),
        active_text_body: withHits(script.text_body, match),
      }))
      .filter((script) => active_tag_name || script.active_title || script.active_text_body)
    return active_tag_name || list.length ? [{ ...group, active_tag_name, list }] : []
  })
}
