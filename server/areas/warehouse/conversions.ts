/*
 * Converts cloud stock between specs of the same goods and price, lists what can be converted and
 * keeps a log. A request is a list of signed changes, negative for specs that give pieces and
 * positive for those that take them. convertSpecs splits the list by goods and price, convertGroup
 * posts each group, and the log entry is written only after every group has gone through.
 */
import type { SpecConversionLog } from '@/common/api/warehouse'
import { type Area, endpoint, json, listOf, paged, paging, Refusal } from '../../endpoint'
import { groupBy } from '../../groupBy'
import { checkWhole, sum } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { now, timeText } from '../../model/clock'
import { activeDealer } from '../../model/dealers'
import { allGoods, findSpec } from '../../model/goods'
import { cloudsOf } from '../../model/pools'
import { postStock, stockOf } from '../../model/stock'
import { memory } from '../../world'
import { cloudCount, type User } from './holdings'

interface Change {
  specId: number
  num: number
}

const conversions = memory((): (SpecConversionLog & { userId: number })[] => [])

function convertible(user: User) {
  return allGoods(user)
    .map(({ id, name, pictures, specs }) => ({
      goodsId: id,
      goodsName: name,
      imgUrl: pictures[0],
      specs: [...groupBy(specs, ({ price }) => price)]
        .map(([price, alike]) => {
          const items = alike.map(({ id, name }) => ({
            specId: id,
            specName: name,
            num: cloudCount(user, id),
          }))
          // A price group is kept only with at least two specs and some stock between them: counts
          // of 0 and 5 stay, a lone spec with 5 is dropped.
          return { price, items, total: sum(items, ({ num }) => num) }
        })
        .filter(({ items, total }) => items.length > 1 && total),
    }))
    .filter(({ specs }) => specs.length)
}

/** Each piece stays in its pool. */
function convertGroup(user: User, changes: Change[]) {
  // The changes of a group must cancel out: -4 and 4 pass, -4 and 3 leave -1 and are refused.
  if (sum(changes, ({ num }) => num)) throw new Refusal(1, '转换前后库存总数不一致')
  // Copies, because the loops count num down to zero while the log still needs the numbers as they
  // were asked for.
  const open = changes.map((change) => ({ ...change }))
  const reason = '规格转换'
  for (const cloud of cloudsOf(user))
    for (const giver of open)
      for (const taker of open) {
        // With a giver at -4, a taker at 4 and 3 pieces in this cloud, 3 are converted and -1 and
        // 1 remain for the next cloud. Pairs in the wrong direction, or a change paired with
        // itself, give zero or less and are skipped.
        const count = Math.min(-giver.num, taker.num, stockOf(user, cloud, giver.specId))
        if (count <= 0) continue
        postStock(
          user,
          { from: cloud, specId: giver.specId, count, reason },
          { to: cloud, specId: taker.specId, count, reason },
        )
        giver.num += count
        taker.num -= count
      }
  // What is still open here was not covered by any cloud. Postings may already have been made by
  // then, which is why convertSpecs runs the groups inside atomically.
  if (open.some(({ num }) => num)) throw new Refusal(1, '云仓库存不足')
}

export function convertSpecs(user: User, changes: Change[]) {
  if (!changes.length) throw new Refusal(400, '没有需要转换的规格')
  const known = changes.map((change) => ({ ...change, ...findSpec(user, change.specId) }))
  atomically(user, () => {
    for (const [, group] of groupBy(known, ({ goods, spec }) => `${goods.id}:${spec.price}`))
      convertGroup(user, group)
  })
  const items = known.map(({ goods, spec, num }) => ({
    imgUrl: spec.picture,
    goodsName: goods.name,
    specName: spec.name,
    num,
  }))
  // Added at the front, so the log is read newest first without sorting.
  conversions(user).unshift({ userId: user.userId, tTransfer: timeText(now(user)), items })
}

export const endpoints: Area = {
  'GET /api/dealer/transfer_spec/list': endpoint({
    answer(call) {
      activeDealer(call)
      return convertible(call)
    },
  }),
  'POST /api/dealer/transfer_spec/confirm': endpoint({
    params: { specs: listOf(json<Change & { goodsId: number }>()) },
    answer(call) {
      activeDealer(call)
      // The sign is taken off for the check because giving specs carry negative numbers. Zeros are
      // filtered out afterwards, and a list of nothing but zeros is refused as empty by
      // convertSpecs.
      for (const { num } of call.params.specs) checkWhole(Math.abs(num), '数量')
      convertSpecs(
        call,
        call.params.specs.filter(({ num }) => num),
      )
    },
  }),
  'GET /api/dealer/transfer_spec/log': endpoint({
    params: paging,
    answer(call) {
      const own = conversions(call).filter(({ userId }) => userId === call.userId)
      return paged(
        own.map(({ tTransfer, items }) => ({ tTransfer, items })),
        call.params,
      )
    },
  }),
}
