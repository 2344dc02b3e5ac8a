/*
 * Mounts the library page on made-up services, drives it by the texts on screen, and checks the
 * requests, messages and toasts that come of it. The first test needs no page and asks the menu of
 * a script directly. Each test sets its own answers by path, and several of them mount the page
 * through one helper that hands back the records to check. The clock is fake except in the last
 * test, which goes back to the real one and cuts the connection in the middle of a save.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ScriptItem } from '@/common/api/script'
import { pass, tapText } from '../../../tests/support/hands'
import { createLossyLine, tap, type } from '../../../tests/support/lossyLine'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import Library from './index.vue'
import { menuOf } from './library'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const COMPANY = '/api/content/library/company/list'
const OWN = '/api/content/library/user/list'
/**
 * A timestamp of -1 stands for a script that isn't pinned. Title and text hold markup signs, so
 * that escaping or rendering them anywhere would show.
 */
const script = (content_id: number, to_top_timestamp = -1): ScriptItem => ({
  content_id,
  to_top_timestamp,
  title: '<b>价格</b>',
  text_body: 'a<b',
})
const groups = { data: [{ tag_id: 1, tag_name: '问候', list: [script(1)] }] }

/**
 * The options come after the token, so a test can replace it. The wait lets the first answers
 * arrive before the test goes on.
 */
async function open(options: FreshOptions) {
  const fresh = freshServices({ token: 'token', ...options })
  mountComponent(Library, fresh.services, { url: '/pages_third/reply/index' })
  await pass()
  return fresh
}

test('no move leaves the group, crosses the line below the pinned scripts or passes one that a search leaves out', () => {
  const list = [script(1, 9), script(2, 8), script(3), script(4), script(5)]
  // Lists for each script the moves that its menu shows as disabled; entries without that flag
  // count as open.
  const barred = (isFound: boolean) =>
    list.map((one) =>
      menuOf(list, one, isFound).flatMap((item) => ('disabled' in item && item.disabled ? item.does : [])),
    )
  // Scripts 1 and 2 are pinned, 3 to 5 are not. So 2 can't go down and 3 can't go up, though both
  // have a neighbour there, and only 4 is free both ways.
  expect(barred(false)).toEqual([['up'], ['down'], ['up'], [], ['down']])
  expect(barred(true)).toEqual(list.map(() => ['up', 'down']))
})

test("a group's new name is there until the server has taken it", async () => {
  // The first renaming is refused, the second accepted; once the list is used up, the handler goes
  // on accepting.
  const answers = [{ code: 1, msg: '名称重复' }, {}]
  const { sentTo } = await open({
    answers: {
      [COMPANY]: groups,
      [OWN]: groups,
      '/api/content/library/user/tag/update': () => answers.shift() ?? {},
      '/api/company/stat_type': {},
    },
  })
  // Looked up anew at each use, because the field goes away once the name is taken.
  const input = () => document.querySelector<HTMLInputElement>('.group-name input')
  async function confirm() {
    input()?.form?.dispatchEvent(new Event('submit'))
    await pass(5000)
  }
  await tapText('个人话术')
  await tapText('管理分组问候')
  await tapText('编辑')
  // Setting a value by script fires no event, so the next step sends the "input" that tells the
  // component of it.
  Object.assign(input() ?? {}, { value: '开场白' })
  input()?.dispatchEvent(new Event('input'))
  await confirm()
  expect(sentTo(OWN)).toHaveLength(2)
  // After the refusal the field is still there with the new name, ready for another try.
  expect(input()?.value).toBe('开场白')
  await confirm()
  expect(input()).toBeNull()
})

test('a script is shown and sent as it was written', async () => {
  const { services, feedback } = await open({ answers: { [COMPANY]: groups } })
  const invoke = vi.spyOn(services.wechat, 'invoke')
  await tapText('问候')
  expect(document.body.textContent).toContain('<b>价格</b>')
  await tapText('复制<b>价格</b>')
  // What goes to the chat is the text of the script, with its "<" as written, and not the title.
  expect(invoke).toHaveBeenCalledWith('sendChatMessage', { msgtype: 'text', text: { content: 'a<b' } })
  expect(feedback.toast).toHaveBeenLastCalledWith('已复制')
})

test('a double click sends a script once, to the chat for which the page was signed before', async () => {
  const { services } = freshServices({
    token: 'token',
    config: { isWxwork: true, isWeChat: true },
    answers: { [COMPANY]: groups },
  })
  const prepare = vi.spyOn(services.wechat, 'initJssdk').mockResolvedValue({})
  const invoke = vi.spyOn(services.wechat, 'invoke').mockResolvedValue({})
  mountComponent(Library, services, { url: '/pages_third/reply/index' })
  await pass()
  await tapText('问候')
  // The signing is done by the time the group is open, before a script is tapped.
  expect(prepare).toHaveBeenCalledTimes(1)
  await tapText('复制<b>价格</b>')
  // The second tap comes about 300 ms after the first and is dropped; the third, some 500 ms later
  // still, counts as a new wish and is sent.
  await pass(300)
  await tapText('复制<b>价格</b>')
  expect(invoke).toHaveBeenCalledTimes(1)
  await pass(500)
  await tapText('复制<b>价格</b>')
  expect(invoke).toHaveBeenCalledTimes(2)
})

test('a tab that failed does not hold the other up, and a script needs a group', async () => {
  const { feedback } = await open({ answers: { [COMPANY]: { code: 500 }, [OWN]: { data: [] } } })
  await tapText('个人话术')
  // The toast is checked right after the click with no wait between, so the page has to answer at
  // once.
  document.querySelector<HTMLElement>('header .btn')?.click()
  expect(feedback.toast).toHaveBeenLastCalledWith('请新建分组后，再点击新建话术！')
})

test('a lapsed chat login is dropped, and nothing more is sent without one', async () => {
  const { services, sent } = await open({ config: { isWxwork: true }, answers: { [COMPANY]: { code: -33 } } })
  expect(services.token.token).toBeFalsy()
  // Exactly one request means that the list isn't asked for again after the login is gone.
  expect(sent.filter(({ path }) => path === COMPANY)).toHaveLength(1)
})

test('a new script whose answer is lost stands once, whenever the network is back', async () => {
  // Undoes the fake clock set before each test.
  vi.useRealTimers()
  const { line, http } = createLossyLine('/api/content/library/user/content/create', true)
  const { services, feedback } = freshServices({
    token: 'dev-login',
    config: { header_platform: 'velmora-admin' },
    modules: { http },
  })
  mountComponent(Library, services, { url: '/pages_third/reply/index' })
  await tap('个人话术')
  document.querySelector<HTMLElement>('header .btn')?.click()
  // The groups may not have arrived yet, so the picker is tapped again and again until it offers
  // an option.
  await vi.waitFor(async () => {
    await tap('请选择')
    expect(document.querySelector('[role=option]')).toBeTruthy()
  })
  await tap('确定')
  await type('标题', '月底催款')
  await type('添加话术内容', '货款麻烦安排一下')
  await tap('保存')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenLastCalledWith('网络超时'))
  line.isCut = false
  await tap('保存')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenLastCalledWith('操作成功'))
  // Asks for the list anew instead of reading the page, and counts the title across all groups:
  // two would mean that the repeated save was stored as another script.
  const { data } = await services.$ajax(OWN).promise()
  expect(data?.flatMap(({ list }) => list ?? []).filter(({ title }) => title === '月底催款')).toHaveLength(1)
})
