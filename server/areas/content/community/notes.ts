/*
 * Serves the community's lists, search, recommendations, single notes and deletion. The lists
 * start from visibleNotes, which applies the viewer's rights and the article switch, then narrow
 * the result and turn it into cards. Reading and deleting one note go through findNote instead and
 * check rights themselves. Loading the module also registers how a like finds its note.
 */
import {
  type Area,
  type Call,
  endpoint,
  flag,
  id,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../../../endpoint'
import { likeables, likeCountOf } from '../../../model/likes'
import {
  findNote,
  isVisibleTo,
  NOTE_CATEGORY,
  NOTE_TABS,
  type Note,
  notes,
  topics,
} from '../../../model/notes'
import { deleteQuestion } from '../../question/store'
import { toCard, toDetail } from './records'

const RECOMMENDED = 6
const showArticle = optional(flag())

// A waiting note cannot be liked, not even by its author, who can see it.
likeables.moment = (place, noteId) => {
  const note = findNote(place, noteId)
  if (note.isWaiting) throw new Refusal(1, '笔记正在审核中')
  return note
}

/**
 * Without showArticle the articles are left out, the opposite of the default on a user's home
 * page. The result is a new array, which callers may sort.
 */
export const visibleNotes = (call: Call<{ showArticle?: boolean }>) =>
  notes(call).filter(
    (note) => isVisibleTo(call.userId, note) && (call.params.showArticle || note.type !== 'article'),
  )

function listNotes(
  call: Call<{ showArticle?: boolean; page?: number; num?: number }>,
  isWanted: (note: Note) => boolean,
) {
  // Filtering comes before paging, so pages are cut from the matching cards only.
  const cards = visibleNotes(call)
    .filter(isWanted)
    .map((note) => toCard(call, note))
  return paged(cards, call.params)
}

export const endpoints: Area = {
  'GET /api/moment/note/list': endpoint({
    login: 'optional',
    params: { ...paging, showArticle, tabId: optional(id()) },
    answer(call) {
      // The first tab gathers the others.
      const { tabId = NOTE_TABS[0]?.id } = call.params
      // Without a tabId, or with the first tab's, every visible note passes; any other id must
      // equal the note's own.
      return listNotes(call, (note) => tabId === NOTE_TABS[0]?.id || note.tabId === tabId)
    },
  }),
  'GET /api/moment/home/random': endpoint({
    login: 'optional',
    params: { ...paging, showArticle, contentIds: optional(text(/^\d+(,\d+)*$/)) },
    // '901,905' keeps those two notes, in the order of the note list and not of the ids. Without
    // contentIds every visible note passes.
    answer: (call) =>
      listNotes(call, ({ id }) => call.params.contentIds?.split(',').includes(String(id)) ?? true),
  }),
  'GET /api/moment/search': endpoint({
    login: 'optional',
    params: {
      ...paging,
      showArticle,
      type: oneOf(NOTE_CATEGORY),
      title: optional(text()),
      topic: optional(text()),
    },
    answer(call) {
      const { title = '', topic } = call.params
      const named = topics(call).find((known) => known.title === topic)
      // A topic takes precedence and the title is then ignored. The topic's title must match
      // exactly, and an unknown one finds nothing rather than everything.
      const isFound = (note: Note) =>
        topic ? !!named && note.topicId === named.id : `${note.title} ${note.textBody ?? ''}`.includes(title)
      return listNotes(call, (note) => !note.isWaiting && isFound(note))
    },
  }),
  'GET /api/moment/note/recommend': endpoint({
    login: 'optional',
    params: { showArticle },
    answer: (call) =>
      visibleNotes(call)
        .filter(({ isWaiting }) => !isWaiting)
        .sort((a, b) => likeCountOf(b) - likeCountOf(a))
        .slice(0, RECOMMENDED)
        .map((note) => toCard(call, note)),
  }),
  'GET /api/moment/note/detail': endpoint({
    login: 'optional',
    params: { id: id() },
    answer(call) {
      const note = findNote(call, call.params.id)
      // A note hidden from the viewer is reported as nonexistent, not as forbidden.
      if (!isVisibleTo(call.userId, note)) throw new Refusal(404, '笔记不存在')
      return toDetail(call, note)
    },
  }),
  'POST /api/moment/note/delete': endpoint({
    params: { id: id(), type: optional(oneOf('question')) },
    answer(call) {
      // With type 'question' the id belongs to the question store, so it must not be looked up
      // among the notes.
      if (call.params.type) return deleteQuestion(call, call.params.id)
      const note = findNote(call, call.params.id)
      if (note.authorId !== call.userId) throw new Refusal(403, '只能删除自己的笔记')
      // Changes the stored list in place. It relies on findNote returning the very object in that
      // list: for a copy indexOf would give -1, and splice would then remove the last note.
      notes(call).splice(notes(call).indexOf(note), 1)
    },
  }),
}
