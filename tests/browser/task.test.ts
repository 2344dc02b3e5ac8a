/*
 * Tests an employee's daily tools: tasks with their calendar, sales scripts, chat groups and the
 * contacts who deleted them. All of them run as the main user of the admin company, and follow a
 * change through to the counts, lists or requests it must show up in.
 */
import { expect, test } from './app'
import { fill, press, reads, sentTo, tap } from './hands'

test('a task that is done changes the progress and the calendar', async ({ app }) => {
  await app.logIn('main', 'admin')
  await app.open('/pages_third/task/index')
  await reads(app, '进度 2/9')
  await tap(app, '生日关怀')
  await press(app, '标记为完成')
  await press(app, '确定')
  await reads(app, '标记为未完成')
  await app.page.goBack()
  // The list beneath must have taken over the change: 2 of 9 has become 3 of 9.
  await reads(app, '进度 3/9')

  await press(app, '日程日历')
  await reads(app, '进度 2/4')
  await app.page.getByRole('checkbox', { name: '完成整理客户标签' }).last().click()
  await reads(app, '标记任务为未完成？')
  await press(app, '确定')
  await reads(app, '进度 1/4')
})

test('a sales script is added to a new group, pinned and found', async ({ app }) => {
  const { page } = app
  await app.logIn('main', 'admin')
  await app.open('/pages_third/reply/index')
  await tap(app, '个人话术')
  // The tap that ends an empty name still reaches what it was meant for.
  await tap(app, '新建分组')
  await tap(app, '日常问候')
  await reads(app, '生日祝福')
  await tap(app, '新建分组')
  await fill(app, '分组名称', ' 催单 ')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '管理分组催单' }).waitFor()
  // The name was typed with spaces around it and must be sent without them.
  expect(await sentTo(app, '/api/content/library/user/tag/save')).toEqual([{ tag_name: '催单' }])

  await press(app, '新建')
  await fill(app, '标题', '付款提醒')
  // The tag must come back as plain text in the search below; taken as markup, it would not be
  // readable there.
  await page.getByPlaceholder('添加话术内容').fill('订单 <b> 还未付款')
  await press(app, '保存')
  // Saving without a group is refused with this message, and what was typed must survive for the
  // second attempt.
  await reads(app, '请选择分组')
  await press(app, '分组 请选择')
  await press(app, '确定')
  await press(app, '保存')
  await page.getByText('新增话术').waitFor({ state: 'hidden' })

  await tap(app, '催单')
  await press(app, '管理付款提醒')
  await tap(app, '置顶')
  await page.getByText('付款提醒').waitFor({ state: 'hidden' })
  // These words occur only in the script's content, not in its title, so the search has to cover
  // both.
  await page.getByRole('searchbox').fill('未付款')
  await page.keyboard.press('Enter')
  await reads(app, '订单 <b> 还未付款')
  await press(app, '管理付款提醒')
  await reads(app, '取消置顶')
})

test('chat groups are searched, and deleted contacts counted by period', async ({ app }) => {
  await app.logIn('main', 'admin')
  await app.open('/pages_third/groupManagement/index')
  await reads(app, '共7个群聊')
  await app.page.getByRole('searchbox').fill('福利')
  await app.page.keyboard.press('Enter')
  await reads(app, '共2个群聊')

  await app.open('/pages_third/wechat_work/delWarning')
  await tap(app, '全部')
  await reads(app, '被删除人数: 10')
  await tap(app, '周可欣')
  await app.page.locator('iframe[src$="deleted.svg"]').waitFor()
})
