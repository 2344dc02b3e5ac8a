/*
 * Lists the lottery pages; the q value ends in half an escape.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  '/pages_third/active/lottery?id=801',
  '/pages_third/active/lottery?q=%E0%A4%A',
  '/pages_third/active/lottery_record',
]
