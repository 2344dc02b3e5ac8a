/*
 * Checks for each tenant that no icon repeats within the user's own menus, or within those of a
 * shop's owner. Glyphs are first turned back into names, so an icon given as a character and the
 * same icon given by name count as equal.
 */
import { expect, test } from 'vitest'
import type { MineConfig } from '@/common/api/home'
import icons from '../../../build/icons/icons.txt?raw'
import { tenants } from '..'

const nameOf = (glyph: string) => {
  const code = glyph.codePointAt(0)?.toString(16).toUpperCase()
  return icons.match(new RegExp(`^(\\S+) +\\S+ +${code}$`, 'm'))?.[1]
}

/** The icons of the entries in the user's menus, or in those of a shop's owner. */
function iconsIn({ meBlock = [], meSeller }: MineConfig, menu: 'own' | 'shop') {
  const entries =
    menu === 'own'
      ? meBlock.flatMap(({ list = [] }) => list)
      : (meSeller?.list ?? []).flatMap(({ list = [] }) => list)
  const placed = menu === 'own' ? meBlock.flatMap(({ content }) => content?.position ?? []) : []
  const glyphs = [...entries.map(({ icon }) => icon), ...placed.map(({ iconfont, text }) => iconfont && text)]
  // A glyph with no row in the icon list stays as it is, and missing icons drop out. The arrow
  // 'right' doesn't count, as several card titles may carry it.
  return glyphs
    .flatMap((glyph) => (glyph ? (nameOf(String(glyph)) ?? glyph) : []))
    .filter((name) => name !== 'right')
}

test.for(
  tenants.flatMap(({ code, config }) =>
    (['own', 'shop'] as const).map((menu) => [code, menu, config.mine] as const),
  ),
)('no icon of %s stands for two entries of the menus (%s)', ([, menu, mine = {}]) => {
  const names = iconsIn(mine, menu)
  expect(names.filter((name, at) => names.indexOf(name) < at)).toEqual([])
})
