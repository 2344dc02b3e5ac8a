import type { Pinia } from 'pinia'
import type { Services } from '../services'

export type Stores = Pick<Services, 'store' | 'token' | 'warehouse' | 'goods' | 'loading'>

export function createStores(_services: Services, _pinia: Pinia): Stores {
  return {} as Stores
}
