import { platform } from '@/platform'
import type { Services } from '../services'

type SessionRecord = Record<string, unknown> & { _phone?: true | string }

/** The record as a query, its values encoded twice: the chat page decodes them twice. */
function toQuery(record: SessionRecord): string {
  return Object.entries(record)
    .map(([key, value]) => {
      const text = String(value ?? '').replaceAll('%', '')
      return `${key}=${encodeURIComponent(encodeURIComponent(text))}`
    })
    .join('&')
}

/** Opens the tenant's customer service, or tells how to reach it. */
export function openCustomerService({ store, goPage, trust }: Services, text?: string) {
  const record: SessionRecord = text ? JSON.parse(text) : store.kefuSession
  const { _phone } = record
  const phone = _phone && _phone !== true ? _phone : store.shop?.phone
  const { kefu, kefuUseH5, kefuMess } = store.mine
  if (!phone && !kefuUseH5) {
    platform.feedback.toast('暂无客服配置')
  } else if (kefu) {
    // Not by the address, which anybody could write.
    platform.windowStorage.set('kefuPhone', phone ?? '')
    goPage(trust(kefu + (kefu.includes('?') ? '&' : '?') + toQuery(record)))
  } else {
    platform.feedback.modal({
      title: '客服',
      content: kefuMess || `有任何售前、售中、售后的问题，可联系卖家 ${phone ?? ''}`,
      confirmText: '知道了',
      cancelText: '',
    })
  }
}
