import { type App, test } from './app'
import { toasted } from './hands'

/** Opens an example on a day, and taps one text after the other without waiting for the other columns. */
async function openPicker(app: App, example: string) {
  const { page } = app
  await page.clock.setFixedTime(new Date('2026-03-20T00:00+08:00'))
  await app.openGallery('vPicker')
  const tap = async (...texts: string[]) => {
    for (const text of texts) {
      const target = page.getByText(text, { exact: true })
      // Disabled rows need a forced click, and that doesn't wait until its target stands still.
      await target.hover()
      await target.click({ force: true })
    }
  }
  await tap(example)
  return tap
}

test('the picker refuses a time outside its limit', async ({ app }) => {
  const tap = await openPicker(app, 'limit')
  await tap('2027年', '2月', '21号', '确定')
  await toasted(app, '只能在限制范围内选择')
  await tap('20号', '确定')
  await toasted(app, 'resolved "2027-02-20"')
})

test('the picker refuses a start after the end', async ({ app }) => {
  const tap = await openPicker(app, 'range')
  await tap('4月', '结束时间', '3月', '确定')
  await toasted(app, '开始时间不能大于结束时间')
  await tap('5月', '确定')
  await toasted(app, 'resolved ["2026-04-20","2026-05-20"]')
})
