/*
 * Checks that the partner award page still lets the user choose a month when the answer holds no
 * figures.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import PartnerAward from './partner_award.vue'

// The answers name no month, so the 202603 that is tapped below depends on this clock.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-05T00:00+08:00') }))
afterEach(() => void vi.useRealTimers())

test('another month can be chosen in one without figures', async () => {
  const { services } = freshServices({
    token: 'token',
    answers: { '/api/app/config/template': { data: {} }, '/api/agent/award': { data: { award: '管理奖' } } },
  })
  const { element } = mountComponent(PartnerAward, services)
  await pass()
  expect(element.textContent).toContain('暂无奖励')
  await tapText('202603')
  expect(document.body.textContent).toContain('选择年月')
})
