import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Layout from './layout.vue'

const SAVE = '/api/form/record/save'

it('sends a record whose answer was lost again only once its user has looked for it', async () => {
  const fields = [{ key: 'note', name: '事由', defaultValue: '出差' }]
  const layout = { widgets: [{ type: 'text', text: 'singleline', field: 'note' }] }
  const replies = [new HttpFailure('timeout'), { msg: '12' }]
  const { services, feedback, pages, sentTo } = freshServices({
    token: 'test',
    answers: {
      '/api/form/:formId': { data: { name: '费用报销', fields, layout } },
      [SAVE]: () => replies.shift() ?? {},
    },
  })
  feedback.modal.mockResolvedValue(false)
  const { element } = mountComponent(Layout, services, { url: '/pages_third/form/layout?formId=1' })
  const submit = async (question: string) => {
    await vi.waitFor(() => expect(element.querySelector('[aria-busy=true]')).toBeNull())
    feedback.modal.mockClear()
    tapIn(element, '提交')
    await vi.waitFor(() => expect(feedback.modal.mock.lastCall?.[0].content).toContain(question))
  }

  await submit('没有收到“提交费用报销”的结果')
  await submit('上一次“提交费用报销”没有收到结果')
  expect([sentTo(SAVE).length, pages.navigateTo.mock.lastCall]).toEqual([1, ['/pages_third/form/list?id=1']])
  feedback.modal.mockResolvedValue(true)
  await submit('上一次“提交费用报销”没有收到结果')
  await vi.waitFor(() => expect(feedback.toast.mock.lastCall?.[0]).toBe('已提交'))
  expect(sentTo(SAVE)).toHaveLength(2)
})
