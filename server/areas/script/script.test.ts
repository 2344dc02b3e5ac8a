// @vitest-environment node
import { expect, test } from 'vitest'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

const OWN = '/api/content/library/user'

/**
 * Opens a new place for each test and reads the ids from the user's seeded first group, in the
 * order shown. firstGroup asks the endpoint on each call, so it also sees later changes.
 */
function library() {
  const seller = { ...openPlace('admin'), userId: 5001 }
  const firstGroup = (match?: string) => callAs(seller, `GET ${OWN}/list`, { match })?.[0]
  const ids = firstGroup()?.list?.map(({ content_id }) => content_id) ?? []
  return { seller, firstGroup, tag_id: firstGroup()?.tag_id ?? 0, ids }
}

test('a pinned script leads its group, and no other changes places with it', () => {
  const { seller, firstGroup, tag_id, ids } = library()
  const [first = 0, second = 0, third = 0] = ids
  const swap = (target_content_id: typeof first) =>
    callAs(seller, `POST ${OWN}/content/swap`, { content_id: first, target_content_id })
  callAs(seller, `POST ${OWN}/content/up`, { content_id: third, tag_id })
  // Pinning has made the order third, first, second; this swap turns it into third, second, first.
  // The refused swap after it must leave that as it is.
  swap(second)
  expect(refusalOf(() => swap(third))).toBe('无法移动到该位置')
  expect(firstGroup()?.list?.map(({ content_id }) => content_id)).toEqual([third, second, first])
})

test('around the hits of a search, what the seller wrote stays text', () => {
  const { seller, firstGroup, tag_id } = library()
  callAs(seller, `POST ${OWN}/content/create`, { tag_id, title: '报价', text_body: '<img><b>' })
  // The search drops scripts without a hit, so the new one is at index 0 although it was added at
  // the end. Its marked text may hold the highlighting span, but neither tag the seller typed.
  expect(firstGroup('<b>')?.list?.[0]?.active_text_body).not.toMatch(/<(img|b)>/)
})

test("a colleague reaches none of a seller's scripts and groups", () => {
  const { seller, tag_id, ids } = library()
  // The colleague is in the same place but has a library of their own, whose scripts and groups
  // got other ids. The refusals are the same as for ids that don't exist.
  const [colleague, content_id = 0] = [{ ...seller, userId: 5004 }, ids[0]]
  expect([
    refusalOf(() => callAs(colleague, `GET ${OWN}/content/detail`, { content_id })),
    refusalOf(() => callAs(colleague, `POST ${OWN}/content/delete`, { content_id })),
    refusalOf(() => callAs(colleague, `POST ${OWN}/tag/delete`, { tag_id })),
  ]).toEqual(['话术不存在', '话术不存在', '分组不存在'])
})
