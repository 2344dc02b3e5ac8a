/*
 * Runs the head's three decisions against plain objects, without a component or a store: which
 * level tag is shown, whether the member code is offered, and which configured head is taken. In
 * the two tables a case spreads its partial change over one base user, so a row holds just what
 * differs from a plain member on the personal tab.
 */
import { describe, expect, it } from 'vitest'
import { canShowMineCode, chooseHead, getLevelTag, type HeadUser } from './head'
import { PERSONAL, SELLER } from './tabs'

const user: HeadUser = {
  companyType: 'social_mall',
  mine: {},
  userInfo: { info: { user_id: 1, level_name: '金卡' }, account: {} },
  level: 3,
  agent: null,
  selleData: null,
  current: PERSONAL,
  isSeller: false,
}
/**
 * The first rule must be passed over. Its path stops at the `info` object because `none` isn't
 * there, and an object never counts as a value to look up.
 */
const tag: { key: string; val: Record<string, string> }[] = [
  { key: 'info.none', val: { 1: 'wrong.png' } },
  { key: 'info.level_name', val: { 金卡: 'gold.png' } },
]

describe('the level tag', () => {
  it.each<[string, Partial<HeadUser>, object | undefined]>([
    ['is off by default', {}, undefined],
    ['names the level', { mine: { meHead: { showLevel: 1 } } }, { text: '金卡' }],
    ['is a picture', { mine: { meHead: { showLevel: 1 }, member: { tag } } }, { img: 'gold.png' }],
    [
      'falls back to the number',
      { companyType: 'commission', userInfo: { info: { user_id: 1 } } },
      { text: '3' },
    ],
    ['is the dealer level', { companyType: 'dealer', agent: { level_name: '总代理' } }, { text: '总代理' }],
    [
      'is the seller level',
      { companyType: 'agent', current: SELLER, selleData: { info: { level: { name: '金牌' } } } },
      { text: '金牌' },
    ],
    ['needs a user', { companyType: 'commission', userInfo: null }, undefined],
  ])('%s', (_, change, shown) => {
    // The spread is shallow, so a changed `userInfo` replaces the whole profile. That is how the
    // fallback case loses its level name and shows the number 3.
    expect(getLevelTag({ ...user, ...change })).toEqual(shown)
  })
})

it.each<[string, Partial<HeadUser>, boolean]>([
  ['the levels of the list', { mine: { agent: { showMineCode: [2, 3] } } }, true],
  ['no other levels', { mine: { agent: { showMineCode: [2] } } }, false],
  ['no visitors', { mine: { agent: { showMineCode: true } }, userInfo: null }, false],
  ['no sellers', { mine: { agent: { showMineCode: true } }, isSeller: true, current: SELLER }, false],
])('shows the member code to %s', (_, change, shown) => {
  expect(canShowMineCode({ ...user, ...change })).toBe(shown)
})

it('takes the first head that fits', () => {
  const [byLevel, byValue, rest] = [{ height: 1 }, { height: 2 }, { height: 3 }]
  const entries = [
    { level: [1], content: byLevel },
    { level: [], show: 'isSeller', showValue: false, content: byValue },
    { content: rest },
  ]
  const choose = (level: number, isSeller: boolean) => chooseHead(entries, level, { isSeller, pnData: {} })
  // Level 1 is in the first list. Level 0 is not, so the second entry compares `isSeller` with
  // false and fits a buyer; a seller falls through to the entry without conditions.
  expect([choose(1, false), choose(0, false), choose(0, true)]).toEqual([byLevel, byValue, rest])
})
