/*
 * Takes merchants through opening an account, signing, applying for a pay channel and judging
 * finance applications. The long forms are filled step by step, with a deliberate omission or a
 * return on the way, and the request that is finally sent shows whether the earlier entries were
 * kept. `at` builds the addresses, and the helpers find fields and buttons by their visible names.
 * The order of steps matters: a contract is signed only after the account is bound, and the code
 * is asked for before it is typed.
 */
import { expect, test } from './app'
import { closeBy, fill, lookAway, press, reads, sentTo, tap, typePassword, uploadTo } from './hands'

/**
 * The argument may carry a query: 'payment/open?payWay=20' becomes
 * '/pages_third/account/payment/open?payWay=20'.
 */
const at = (page: string) => `/pages_third/account/${page}`
const agent = { company: 'agent', user: 'main' } as const

test('an individual business goes from its licence to the review', async ({ app }) => {
  const { page } = app
  await app.open(at('operation'), { company: 'agent', user: 3004 })
  await tap(app, '立即开户')
  await typePassword(app)
  await tap(app, '个体工商执照')
  await tap(app, '填写资料')
  await closeBy(app, '知道了')
  await uploadTo(app, '上传营业执照')
  await reads(app, '请再次检查填写信息是否准确')
  await closeBy(app, '知道了')
  // Pressed too early on purpose: the region is still missing, and the form has to name it instead
  // of going on.
  await press(app, '下一步')
  await reads(app, '经营地址不能为空')
  await page.getByRole('button', { name: '经营地址' }).click()
  // From the widest region to the narrowest, as each choice opens the next. `exact` keeps a longer
  // text that contains the name from matching, and `last()` takes the latest match in the dialog.
  for (const region of ['浙江省', '杭州市', '西湖区'])
    await page.getByRole('dialog').getByText(region, { exact: true }).last().click()
  await fill(app, '手机号码', '13800138004')
  await fill(app, '联系邮箱', 'shop@velmora.example')
  await press(app, '下一步')

  await closeBy(app, '知道了')
  for (const side of ['上传身份证(头像)', '上传身份证(国徽)']) {
    await uploadTo(app, side)
    await reads(app, '请再次检查填写信息是否准确')
    await closeBy(app, '知道了')
  }
  await press(app, '下一步')

  await fill(app, '真实姓名', '林晓晴')
  // Back one step and forward again. The real name isn't typed a second time, yet the request must
  // contain it.
  await page.goBack()
  await page.getByRole('button', { name: '上传身份证(国徽)' }).waitFor()
  await press(app, '下一步')
  await fill(app, '银行卡号', '6225880137216688')
  await fill(app, '手机号码', '13800138004')
  await reads(app, '招商银行')
  // The bank of an earlier number must not go out with a new one.
  await fill(app, '银行卡号', '622588013721668')
  // The number just typed has 15 digits, one fewer than before, so the bank found for the full 16
  // has to go.
  await expect.poll(() => page.getByText('招商银行').count()).toBe(0)
  await fill(app, '银行卡号', '6225880137216688')
  // Earlier, filling the phone number took the focus out of this field. Nothing is filled after it
  // now, so the test takes the focus away itself.
  await page.getByRole('textbox', { name: '银行卡号' }).blur()
  await reads(app, '招商银行')
  await press(app, '提交')
  await press(app, '继续')
  await reads(app, '开户审核中')

  // Matches a string with at least one character, as the address of an upload isn't known
  // beforehand.
  const picture = expect.stringMatching(/./)
  // `toEqual` takes the whole body, so a second submission or an extra field fails. The shop's
  // name, its registration number and the dates were not typed by the test; they were filled in
  // after the uploads.
  expect(await sentTo(app, '/api/open/account')).toEqual([
    {
      openAccountType: 'retailer',
      unifiedSocialCreditImgUrl: picture,
      retailerName: '杭州市西湖区晓晴食品店',
      retailerRegNumber: '92330106MA2GN7XK4P',
      retailerLicenseIssDate: '20190612',
      retailerLicenseExpiryDate: '',
      retailerFormation: '10',
      retailerProvince: '浙江省',
      retailerCity: '杭州市',
      retailerCounty: '西湖区',
      retailerAddress: '文三路138号1层',
      retailerBusinessScope: '食品销售；日用百货零售',
      managerContactNumber: '13800138004',
      managerEmail: 'shop@velmora.example',
      idCardBackImgUrl: picture,
      idCardFrontImgUrl: picture,
      managerName: '林晓晴',
      managerCredentialNumber: '330106199003074528',
      managerIssDate: '20160418',
      managerExpiryDate: '20360418',
      realName: '林晓晴',
      bankAccountNumber: '6225880137216688',
      bankName: '招商银行',
      bankPhoneNumber: '13800138004',
    },
  ])
})

test('a company binds its account, signs and applies for a pay channel', async ({ app }) => {
  const { page } = app
  await app.open(at('operation'), agent)
  await tap(app, '杭州晴川商贸有限公司')
  await lookAway(app)
  await press(app, '绑定账户')
  await press(app, '确认')
  await reads(app, '当前收款账户')
  await page.getByRole('button', { name: '杭州晴川商贸有限公司' }).click()
  await press(app, '立即签约')
  await press(app, '获取验证码')
  await reads(app, '138-0013-8001')
  // It is read in another app, for which the phone drops this one.
  await page.waitForFunction('Object.keys(sessionStorage).some((key) => key.includes("signing_"))')
  // The stored entry awaited above has to exist before the reload, or there would be nothing to
  // restore the signing from.
  await page.reload()
  await reads(app, '138-0013-8001')
  await fill(app, '验证码', '888888')
  await press(app, '签署合同')
  // The contract is signed on a page inside a frame, whose elements are reached through this
  // locator and not through `page`.
  const provider = page.frameLocator('iframe')
  await provider.getByRole('button', { name: '同意并签署' }).click()
  await provider.getByText('请返回应用查看结果').waitFor()
  await page.getByRole('button', { name: '返回' }).last().click()
  await press(app, '查询签约结果')
  await page.waitForURL(`**${at('operation')}`)
  // The page that lies behind was loaded before the signing, and must not go on offering it.
  await page.goBack()
  await page.getByText('去签约').waitFor({ state: 'detached' })

  await app.open(at('payment/open?payWay=20'))
  await page.getByRole('button', { name: '支付功能' }).click()
  await tap(app, '当面付')
  await closeBy(app, '确定')
  await fill(app, '客服电话', '0571-88886666')
  await press(app, '提交申请')
  await reads(app, '申请中：当面付')
})

test('a finance application is refused with a reason, and another accepted', async ({ app }) => {
  const { page } = app
  // Loads the list anew at each call, so the second decision falls on the application that stands
  // first after the refusal.
  const openFirst = async () => {
    await app.open(at('apply_list?whose=next'), { company: 'dealer', user: 'main' })
    await page.locator('.application').first().click()
  }
  await openFirst()
  await press(app, '拒绝')
  await press(app, '确认')
  await reads(app, '请输入拒绝原因')
  await fill(app, '拒绝原因', '没有收到款')
  await press(app, '确认')
  await reads(app, '已拒绝')

  await openFirst()
  await press(app, '通过')
  await press(app, '确认')
  await reads(app, '已通过')
  // Two entries for three confirmations: the refusal without a reason was held back on the page.
  // The order shows -1 for the refusal and 1 for the approval.
  await expect
    .poll(() => sentTo(app, '/api/apply/audit/reviewer/submit'))
    .toMatchObject([{ type: -1, reason: '没有收到款' }, { type: 1 }])
})
