/*
 * Lets a user keep a library of scripts in named groups, and read and search the company's library
 * next to it. Changes go through own, which starts from the caller's id, so a group or script of
 * someone else is reported as not existing. Lookups give the stored objects themselves, and the
 * endpoints change these in place. The order inside a group's list is the order shown, except that
 * search puts pinned scripts first.
 */
import { type Area, type Call, endpoint, id, optional, Refusal, text } from '../../endpoint'
import { now } from '../../model/clock'
import { nextId } from '../../model/ids'
import { COMPANY, isPinned, libraryOf, NOT_PINNED, newScript, search } from './store'

const match = optional(text())
/**
 * One to six characters without line breaks; with the u flag an emoji of one code point counts
 * once.
 */
const tag_name = text(/^.{1,6}$/u)
/**
 * The fields are optional here so that readForm can refuse a missing one with its own message.
 */
const form = { tag_id: optional(id()), title: optional(text(/^.{1,16}$/u)), text_body: optional(text()) }

const own = (call: Call<unknown>) => libraryOf(call, call.userId)
/**
 * The item must be in the list, since indexOf gives -1 for a missing one and splice would then
 * drop the last entry.
 */
const remove = <T>(list: T[], item: T) => void list.splice(list.indexOf(item), 1)

function findGroup(call: Call<unknown>, tagId: number) {
  const found = own(call).find(({ tag_id }) => tag_id === tagId)
  if (!found) throw new Refusal(404, '分组不存在')
  return found
}

/**
 * Gives the group too, as moving or removing a script needs the list it sits in. An undefined id
 * matches no script and ends in the refusal.
 */
function findScript(call: Call<unknown>, contentId?: number) {
  for (const group of own(call)) {
    const script = group.list.find(({ content_id }) => content_id === contentId)
    if (script) return { group, script }
  }
  throw new Refusal(404, '话术不存在')
}

function checkName(call: Call<{ tag_name: string; tag_id?: number }>) {
  const { tag_name, tag_id } = call.params
  // A group may keep its own name in an update. When a group is created tag_id is undefined, so
  // its name is compared with those of all the user's groups.
  if (own(call).some((group) => group.tag_name === tag_name && group.tag_id !== tag_id))
    throw new Refusal(400, '分组名称已存在')
}

/**
 * Refuses at the first gap, in the order group, title, text, and an empty string counts as a gap.
 * The group is looked up last and must belong to the caller.
 */
function readForm(call: Call<{ tag_id?: number; title?: string; text_body?: string }>) {
  const { tag_id, title, text_body } = call.params
  if (!tag_id) throw new Refusal(400, '请选择分组')
  if (!title) throw new Refusal(400, '请填写话术标题')
  if (!text_body) throw new Refusal(400, '请填写话术内容')
  return { target: findGroup(call, tag_id), words: { title, text_body } }
}

export const endpoints: Area = {
  'GET /api/content/library/company/list': endpoint({
    params: { match },
    answer: (call) => search(libraryOf(call, COMPANY), call.params.match),
  }),
  'GET /api/content/library/user/list': endpoint({
    params: { match },
    answer: (call) => search(own(call), call.params.match),
  }),

  'GET /api/content/library/user/tag/list': endpoint({
    answer: (call) => own(call).map(({ tag_id, tag_name }) => ({ tag_id, tag_name })),
  }),
  'POST /api/content/library/user/tag/save': endpoint({
    params: { tag_name },
    answer(call) {
      checkName(call)
      // A new group goes to the front, while a new script goes to the end of its group.
      own(call).unshift({ tag_id: nextId(call), tag_name: call.params.tag_name, list: [] })
    },
  }),
  'POST /api/content/library/user/tag/update': endpoint({
    params: { tag_name, tag_id: id() },
    answer(call) {
      checkName(call)
      findGroup(call, call.params.tag_id).tag_name = call.params.tag_name
    },
  }),
  'POST /api/content/library/user/tag/delete': endpoint({
    params: { tag_id: id() },
    // The scripts of a group live in its list, so they go with it.
    answer: (call) => remove(own(call), findGroup(call, call.params.tag_id)),
  }),

  'GET /api/content/library/user/content/detail': endpoint({
    params: { content_id: id() },
    answer(call) {
      const { group, script } = findScript(call, call.params.content_id)
      const { content_id, title, text_body } = script
      return { tag_id: group.tag_id, tag_name: group.tag_name, content_id, title, text_body }
    },
  }),
  'POST /api/content/library/user/content/create': endpoint({
    params: form,
    ignored: ['content_id', 'tag_name'],
    answer(call) {
      const { target, words } = readForm(call)
      target.list.push(newScript(call, words))
    },
  }),
  'POST /api/content/library/user/content/update': endpoint({
    params: { ...form, content_id: optional(id()) },
    ignored: ['tag_name'],
    answer(call) {
      const { group, script } = findScript(call, call.params.content_id)
      // Both lookups and the form checks come before the first change, so a refused update leaves
      // the script as it was.
      const { target, words } = readForm(call)
      Object.assign(script, words)
      // Within the same group the script keeps its place. Moved to another it goes to the end of
      // that list, with its id and pinned state unchanged.
      if (target === group) return
      remove(group.list, script)
      target.list.push(script)
    },
  }),
  'POST /api/content/library/user/content/delete': endpoint({
    params: { content_id: id() },
    answer(call) {
      const { group, script } = findScript(call, call.params.content_id)
      remove(group.list, script)
    },
  }),
  'POST /api/content/library/user/content/up': endpoint({
    params: { content_id: id(), tag_id: id() },
    answer(call) {
      const { group, script } = findScript(call, call.params.content_id)
      // The time marks the script as pinned, and the move to the front puts it before those pinned
      // earlier, because search keeps the list order among pinned scripts.
      script.to_top_timestamp = now(call)
      remove(group.list, script)
      group.list.unshift(script)
    },
  }),
  'POST /api/content/library/user/content/cancel_up': endpoint({
    params: { content_id: id(), tag_id: id() },
    answer(call) {
      // The script stays where it is in the list. If c and d lead as pinned in c, d, a, then
      // unpinning c shows d, c, a.
      findScript(call, call.params.content_id).script.to_top_timestamp = NOT_PINNED
    },
  }),
  'POST /api/content/library/user/content/swap': endpoint({
    params: { content_id: id(), target_content_id: id() },
    answer(call) {
      const { group, script } = findScript(call, call.params.content_id)
      const other = findScript(call, call.params.target_content_id)
      // Pinned scripts are shown before the others whatever the list order, so a swap between the
      // two kinds would not give the places asked for.
      if (other.group !== group || isPinned(other.script) !== isPinned(script))
        throw new Refusal(400, '无法移动到该位置')
      const [from, to] = [group.list.indexOf(script), group.list.indexOf(other.script)]
      // Both positions are read before anything changes. Swapping 0 and 2 in a, b, c gives c, b, c
      // and then c, b, a. The new array has to be assigned to the group, since with leaves the old
      // one alone.
      group.list = group.list.with(from, other.script).with(to, script)
    },
  }),
}
