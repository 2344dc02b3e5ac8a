/*
 * Shared steps for tests that deal with cards and money: made-up card details, the texted code,
 * and a check of the list of flows. Sums are compared as whole fen, which spares the tests the
 * rounding of decimals.
 */
import { expect } from 'vitest'
import { fill, tap } from './hands'
import type { App } from './phone'

export const CARD = { 真实姓名: '林晓晴', 身份证号: '330106199305200021', 银行卡号: '6228480402560001' }

/**
 * Asks for a code and types it. The pattern covers the several endpoints that can send one, and
 * the answer must have code 0 before anything is typed, so a refusal shows up here.
 */
export async function enterCode(app: App) {
  const texted = app.page.waitForResponse(/validcode|verify_code|open_account|quick\/bankcard/)
  await tap(app, '获取验证码')
  expect(await (await texted).json()).toMatchObject({ code: 0 })
  await fill(app, '验证码', '888888')
}

/** A figure as the screen writes it. */
export const toFen = (yuan = '') => Math.round(Number.parseFloat(yuan.replaceAll(',', '')) * 100)

type Flow = [reason: string | undefined, change: number, balance: number]

/** The open list of flows begins with these, in fen. */
export async function expectFlows({ page }: App, ...newest: Flow[]) {
  const read = async () =>
    (await page.getByRole('listitem').filter({ hasText: '余额' }).allInnerTexts()).map((row): Flow => {
      // Takes a row apart into reason, signed change and balance: "提现 … -1,200.50 余额 300.00" gives
      // ['提现', -120050, 30000]. The s flag lets the dot cross the line breaks of innerText. A row
      // of another shape yields undefined and NaN, and fails the comparison.
      const [, reason, change, balance] = /^(\S+).*\s([+-][\d.,]+)\s+余额 (\S+)$/s.exec(row.trim()) ?? []
      return [reason, toFen(change), toFen(balance)]
    })
  await expect.poll(async () => (await read()).slice(0, newest.length)).toEqual(newest)
  const flows = await read()
  // The newest flow comes first, so a balance less its change must be the balance one row further
  // down: 30000 - (-120050) = 150050. The last row has none below it and is left out.
  const balancesBefore = flows.slice(0, -1).map(([, change, balance]) => balance - change)
  expect(balancesBefore, 'each balance follows from the one below').toEqual(
    flows.slice(1).map((flow) => flow[2]),
  )
}
