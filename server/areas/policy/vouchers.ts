/*
 * Lets a user file pictures as vouchers against the allotment of a share. One `vouchers` array
 * holds them, and a voucher's state alone decides whether it takes up a place, so there is no
 * separate counter to keep in step. `submit` adds a voucher in 'TO_REVIEW'; from there an errand
 * approves it or turns it down, or it is revoked.
 */
import { isDeepStrictEqual } from 'node:util'
import { type Area, endpoint, id, listOf, paged, paging, Refusal, text } from '../../endpoint'
import { square } from '../../media'
import { now, timeText } from '../../model/clock'
import { nextId } from '../../model/ids'
import { errandsWanted } from '../../providers'
import { memory, type Place } from '../../world'
import { allotted, daysAgo, findShare, type Share } from './campaigns'

/**
 * The three belong to share 6011 and stand oldest first, from eight to six days ago.
 */
const vouchers = memory(() =>
  ['APPROVED', 'UNAPPROVED', 'TO_REVIEW'].map((state, at) => ({
    voucherId: 81 + at,
    shareId: 6011,
    state,
    createTime: timeText(daysAgo(8 - at)),
    voucherImages: [0, 1, 2].map((view) => square('shopping-bags', view)),
  })),
)

const vouchersOf = (place: Place, share: Share) =>
  vouchers(place).filter(({ shareId }) => shareId === share.id)

/**
 * Of the seeded vouchers two take up a place: the approved one and the one in review. Those turned
 * down or revoked give theirs back.
 */
export const vouchersUsed = (place: Place, share: Share) =>
  vouchersOf(place, share).filter(({ state }) => state === 'APPROVED' || state === 'TO_REVIEW').length

const vouchersLeft = (place: Place, share: Share) => allotted(share, 'voucher') - vouchersUsed(place, share)

errandsWanted.listen((place, errands) => {
  if (!place.tenant.pools.length) return
  for (const voucher of vouchers(place).filter(({ state }) => state === 'TO_REVIEW'))
    errands.push({
      id: voucher.voucherId,
      title: `报销凭证 ${voucher.voucherId}`,
      orderIds: [],
      choices: { APPROVED: '凭证通过', UNAPPROVED: '凭证不通过' },
      end: (state) => Object.assign(voucher, { state }),
    })
})

export const endpoints: Area = {
  'GET /api/policy/claim/voucher/count': endpoint({
    params: { exchangeItemId: id() },
    answer(call) {
      const share = findShare(call, call.params.exchangeItemId)
      return { availableVoucher: vouchersLeft(call, share), totalVoucher: allotted(share, 'voucher') }
    },
  }),
  'GET /api/policy/claim/voucher/list': endpoint({
    params: { exchangeItemId: id(), activeId: id(), ...paging },
    answer(call) {
      const own = vouchersOf(call, findShare(call, call.params.exchangeItemId))
      // `map` makes a new array, so `reverse` leaves the stored order alone.
      return paged(own.map(({ shareId: _, ...told }) => told).reverse(), call.params)
    },
  }),
  'POST /api/policy/claim/voucher/revoke': endpoint({
    params: { voucherId: id() },
    answer(call) {
      const voucher = vouchers(call).find(({ voucherId }) => voucherId === call.params.voucherId)
      if (!voucher) throw new Refusal(404, '凭证不存在')
      // The share itself isn't needed: the call matters only if it throws, which has to happen
      // before the voucher is changed.
      findShare(call, voucher.shareId)
      if (voucher.state !== 'TO_REVIEW') throw new Refusal(1, '该凭证不能撤销')
      // The voucher stays in the list, but its place is free at once, since `vouchersUsed` skips
      // this state.
      voucher.state = 'REVOKED'
    },
  }),
  'POST /api/policy/claim/voucher/submit': endpoint({
    params: { exchangeItemId: id(), voucherImages: listOf(text()) },
    answer(call) {
      const { exchangeItemId: shareId, voucherImages } = call.params
      if (vouchersLeft(call, findShare(call, shareId)) <= 0) throw new Refusal(1, '暂无可用名额')
      if (voucherImages.length < 3) throw new Refusal(400, '至少上传3张图片')
      // Pictures must match in the same order, and the vouchers of other shares are searched too.
      // Those turned down or revoked don't count, so their pictures can be filed again.
      const isFiled = (one: { state: string; voucherImages: string[] }) =>
        ['TO_REVIEW', 'APPROVED'].includes(one.state) && isDeepStrictEqual(one.voucherImages, voucherImages)
      if (vouchers(call).some(isFiled)) throw new Refusal(1, '该凭证已提交，请勿重复提交')
      const createTime = timeText(now(call))
      vouchers(call).push({ voucherId: nextId(call), shareId, state: 'TO_REVIEW', voucherImages, createTime })
    },
  }),
}
