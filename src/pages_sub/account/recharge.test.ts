/*
 * Tests to whom the recharge page moves money, and what it still knows after a reload or a return.
 * The forother of each address selects the action, and the fake services supply the member, the
 * profile and the balance. Reloads are played by a second mount, and leaving and returning by
 * emitting onHide and onShow.
 */
import { expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Recharge from './recharge.vue'

/**
 * Here forother=2 credits a member, so the page needs one besides the pool.
 */
const url = '/pages_sub/account/recharge?type=0&forother=2&policy_id=501&ct=%E4%B8%AA'
const answers = { '/api/policy/bank/account_info': { data: {} } }

test('the member who gets the money is still there after a reload', async () => {
  const { services, windowStorage } = freshServices({ token: 't', answers })
  services.warehouse.setMember({ user_id: 2005, name: '周晓彤' })
  const first = mountComponent(Recharge, services, { url })
  await vi.waitFor(() => expect(first.element.textContent).toContain('周晓彤'))

  // Only the window storage is carried over; a member held just in memory would be lost here.
  const reloaded = freshServices({ token: 't', answers, modules: { windowStorage } })
  const { element } = mountComponent(Recharge, reloaded.services, { url })
  await vi.waitFor(() => expect(element.textContent).toContain('周晓彤'))
})

test('whoever comes without a member chooses one, and comes back to the same account', async () => {
  const { services, pages } = freshServices({ token: 't', answers })
  const { element } = mountComponent(Recharge, services, { url })
  tapIn(element, '请选择')
  await vi.waitFor(() => expect(pages.redirectTo).toHaveBeenCalledOnce())
  // The action comes back as sub=2, and ct has to be encoded again for the new address.
  expect(pages.redirectTo.mock.lastCall?.[0]).toContain('/choose_sub?type=0&sub=2&ct=%E4%B8%AA&policy_id=501')
})

test('an application shows after a reload to whom the money was paid', async () => {
  const named = { frontFieldName: '收款账户', fieldName: 'receiptAccountId', frontType: 'option' }
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/page/extends/applyFields': { data: { pageExtFieldVoList: [named], applyRechage: 2 } },
      '/api/apply/audit/apply/receipt/list': { data: [{ id: 4, bankName: '招商银行' }] },
    },
  })
  const open = () =>
    mountComponent(Recharge, services, { url: '/pages_sub/account/recharge?type=0&forother=12' }).element
  const form = open()
  await vi.waitFor(() => expect(form.textContent).toContain('收款账户'))
  tapIn(form, '请选择')
  await vi.waitFor(() => expect(document.body.textContent).toContain('招商银行'))
  tapIn(document.body, '确定')
  const shows = (element: Element) =>
    vi.waitFor(() => expect(element.querySelector('.chooser')?.textContent).toBe('招商银行'))
  await shows(form)
  // Nothing is chosen on this second mount, so the bank must come from the values that
  // useApplication kept.
  await shows(open())
})

// Only a login as somebody else leads to the login page again. A user who returns without logging
// in is left alone rather than sent round in a loop.
test.each([
  ['its user', '7', []],
  ['somebody else', '8', [['/pages/login/index?for=7']]],
  ['nobody', undefined, []],
])('a link for one user, after %s has logged in on the way', async (_, open_user_id, ledTo) => {
  const profile = { info: { user_id: 1, open_user_id } }
  // Reads services when the request comes, by which time the destructuring has finished; the
  // answer changes as soon as a token is set.
  const { services, pages } = freshServices({
    answers: { '/api/user/profile': () => (services.token.token ? { data: profile } : { code: -23 }) },
  })
  const login_url = encodeURIComponent('/pages/login/index?for=7')
  const { page } = mountComponent(Recharge, services, {
    url: `/pages_sub/account/recharge?type=0&open_user_id=7&login_url=${login_url}`,
  })
  await vi.waitFor(() => expect(pages.navigateTo).toHaveBeenCalledWith('/pages/login/index'))
  // Forgets the first trip to the login, so that the last check sees just what the return causes.
  pages.navigateTo.mockClear()
  emit(page, 'onHide')
  if (open_user_id) services.token.set('new')
  emit(page, 'onShow')
  // An empty list would match at once, so an unwanted navigation first gets time to happen.
  await new Promise((resolve) => setTimeout(resolve, 50))
  await vi.waitFor(() => expect(pages.navigateTo.mock.calls).toEqual(ledTo))
})

// The balance starts at 10,000 fen. At 15,000 it has grown by the very 50 yuan that are to be
// credited, so somebody may have done it already; at 5000 it has dropped by 50.
test.each([
  [0, 2, 15_000, '上账50 元', '增加50元，可能已有人上账'],
  [501, 2, 15_000, '上账50 元', '增加50元，可能已有人上账'],
  [0, 3, 5000, '冲账50 元', '减少50元'],
])(
  'where the balance of a member (pool %i) has moved meanwhile, the action %i goes on only after a question',
  async (pool, forother, now, question, told) => {
    let amtTotal = 10_000
    // Without a pool in the address, useActionAccount asks the other route.
    const path = pool ? '/api/policy/bank/account_info' : '/api/bank/account_info'
    const { services, sentTo } = freshServices({
      token: 't',
      answers: {
        '/api/app/config/template': { data: {} },
        [path]: () => ({ data: { type: 0, amtTotal, amtAvailable: amtTotal } }),
      },
    })
    vi.spyOn(services.store, 'permission', 'get').mockReturnValue({ operate: true } as never)
    services.warehouse.setMember({ user_id: 2005, name: '郑凯' })
    const address = `/pages_sub/account/recharge?type=0&forother=${forother}&policy_id=${pool || ''}&m=50`
    const { page, element } = mountComponent(Recharge, services, { url: address })
    const shows = (text: string) => vi.waitFor(() => expect(element.textContent).toContain(text))
    await vi.waitFor(() => expect(sentTo(path)).toMatchObject([{ user_id: '2005' }]))
    // The first load has set firstBalance, and the load on return doesn't replace it, which leaves
    // both amounts to compare. Changing this before the first request would hide the difference.
    amtTotal = now
    emit(page, 'onShow')
    await vi.waitFor(() => expect(sentTo(path)).toHaveLength(2))
    element.querySelector('form')?.dispatchEvent(new Event('submit'))
    await shows(`是否确认给 郑凯 ${question}`)
    tapIn(element, '确定')
    await shows(`郑凯的余额已${told}，是否继续？`)
    // The password may not be asked for until the second question is answered.
    expect(element.querySelector('input[type=password]')).toBeNull()
    tapIn(element, '确定')
    await vi.waitFor(() => expect(element.querySelector('input[type=password]')).not.toBeNull())
  },
)
