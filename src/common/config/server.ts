import type { SystemInfo } from '@/platform/device'
import type { Runtime } from '@/platform/runtime'

/** The base address of the API. */
export const productUrl = () => import.meta.env.VITE_PRODUCT_URL || window.location.origin

/** How a request tells the server which phone and which app it comes from. */
export function userAgent(
  { model, platform: system }: Pick<SystemInfo, 'model' | 'platform'>,
  { version, channel }: Pick<Runtime, 'version' | 'channel'>,
): string {
  // A header takes no other letters, and some phones have a Chinese name.
  const word = (text: string) => text.replace(/\s/g, '_').replace(/[^!-~]/gu, encodeURIComponent)
  const parts = [`model/${word(model)}`, `platform/${word(system)}`, `version/${version}`, 'apptype/app']
  if (channel) parts.push(`channel/${channel}`)
  return parts.join(' ')
}
