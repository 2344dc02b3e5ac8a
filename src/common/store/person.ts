import { platform } from '@/platform'
import { LOGGED_OUT } from '@/platform/storage'
import type { UserProfile } from '../api/account'
import type { ShopRecord } from '../api/shop'
import type { Services } from '../services'
import { CHOSEN_ADDRESS } from './address'
import type { Launch } from './launch'
import { createPersonalState, readChoices } from './state'

/** The credential that keeps what was typed into the form of a bank card. */
export const CARD_FORM_KEY = 'card_form'

/**
 * Whom the store's personal records and the user's storage belong to. They outlast a lapsed login, so that its
 * user can go on after the next one; another user finds none of them.
 */
export function createPerson(services: Services, launch: Launch) {
  /** The store's records are those of `platform.storage.user`, and not what a visitor has begun. */
  let isKnown = false
  /** As a lapsed login has left it, with its user's own beside it. */
  let leftShop: ShopRecord | null = null

  function forget() {
    const { store, warehouse, goods } = services
    isKnown = false
    Object.assign(store, createPersonalState())
    warehouse.forget()
    goods.createGoods = {}
  }

  /** The shop stays, but not as the next user's own. */
  function disownShop() {
    const { store } = services
    if (store.shop?.my_shop) store.shop = { ...store.shop, my_shop: undefined }
  }

  /** What was typed of cards and identities goes with its user. */
  function forgetTyped() {
    platform.credentials.remove(CARD_FORM_KEY)
    platform.windowSecrets.clear()
  }

  return {
    /** The login has lapsed. In the live-only build each company knows the user by another id, so no link waits. */
    lapse() {
      if (isKnown && !services.CONFIG.isDvBo) launch.putAside(platform.storage.user)
      leftShop = services.store.shop
      // Although no profile has come, the login has loaded what a visitor has not.
      isKnown = true
    },
    leave() {
      forgetTyped()
      // The next order would go there unasked.
      platform.windowStorage.remove(CHOSEN_ADDRESS)
      platform.storage.belongTo('')
      forget()
      disownShop()
    },
    recognise(profile: UserProfile) {
      const user = String(profile.info?.user_id)
      const before = platform.storage.user
      const isOther = !!before && user !== before
      if (isOther) forgetTyped()
      // A login brings its own shop along, perhaps before its profile.
      if (isOther && services.store.shop === leftShop) disownShop()
      if (user !== before) {
        platform.storage.belongTo(user)
        if (isKnown) forget()
        Object.assign(services.store, readChoices())
        services.warehouse.readChoices()
      }
      platform.storage.remove(LOGGED_OUT)
      // The open pages still show the user before.
      if (isOther) platform.pages.renew()
      launch.handBack(user)
      isKnown = true
    },
  }
}

export type Person = ReturnType<typeof createPerson>
