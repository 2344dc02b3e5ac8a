/*
 * Plays a bind that takes effect although its request ends in a timeout, and expects the component
 * to show the recommender's name all the same.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import TeamMentor from './teamMentor.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a recommender who was set without an answer is named', async () => {
  // The superior answer reads this variable when it is called, so it stays empty until the bind
  // handler has run.
  let superiors = {}
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/team/superior': () => ({ data: superiors }),
      '/api/team/referrer/search': { data: { user_id: 5, name: '林晓晴' } },
      '/api/team/referrer/bind'() {
        // The change is made before the failure is returned; in the other order the test would
        // describe a bind that never happened.
        superiors = { referral_user_id: 5, referral_user_name: '林晓晴' }
        return new HttpFailure('timeout')
      },
      '/api/company/stat_type': {},
    },
  })
  services.store.homeConfig = { mine: { member: { masterName: '上级' } } }
  const { element } = mountComponent(TeamMentor, services)
  await tapText('我的上级')
  await tapText('设置')
  const input = document.querySelector('input')
  // Setting the value from a script fires no event, so the input event below has to be dispatched
  // separately.
  Object.assign(input ?? {}, { value: '13800138001' })
  input?.dispatchEvent(new Event('input'))
  await pass()
  await tapText('确定')
  await pass(5000)
  expect(element.textContent).toContain('我的推荐人：林晓晴')
})
