import type { Services } from '@/common/services'
import { platform } from '@/platform'
import type { SheetGoods } from '../inventory/lines'

const KEY = 'stockTransfer'

/** The goods of a transfer in the making, between its form and the stock sheet. */
export const picked = {
  read: () => platform.windowStorage.get<SheetGoods[] | null>(KEY) ?? [],
  write: (goods: SheetGoods[]) => platform.windowStorage.set(KEY, goods),
  clear: () => platform.windowStorage.remove(KEY),
}

/** The shop that a transfer leaves. */
export const sendingShop = (store: Services['store']) =>
  store.companyType === 'dealer' ? store.userInfo?.shop : store.shop?.my_shop
