import { platform } from '@/platform'
import type { UserProfile } from '../api/account'
import type { Services } from '../services'
import { claimDrafts } from './drafts'

/** The credential that keeps what was typed into the form of a bank card. */
export const CARD_FORM_KEY = 'card_form'

/**
 * Whom the store's personal records belong to. They outlast a lapsed login, so that its user can go on
 * after the next one; another user finds none of them.
 */
export function createPerson(services: Services) {
  let owner: string | undefined

  function forget() {
    const { store, warehouse, goods } = services
    owner = undefined
    platform.credentials.remove(CARD_FORM_KEY)
    store.userInfo = null
    store.hasLogin = false
    store.unReadMsg = null
    store.address = null
    store.cartList = []
    store.cartObj = null
    store.nowList = []
    store.recommend = null
    store.chooseGoodsList = []
    store.communityObj = null
    store.shareCode = null
    store.freight = null
    store.selectAddress = null
    store.session = null
    store.wxcode = null
    warehouse.forget()
    goods.setGoods()
  }

  return {
    /** A login brings its own shop along, perhaps before its profile: only a logout takes that away. */
    leave() {
      const { store } = services
      forget()
      if (store.shop?.my_shop) store.shop = { ...store.shop, my_shop: undefined }
    },
    recognise(profile: UserProfile) {
      const user = String(profile.info?.user_id)
      claimDrafts(user)
      if (owner !== undefined && owner !== user) {
        forget()
        // The open pages still show the user before.
        platform.pages.renew()
      }
      owner = user
    },
  }
}

export type Person = ReturnType<typeof createPerson>
