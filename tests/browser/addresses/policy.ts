/*
 * Lists the policy pages of the dealer company, most of them tied to a policy by id or aid,
 * including the post page with and without make.
 */
import type { Addresses } from '.'

export const addresses: Addresses = [
  'index?id=601',
  'index?id=603',
  'flow?id=601',
  'list',
  'choose?id=6011&aid=601',
  'open?id=6011&aid=601',
  'bao_choose?id=601',
  'bao_list?id=601&rid=2&mid=71',
  'bao_add?aid=601&rid=2&mid=71&id=92',
  'voucher?id=6011&aid=601',
  'voucher_add?id=6011&aid=601',
  'post?id=602',
  'post?id=602&make=1',
  'postShow?kcid=601',
  'postShow?ka=%&mu=x',
].map((page) => ({ address: `/pages_third/active/${page}`, company: 'dealer' }))
