/*
 * Opens the goods detail page for many goods and visitors, so that one route is seen in many
 * states.
 */
import type { Addresses } from '.'

/**
 * The argument is pasted in as it is, so text after the id adds parameters.
 */
const page = (query: string | number) => `/pages/goods/detail?goods_id=${query}`

export const addresses: Addresses = [
  ...[10101, 10106, 10111, 10113, 10114, 10132, 10135, 10138, 10141, 10150, 10165, 10175].map(page),
  page('10145&gb_id=1145'),
  page('10151&action=resale&market_id=1151'),
  page('&review_key=review-10105'),
  page('10000&room=%7B&manage_state=5'),
  { address: page(10130), user: 'none' },
  { address: page(20120), company: 'dealer' },
  { address: page('30000&action=select&has_sync=1&manage_state=1'), company: 'agent', user: 3004 },
]
