import { computed } from 'vue'
import type { Services } from '@/common/services'
import { signFields } from '@/common/sign'
import { useCountdown } from '@/components/time/countdown'
import { platform } from '@/platform'

export const CARD_NUMBER_RULES = [
  { required: true, msg: '请填写银行卡号' },
  { regexp: 'testBankCard', msg: '请填写正确的银行卡号' },
]

export async function sendSmsCode({ $ajax, CONFIG }: Services, phone: string) {
  const header = signFields({ phone }, CONFIG.messSalt)
  await $ajax('/api/bank/send/validcode', { phone }, { type: 'post', header }).promise()
  return true
}

/** The wait between two codes for a card. It begins with the request, and ends when that fails. */
export function useCardCode() {
  const { left, start, stop } = useCountdown()
  const waiting = computed(() => left.value !== undefined)
  return {
    waiting,
    button: computed(() => (waiting.value ? `${left.value}s后重新获取` : '获取验证码')),
    /** The request tells whether a code has gone out. */
    async ask(request: () => Promise<unknown>) {
      if (waiting.value) return
      start(60)
      const isSent = await request().catch(stop)
      if (isSent) platform.feedback.toast('获取验证码成功', { icon: 'success' })
    },
  }
}
