/*
 * Edits a saved real-name record and checks the notice and the request that follow. `change` loads
 * the record, types a name, taps the switch and submits; it returns the first toast with the
 * parameters sent, or undefined for these if no update went out.
 */
import { expect, test, vi } from 'vitest'
import type { Flag } from '@/common/api'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import Add from './add.vue'

const saved = { username: '林晓晴', id_card: '330106199305201227', image_front: '/a', image_behind: '/b' }

async function change(idRequiredCard: Flag, username: string) {
  const { services, sent, feedback } = freshServices({
    token: 'test',
    answers: {
      '/api/user/realname/detail': { data: { ...saved, realname_id: 3, is_default: 1 } },
      '/api/user/realname/update': {},
    },
  })
  services.store.homeConfig = { mine: { real: { idRequiredCard } } }
  const { element } = mountComponent(Add, services, { url: '/pages_sub/me/real/add?id=3' })
  // The name comes with the detail answer, so typing has to wait until the field is filled.
  await vi.waitUntil(() => element.querySelector('input')?.value)
  const name = element.querySelector('input') as HTMLInputElement
  name.value = username
  name.dispatchEvent(new Event('input'))
  // This tap doesn't take the default away: the expected request still has is_default '1'.
  element.querySelector<HTMLElement>('[role=switch]')?.click()
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await vi.waitUntil(() => feedback.toast.mock.calls.length)
  return [feedback.toast.mock.calls[0]?.[0], sent.find(({ path }) => path.endsWith('update'))?.params]
}

/**
 * Takes the pictures out, so that `plain` can stand for the request where none are asked for.
 */
const { image_front, image_behind, ...plain } = saved
const sent = { ...plain, username: '林晴', realname_id: '3', is_default: '1' }

test.each([
  ['goes without pictures where none are asked for', 0, '林晴', ['保存成功', sent]],
  ['goes with its pictures where they are', 1, '林晴', ['保存成功', { ...sent, image_front, image_behind }]],
  ['stays when the name is no Chinese one', 0, 'Lin 晴', ['请输入有效真实姓名', undefined]],
] as const)('a changed default record %s', async (_, idRequiredCard, name, outcome) => {
  expect(await change(idRequiredCard, name)).toEqual(outcome)
})
