import { type Ref, ref } from 'vue'
import { inTurn } from '@/areas/code/handheld'
import { NO_CODE, NO_MATCH, useCamera, useScanStep } from '@/areas/code/scanStep'
import { POST_JSON } from '@/common/ajax/options'
import type { Failure } from '@/common/api'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { platform } from '@/platform'
import { isAtDesk } from '@/platform/focus'
import { addCode, addLine, findLine, lineOfBarCode, type PosLine, scannedCodes } from './bill'

/** Bar codes or security codes. */
export type ScanMode = 'sku' | 'qrcode'

export const NO_GOODS = '服务开单不能扫码添加商品'

/** Puts what is scanned on the bill. `onText` hears of every scan that has read something. */
export function useBillScan(lines: Ref<PosLine[]>, onText: () => void) {
  const { store, workplace, METHOD, $ajax } = useApp()
  const { toast, modal } = platform.feedback
  const camera = useCamera()
  const mode = ref<ScanMode>('sku')
  /** A scan names the user, and may be quicker than the profile. */
  const profile = store.getProfile().catch(() => {})

  /** Why the last code isn't on the bill. */
  let refusal: string | undefined
  const note = ({ msg }: Failure) => {
    refusal = msg
  }
  function refuse(msg: string) {
    note({ msg })
    toast(msg)
  }

  const findShop = () =>
    workplace.find().catch((failure?: Failure) => {
      refuse(failure?.msg ?? '网络异常')
      throw failure
    })

  async function takeBarCode(sku: string) {
    const params = { sku, shopId: await findShop() }
    const options = { loading: true, canNoToken: true }
    const { data } = await $ajax('/api/goods/override/spec/detail', params, options).fail(note).promise()
    if (!data?.specId) return refuse(NO_MATCH)
    const line = lineOfBarCode(data)
    const known = findLine(lines.value, line.specId)
    if (known) known.available = line.available
    if (known && line.available <= known.num) return refuse('库存不足')
    addLine(lines.value, line)
    toast('已添加', { icon: 'success' })
  }

  const takeSecurityCode = useScanStep({
    has: (codeValue) => scannedCodes(lines.value).some((code) => code.codeValue === codeValue),
    async take(codeValue) {
      const shopId = await findShop()
      const scannedSnList = scannedCodes(lines.value).map(({ sn }) => sn)
      const { data: code } = await $ajax(
        '/api/securityCode/scan',
        { codeValue, scannedSnList, userId: store.userInfo?.info?.user_id, logisticsType: 'out' },
        POST_JSON,
      )
        .fail(note)
        .promise()
      if (!code?.specId) return refuse(NO_MATCH)
      addCode(lines.value, code, codeValue, shopId)
      const { data } = await $ajax(
        '/api/securityCode/subSn/get',
        { sn: code.sn },
        { loading: true },
      ).promise()
      for (const entry of scannedCodes(lines.value))
        if (entry.sn === code.sn) entry.subCode = data?.snList ?? []
    },
  })

  const scan = useAction(async ({ ask, mask }, chosen?: ScanMode, given?: string) => {
    const tapped = chosen ?? mode.value
    mode.value = tapped
    const text = given ?? (await ask(camera(), { busy: true }))
    if (!text) return
    // Behind the camera, the last bill may have ended, which begins anew with bar codes.
    mode.value = tapped
    // The bill isn't sold without what was scanned.
    mask(undefined, { canLeave: true })
    onText()
    await profile
    refusal = mode.value === 'qrcode' && !METHOD.getScanSn(text) ? NO_CODE : undefined
    try {
      await (mode.value === 'sku' ? takeBarCode : takeSecurityCode)(text)
    } finally {
      // Who has a scanner looks at the goods, and the next code would end the toast.
      if (refusal && (given || isAtDesk())) {
        const told = {
          title: '未加入账单',
          content: `${text}：${refusal}`,
          cancelText: '',
          confirmText: '知道了',
        }
        await ask(modal(told), { busy: true })
      }
    }
  })

  return {
    mode,
    scan,
    hear: inTurn(
      () => scan.busy,
      (text) => scan(undefined, text),
    ),
  }
}
