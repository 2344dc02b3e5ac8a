/*
 * Plays the stock keeping of a shop as its owner: counting by scanned codes, booking out,
 * transfers to another shop and the change log. Opened pages and sheets stack up in the DOM, so
 * the tests pick the one in front before they press a button whose label occurs twice. What was
 * entered in one step is carried into the next, which makes the order of the steps matter. Where
 * booking once or booking the right lines is at stake, `sentTo` supplies what an endpoint
 * received, because the text on the page would not reveal a second request.
 */
import { type App, expect, test } from './app'
import { press, reads, sentTo, shoot, showCode, swipe, tap } from './hands'

const owner = { company: 'agent', user: 3004 } as const
/**
 * Evaluated anew at every action, so the same call finds another page once something opens or
 * closes on top.
 */
const top = ({ page }: App) => page.locator('[data-route]:not(.covered)').last()

async function scan(app: App, button: string, text: string) {
  await press(app, button)
  await showCode(app, text)
}

/** Opens a goods of the sheet and types the number of its first spec. */
async function enter(app: App, row: number, number: string) {
  // `row` counts from 0. The sheet stays open after the confirmation, so `enter` can be called
  // again for another row.
  await app.page.locator('.sheet-row').nth(row).click()
  await app.page.locator('.spec-table input').first().fill(number)
  await press(app, '确定')
}

test('a scanned count is booked once, and shows in the records and the log', async ({ app }) => {
  await app.open('/pages_sub/goods/inventory_record', owner)
  await press(app, '新建盘点')
  await scan(app, '扫码盘点', 'B300000N1')
  await reads(app, '盘盈：6')
  // This code belongs to another goods than the one being counted, so it is refused. The same code
  // as before adds up instead: 6, then 12.
  await scan(app, '继续扫码', 'P300010N1')
  await reads(app, '请先完成当前商品的盘点')
  await scan(app, '继续扫码', 'B300000N1')
  await reads(app, '盘盈：12')
  // The count field has the focus when the next code arrives. The +12 in the record further down
  // shows that the digits of the code did not end up in the number.
  await app.page.locator('.spec-table input').first().focus()
  await shoot(app, '69300000')
  await press(app, '确定')
  // Both ways out, the browser's history and the button of the page, have to raise the question.
  // Cancelling keeps the count, so the second round starts from the same state.
  for (const goBack of [() => app.page.goBack(), () => press(app, '返回')]) {
    await goBack()
    await reads(app, '本页内容尚未提交')
    await press(app, '取消')
  }
  await tap(app, '已盘(1)')
  await press(app, '提交盘点')
  await press(app, '确认')
  await reads(app, '操作成功！')
  // A click from within the document skips Playwright's checks for visibility and for covering
  // elements, and does nothing if the button is absent.
  await app.page.evaluate(() => document.querySelector<HTMLElement>('.category-frame .btn.main')?.click())
  await top(app).getByText('操作人：').first().waitFor()
  // The list of records that was opened first must be the one that shows again, not a second copy
  // on top of it.
  expect(await app.page.locator('[data-route$=inventory_record]').count()).toBe(1)
  await top(app).getByText('操作人：').first().click()
  await app.page.locator('.spec-table').getByText('+12').waitFor()
  // One request, although the confirmation passed through several dialogs and two attempts to
  // leave.
  expect(await sentTo(app, '/api/stock/count/add')).toHaveLength(1)

  await app.open('/pages_sub/goods/store_record', owner)
  await press(app, '全部时间')
  await press(app, '自定义')
  await press(app, '全部类型')
  await press(app, '盘点调整')
  await press(app, '确定')
  // The array has one element, so the filter must leave a single change in the log, that of the
  // count above.
  await expect
    .poll(() => app.page.locator('.change').allInnerTexts())
    .toEqual([expect.stringContaining('+12')])
})

test('a transfer leaves without what the other shop lacks', async ({ app }) => {
  await app.open('/pages_third/goods/stock_transfer', owner)
  await press(app, '新建调拨')
  await top(app).getByText('陈掌柜的小店', { exact: true }).waitFor()
  await tap(app, '请选择')
  await tap(app, '滨江店')
  await press(app, '确定')
  await press(app, '选择商品')
  // Row 2 is the goods that the other shop lacks, row 0 the one that stays. That is why the sum
  // after the removal is one goods and 3 pieces, and not two goods and 4.
  await enter(app, 2, '1')
  await enter(app, 0, '99999')
  await reads(app, '超出可调拨数量')
  await app.page.locator('.spec-table input').first().fill('3')
  await press(app, '确定')
  await top(app).getByRole('button', { name: '提交' }).click()
  await reads(app, '门店无此商品')
  // Submitting again leads from the notice about the missing goods to the question whether to
  // remove them.
  await top(app).getByRole('button', { name: '提交' }).click()
  await reads(app, '系统将移除调入库存不存在的商品')
  await press(app, '确认')
  await tap(app, '共1款，3 件')
  await press(app, '展开')
  await app.page.locator('.spec-table').getByText('-3').waitFor()
})

test('ticked goods are booked out within their stock, and once', async ({ app }) => {
  const specs = [{ specId: 300000, specName: '标准装', nAvailable: 5 }]
  // Runs before the scripts of the page on each load, so the storage is filled when the app
  // starts. The second goods has no `specs` at all, which the page has to survive.
  await app.page.addInitScript(
    (ticked) => sessionStorage.setItem('velmora:user::inventoryList', JSON.stringify(ticked)),
    [
      { goodsId: 30000, goodsName: '礼盒', specs },
      { goodsId: 30001, goodsName: '没有规格' },
    ],
  )
  await app.open('/pages_sub/goods/inventory_confirm?action=out_stock', owner)
  await press(app, '确认出库')
  await reads(app, '请输入出库数量')
  // Without `first()` a locator must match one element, so this also proves that the goods without
  // specs gets no field.
  await app.page.locator('.spec-table input').fill('99999')
  await press(app, '确认出库')
  await reads(app, '存在规格出库数量大于门店库存数量')
  // 5 equals `nAvailable`: the whole stock may leave, as the limit itself is allowed.
  await app.page.locator('.spec-table input').fill('5')
  // The number field still has the focus, yet the request below must carry 5 and no digits of the
  // code.
  await shoot(app, '69300000')
  // The second click of the pair must not book again; the comparison below fails on a second entry
  // as well as on a line for the goods without specs.
  await app.page.getByRole('button', { name: '确认出库' }).dblclick()
  await reads(app, '已出库')
  expect(await sentTo(app, '/api/stock/batch/update')).toEqual([
    { type: 1, remark: '', items: [{ goodsId: 30000, details: [{ specId: 300000, num: 5 }] }] },
  ])
})

test('each code that is scanned into the search is looked for by itself', async ({ app }) => {
  // The list is also requested without a search. Those requests give an empty array, which
  // `flatMap` drops.
  const sought = async () =>
    (await sentTo(app, '/api/shop/goods/list')).flatMap(({ name_barcode }) => name_barcode ?? [])
  await app.open('/pages_third/goods/inventory?action=in&stockType=local', owner)
  // Each round shoots the last code of its list and expects all that were sought so far. If the
  // second code were appended to the first, the search would be for 6930000069300010 and the poll
  // would fail.
  for (const codes of [['69300000'], ['69300000', '69300010']]) {
    await app.page.getByRole('searchbox').click()
    await shoot(app, `${codes.at(-1)} `)
    await expect.poll(sought).toEqual(codes)
  }
})

test('a line that is swiped away stays out of the transfer, also after another look at the sheet', async ({
  app,
}) => {
  await app.open('/pages_third/goods/stock_transfer_add', owner)
  await reads(app, '陈掌柜的小店')
  await tap(app, '请选择')
  await tap(app, '滨江店')
  await press(app, '确定')
  await press(app, '选择商品')
  await enter(app, 0, '2')
  await enter(app, 0, '3')
  await top(app).getByRole('button', { name: '提交' }).click()
  await reads(app, '共 5 件')
  // A trial click performs the checks but does not click. It returns once the line has stopped
  // moving and is not covered, so the swipe starts on a line at rest.
  await app.page.locator('.transfer-line').first().click({ trial: true })
  // A negative distance drags to the left, which uncovers the delete button. Of the 2 + 3 = 5
  // pieces, 3 remain.
  await swipe(app.page.locator('.transfer-line').first().getByText('规格：'), -120)
  await app.page.getByRole('button', { name: '删除' }).first().click()
  await reads(app, '共 3 件')
  // The sheet has to open with the one goods that is left; if it kept its old choice, submitting
  // it would bring back the deleted line.
  await press(app, '选择商品')
  await reads(app, '已选(1)')
  await top(app).getByRole('button', { name: '提交' }).click()
  // While the sheet is there, its own submit button carries the same label as that of the form.
  await app.page.locator('.category-frame').waitFor({ state: 'detached' })
  await press(app, '提交')
  await reads(app, '调拨出库后本店的库存将减少')
  await press(app, '确认')
  await reads(app, '提交成功')
  expect(await sentTo(app, '/api/stock/transfer/add')).toEqual([
    { toShopId: 3009, items: [{ goodsId: 30001, specs: [{ specId: 300010, num: 3 }] }] },
  ])
})

test("the log's filter reaches the last of the staff after a failure, and keeps its own dates", async ({
  app,
}) => {
  const asked: number[] = []
  await app.page.route('**/api/worker/guide/list*', (route) => {
    const page = Number(new URL(route.request().url()).searchParams.get('page'))
    // `push` returns the new length, so the second request fails, whichever page it asks for.
    if (asked.push(page) === 2) return route.abort()
    const staff = Array.from({ length: 41 }, (_, at) => ({ userId: at + 1, name: `店员${at + 1}` }))
    // 41 people in pages of 20 make 20, 20 and 1, so the last one is reached with page 3.
    const data = staff.slice((page - 1) * 20, page * 20)
    return route.fulfill({ json: { code: 0, data, page: { total: staff.length } } })
  })
  await app.open('/pages_sub/goods/store_record', owner)
  await press(app, '全部时间')
  await press(app, '昨天')
  // Switching from yesterday to a custom range opens fields of their own; the last button of the
  // range is its end date.
  await press(app, '自定义')
  await app.page.locator('.range button').last().click()
  await app.page.getByRole('dialog', { name: '选择日期' }).getByRole('button', { name: /确/ }).click()
  await app.page.getByRole('dialog', { name: '选择日期' }).waitFor({ state: 'hidden' })

  await press(app, '全部员工')
  const options = app.page.locator('.options.staff button')
  // Each round leaves the end of the list and comes back to it, which gives the list a new
  // occasion to load. The frame in between lets the browser render the first position. 42 is the
  // staff of 41 and one more option.
  await expect
    .poll(async () => {
      await options.first().scrollIntoViewIfNeeded()
      await app.page.evaluate(() => new Promise(requestAnimationFrame))
      await options.last().scrollIntoViewIfNeeded()
      return options.count()
    })
    .toBe(42)
  // Page 2 appears twice because its first request was aborted: the failure must neither skip the
  // page nor end the loading.
  expect(asked).toEqual([1, 2, 2, 3])
  await press(app, '店员41')
  await press(app, '确定')
  // The log is also loaded before the filter is confirmed, so the last request counts. The range
  // has to run from the first second of a day to the last second of a day.
  await expect
    .poll(async () => (await sentTo(app, '/api/stock/change_log/list')).at(-1))
    .toMatchObject({
      operatorId: '41',
      startTime: expect.stringMatching(/^\d{4}-\d\d-\d\d 00:00:00$/),
      endTime: expect.stringMatching(/^\d{4}-\d\d-\d\d 23:59:59$/),
    })
})

test('the sheet that failed to load gets its categories back with its goods', async ({ app }) => {
  // Fails the categories and the goods together, so a retry that loaded the goods alone would
  // leave the category text missing.
  await app.page.route(/\/api\/(goods\/category|shop\/goods)\/list/, (route) => route.abort())
  await app.open('/pages_third/goods/inventory', owner)
  await reads(app, '重新加载')
  // Lifts the failure; the retry then reaches the server.
  await app.page.unrouteAll()
  await press(app, '重新加载')
  await reads(app, '法式可颂')
  await reads(app, '伴手礼')
})
