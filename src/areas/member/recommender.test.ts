/*
 * Drives the recommender popup from opening to saving, with canned answers for the current
 * superior, the search and the binding. The popup opens either by `initPopupRecommender`, which
 * first asks whether there is a need, or directly by `showPopupRecommender`. Typing a whole phone
 * number starts the search by itself, and confirming then binds the person found, searches again
 * or leads to the login.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import Recommender from './recommender.vue'

const agent = { user_id: 4, name: '陈掌柜' }
/**
 * By default the agent has no recommender, the search finds `agent` and the binding succeeds.
 */
const answers = {
  '/api/team/superior': { data: { referral_user_id: null } },
  '/api/team/referrer/search': { data: agent },
  '/api/team/referrer/bind': {},
}

function openApp(options: FreshOptions = {}, masterName = '上级') {
  // Options come last, so a test can replace the answers as a whole or take the token away.
  const fresh = freshServices({ token: 'test', answers, ...options })
  // The wording set for the company decides whether it has recommenders: '上级' lets the popup ask,
  // '导师' keeps it quiet.
  fresh.services.store.homeConfig = { mine: { member: { masterName } } }
  const onSetRecommender = vi.fn()
  const { element, exposed } = mountComponent<InstanceType<typeof Recommender>>(Recommender, fresh.services, {
    props: { onSetRecommender },
  })
  const isOpen = () => !!element.querySelector('.phone')
  const tap = (text: string) =>
    [...element.querySelectorAll('button')].find((button) => button.textContent?.trim() === text)?.click()
  return { ...fresh, element, exposed, onSetRecommender, isOpen, tap }
}

it('asks an agent without a recommender until they refuse', async () => {
  const { exposed, isOpen, tap, sent } = openApp()
  exposed.initPopupRecommender()
  await vi.waitUntil(isOpen)
  tap('取消')
  exposed.initPopupRecommender()
  // Still only the request of the first call: after a refusal the second one asks nothing.
  expect(sent).toHaveLength(1)
})

it.each([
  ['companies without recommenders', {}, '导师'],
  ['visitors', { token: undefined }, '上级'],
])('leaves %s alone', (_, options, masterName) => {
  const { exposed, sent } = openApp(options, masterName)
  exposed.initPopupRecommender()
  expect(sent).toEqual([])
})

it('reports the recommender that was saved', async () => {
  const { exposed, element, isOpen, tap, onSetRecommender, feedback } = openApp()
  exposed.showPopupRecommender()
  await vi.waitUntil(isOpen)
  tap('确定')
  // Confirming with an empty field only brings a hint, and the popup stays usable for the steps
  // below.
  expect(feedback.toast).toHaveBeenCalledWith('请输入推荐人的手机号')

  const field = element.querySelector('input') as HTMLInputElement
  field.value = '13800138004'
  // Setting `value` from a script fires no event, so the component learns of the number only
  // through this one.
  field.dispatchEvent(new Event('input'))
  // The name must be on show before the tap, since confirming binds the person already found.
  await vi.waitUntil(() => element.textContent?.includes(agent.name))
  tap('确定')
  await vi.waitUntil(() => onSetRecommender.mock.calls.length)
  expect(onSetRecommender).toHaveBeenCalledWith({ name: agent.name, id: agent.user_id })
})

it.each([
  ['is refused', { code: 1, msg: '不能选择自己' }, '不能选择自己'],
  ['finds nobody', { data: null }, '没有找到该手机号对应的代理'],
])('tells why a whole number %s, and looks again instead of saving', async (_, answer, reason) => {
  const { exposed, element, isOpen, tap, sentTo } = openApp({
    answers: { ...answers, '/api/team/referrer/search': answer },
  })
  exposed.showPopupRecommender()
  await vi.waitUntil(isOpen)
  const field = element.querySelector('input') as HTMLInputElement
  field.value = '13800138004'
  field.dispatchEvent(new Event('input'))
  await vi.waitUntil(() => element.textContent?.includes(reason))
  tap('确定')
  // The first search came from typing, the second from the tap on confirm, which has nobody to
  // bind.
  await vi.waitUntil(() => sentTo('/api/team/referrer/search').length === 2)
  await vi.waitUntil(() => element.textContent?.includes(reason))
  expect(sentTo('/api/team/referrer/bind')).toEqual([])
})

it('leads to the login when that has lapsed', async () => {
  const { exposed, element, isOpen, tap, pages } = openApp({
    answers: { ...answers, '/api/team/referrer/search': { code: -23, msg: '请先登录' } },
  })
  exposed.showPopupRecommender()
  await vi.waitUntil(isOpen)
  const field = element.querySelector('input') as HTMLInputElement
  field.value = '13800138004'
  field.dispatchEvent(new Event('input'))
  await vi.waitUntil(() => element.textContent?.includes('请先登录'))
  tap('确定')
  // Code -23 stands for a lapsed login here: the reason shows first, and only the tap on confirm
  // leaves for the login page.
  await vi.waitFor(() => expect(pages.navigateTo).toHaveBeenCalledWith('/pages/login/index?back=1'))
})
