/*
 * Helpers for the dealer pages: they make an invitation link, fill in an applicant and type a
 * quantity into a line of stock. `lineOf` finds the line that `typeCount` is given.
 */
import type { Locator } from 'playwright-core'
import { choose, fill, press } from './hands'
import type { App } from './phone'

/** The dealer company's main user invites. Gives the link in the poster's code. */
export async function makePoster(app: App, level: string, condition?: string) {
  await app.open('/pages_sub/agent/invite', { company: 'dealer', user: 'main' })
  await choose(app, '选择级别', level)
  if (condition) await choose(app, '加入条件', condition)
  const answer = app.page.waitForResponse(/get_agent_invite_code/)
  await press(app, '生成图片')
  await app.page.getByAltText('邀请海报').waitFor()
  const { invite_code } = (await (await answer).json()).data
  // The inner path is encoded to remain a single parameter beside the code.
  return `/pages/index?invite_code=${invite_code}&url=${encodeURIComponent('/pages_sub/agent/index')}`
}

export async function fillApplicant(app: App, name = '林小雅') {
  await fill(app, '姓名', name)
  await fill(app, '身份证号', '330106199305201228')
  await choose(app, '省市区')
}

export const lineOf = ({ page }: App, text: string | RegExp) =>
  page.locator('.stock-line').filter({ hasText: text, visible: true }).first()

export async function typeCount(line: Locator, count: number) {
  await line.getByLabel('数量').first().fill(String(count))
  // The field is left after typing, so that a change handled on blur takes effect too.
  await line.getByLabel('数量').first().blur()
}
