/*
 * Collects codes scanned without an order, grouped by spec, for the move that moveOf names. A
 * scanned code passes through the company setting, the server's check and, except for returns, the
 * stock rule before it joins the groups. The groups are the one shared list: the duplicate test,
 * the stock count and the final ids are all read from them.
 */
import { ref } from 'vue'
import { type CodeHolder, entriesOf, scannedTotal, toEntry } from '@/areas/code/entries'
import { NO_MATCH, useScanStep } from '@/areas/code/scanStep'
import { POST_JSON_UNMASKED } from '@/common/ajax/options'
import { dataOrNone, noneIfRefused } from '@/common/ajax/refused'
import type { Failure } from '@/common/api'
import type { CodeOfSpec, ScannedCode } from '@/common/api/code'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'
import { platform } from '@/platform'

export type FreeMove = 'out' | 'self' | 'distribution' | 'return'

/** The codes of one spec, under the fields of the first. */
export type SpecGroup = ScannedCode & CodeHolder

/** The codes that are scanned without an order. */
export function useFreeCodes(moveOf: () => FreeMove) {
  const services = useApp()
  const { store, $ajax } = services
  const { toast } = platform.feedback
  const groups = ref<SpecGroup[]>([])
  const entries = () => entriesOf(groups.value)
  const groupOf = ({ specId }: ScannedCode) => groups.value.find((group) => isSameId(group.specId, specId))

  const config = useLoad(() => store.setCompanyConfig().catch(noneIfRefused(services)))
  const keepsStock = () => store.companyConfig.stockChangeType === 'total'

  function check(codeValue: string, move: FreeMove) {
    const body = {
      codeValue,
      scannedSnList: entries().map(({ sn }) => sn),
      userId: store.userInfo?.info?.user_id,
    }
    // A return has its own path and sends no logisticsType.
    return move === 'return'
      ? $ajax('/api/securityCode/return/scan', body, POST_JSON_UNMASKED).promise()
      : $ajax('/api/securityCode/scan', { ...body, logisticsType: move }, POST_JSON_UNMASKED).promise()
  }

  /** Why the stock doesn't allow the code, if so. */
  async function stockObstacle(code: ScannedCode) {
    if (!keepsStock()) return
    const { goodsId, specId } = code
    const goods = await dataOrNone(
      services,
      $ajax('/api/securityCode/getgoodsbyid', { goodsId, specId }, { noAlert: true }),
    )
    const spec = goods?.specs?.find(({ spec_id }) => isSameId(spec_id, specId))
    // Goods that couldn't be fetched end here as well, so a code is refused while its stock is
    // unknown.
    if (!spec) return '商品信息未同步，请稍后再试'
    // The first code of a spec has no group yet and counts from an empty one. With 6 in stock, a
    // pack of 6 fits (0 + 6), but a second one makes 12 and is refused.
    const held = scannedTotal(groupOf(code) ?? { codeList: [] })
    if (held + Number(code.scanCount) > spec.spec_stock_num) return '库存不足'
  }

  function add(code: ScannedCode, codeValue: string) {
    if (!groupOf(code)) groups.value.push({ ...code, codeList: [] })
    // Looked up again after the push, so that the entry goes into the reactive group and the page
    // sees it.
    groupOf(code)?.codeList.push(toEntry(code, codeValue))
    $ajax('/api/securityCode/subSn/get', { sn: code.sn }).done(({ data }) => {
      // The answer comes later and isn't waited for, so the entries are searched anew; one removed
      // meanwhile is simply not found.
      for (const entry of entries()) if (entry.sn === code.sn) entry.subCode = data?.snList ?? []
    })
  }

  const scan = useScanStep({
    has: (codeValue) => entries().some((entry) => entry.codeValue === codeValue),
    async take(codeValue) {
      // Read once before any waiting, so the check and the stock rule judge the same move even if
      // the choice changes.
      const move = moveOf()
      // Whether stock counts has to be known first. Throwing the failure on stops the code before
      // it is checked.
      await config.need().catch((failure?: Failure) => {
        if (failure) toast(failure.msg)
        throw failure
      })
      const { data } = await check(codeValue, move)
      if (!data) return toast(NO_MATCH)
      const obstacle = move === 'return' ? undefined : await stockObstacle(data)
      if (obstacle) toast(obstacle)
      else add(data, codeValue)
    },
  })

  return {
    groups,
    scan,
    remove(group: SpecGroup, position: number) {
      group.codeList.splice(position, 1)
      // An emptied group goes too, so a later code of that spec starts a fresh one.
      groups.value = groups.value.filter(({ codeList }) => codeList.length)
    },
    codeIds: (): CodeOfSpec[] =>
      entries().map(({ codeId, specId }) => ({ codeId, specId: keepsStock() ? specId : '' })),
  }
}
