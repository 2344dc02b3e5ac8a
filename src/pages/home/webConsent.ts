import { fillAll, type Told } from '@/common/navigator/placeholders'
import { platform } from '@/platform'
import { siteOf } from '@/platform/webAddress'

const NAMES: Record<keyof Told, string> = {
  phone: '手机号',
  invite_code: '邀请码',
  open_user_id: '微信用户标识',
}

/** What the address wants to know about the user. */
export const askedBy = (address: string) =>
  (Object.keys(NAMES) as (keyof Told)[]).filter((field) => address.includes(`{_${field}_}`))

/** An address that anybody may have written: filled when the user agrees, else without its placeholders. */
export async function fillIfAgreed(address: string, info?: Told): Promise<string> {
  const fields = askedBy(address).filter((field) => info?.[field])
  const blank = fillAll(address)
  // Only what the question names: filling one placeholder can put another together.
  const filled = fillAll(address, Object.fromEntries(fields.map((field) => [field, info?.[field]])))
  const site = siteOf(blank)
  // With a placeholder in its host, the site that is named would not be the one that is told.
  if (!fields.length || !site || site !== siteOf(filled)) return blank
  const agreed = await platform.feedback.modal({
    title: '是否向该网页提供您的信息？',
    content: `${site}\n将获得您的${fields.map((field) => NAMES[field]).join('、')}。如不认识该网站，请勿提供。`,
    confirmText: '同意提供',
    cancelText: '不提供',
  })
  return agreed ? filled : blank
}
