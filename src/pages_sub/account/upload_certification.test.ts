/*
 * Submits picked certificates while the save request fails with a network error, then retries from
 * the error view. The pictures reach the page through window storage, so they must be stored
 * before it is mounted.
 */
import { expect, test, vi } from 'vitest'
import { PICKED_CERTIFICATES } from '@/areas/withdraw/addresses'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Upload from './upload_certification.vue'

test('certificates that could not be sent are still there for another try', async () => {
  const pictures = ['a.png', 'b.png']
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: { '/api/salary/certificate/save': new HttpFailure('network') },
  })
  platform.windowStorage.set(PICKED_CERTIFICATES, pictures)
  const { element } = mountComponent(Upload, services, { url: '/pages_sub/account/upload_certification' })
  const send = () => element.querySelector('form')?.dispatchEvent(new Event('submit'))
  send()
  await vi.waitUntil(() => element.textContent?.includes('网络异常'))
  tapIn(element, '重新提交')
  await vi.waitUntil(() => element.querySelector('form'))
  send()
  // Two equal bodies show that the failed try used nothing up: the second request carries both
  // pictures again.
  await vi.waitFor(() =>
    expect(sentTo('/api/salary/certificate/save')).toEqual([{ body: pictures }, { body: pictures }]),
  )
})
