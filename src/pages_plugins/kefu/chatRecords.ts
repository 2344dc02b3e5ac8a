/*
 * Builds the visitor and the goods card for the chat from the page's query. The two functions are
 * pure and leave sending to their caller.
 */
import { decode } from '@/common/method'
import type { ChatGoodsCard, ChatVisitor } from '@/platform/chat'
import type { PageQuery } from '@/platform/pages'

/** Texts on their way to the chat page are encoded twice. */
const decodeTwice = (text = '') => decode(decode(text))

export function toVisitor(query: PageQuery, consoleUrl: string): ChatVisitor {
  // Both are used as the query gives them, unlike name and picture, which are decoded twice; a
  // missing one becomes empty text.
  const { openid = '', mobile = '' } = query
  const name = decodeTwice(query.nickName)
  return {
    userId: openid,
    data: [
      { key: 'real_name', value: name },
      { key: 'mobile_phone', value: mobile },
      { key: 'avatar', index: 0, label: '头像', value: decodeTwice(query.avatarUrl) },
      {
        key: 'account',
        index: 1,
        label: '账号',
        value: name,
        href: `${consoleUrl}#/user/detail?id=${openid}`,
      },
    ],
  }
}

/**
 * Only `note` is decoded here; `picture` and `url` go in as the caller gives them.
 */
export const toGoodsCard = (query: PageQuery, picture: string, url: string): ChatGoodsCard => ({
  title: '我正在看：',
  desc: decodeTwice(query.note),
  picture,
  url,
  note: '',
  isShow: 1,
  sendByUser: 1,
})
