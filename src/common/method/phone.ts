import { platform } from '@/platform'

/** Offers to call the numbers found in a text. Masked ones can't be called. */
export async function copyTelPhone(text?: string | null): Promise<void> {
  if (!text || text.includes('*')) return
  const numbers = text.match(/[\d+-]{7,}/g) ?? []
  const chosen =
    numbers.length > 1 ? await platform.feedback.actionSheet(numbers.map((n) => `拨打：${n}`)) : 0
  const number = numbers[chosen]
  if (number) platform.device.call(number)
}
