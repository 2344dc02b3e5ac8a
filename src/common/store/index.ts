/*
 * Builds the five stores of the app around one services object. The root store is put together
 * from parts that share a single state and reach each other through services, while launch and
 * person are made beforehand, because the token store needs the same ones.
 */
import { defineStore, type Pinia } from 'pinia'
import type { Services } from '../services'
import { createDeliveryAddress } from './address'
import { createCartLoader } from './cart'
import { createGetters } from './getters'
import { createGoodsStore } from './goods'
import { createLaunch } from './launch'
import { createLoadingStore } from './loading'
import { createLogin } from './login'
import { createMutations } from './mutations'
import { createPerson } from './person'
import { createPlaceLookups } from './places'
import { createProfileLoaders } from './profile'
import { createShopLoaders } from './shop'
import { createStartupChecks } from './startupChecks'
import { createState } from './state'
import { createTenantLoaders } from './tenant'
import { createTokenStore } from './token'
import type { RootStore } from './types'
import { createUpload } from './upload'
import { createWarehouseStore } from './warehouse'

export type Stores = Pick<Services, 'store' | 'token' | 'warehouse' | 'goods' | 'loading'>

export function createStores(services: Services, pinia: Pinia): Stores {
  // Launch keeps the origin that it has put aside in a closure. A second instance would know
  // nothing of it, so this one is handed to everybody who needs it.
  const launch = createLaunch(services)
  const person = createPerson(services, launch)
  const store: RootStore = defineStore('root', () => {
    // The parts below get these same refs, so what one of them writes to state.cartList shows at
    // once as store.cartList.
    const state = createState()
    // Where two parts use the same name, the later spread wins.
    return {
      ...state,
      followLink: launch.follow,
      enterCompany: launch.enterCompany,
      leaveLink: launch.end,
      ...createGetters(services),
      ...createMutations(services, state, person),
      ...createLogin(services),
      ...createTenantLoaders(services),
      ...createProfileLoaders(services),
      ...createDeliveryAddress(services, state),
      ...createShopLoaders(services, launch),
      ...createCartLoader(services, state),
      ...createUpload(services),
      ...createPlaceLookups(services),
      ...createStartupChecks(services),
    }
  })(pinia)

  return {
    store,
    token: createTokenStore(services, pinia, { person, launch }),
    warehouse: createWarehouseStore(services, pinia),
    goods: createGoodsStore(pinia),
    loading: createLoadingStore(pinia),
  }
}
