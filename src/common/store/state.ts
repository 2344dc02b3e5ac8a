import { type Ref, ref, shallowRef } from 'vue'
import { platform } from '@/platform'
import { createEvents } from '@/platform/events'
import type { EventHub, RootState, StoreEvents } from './types'

type Refs<T> = { [K in keyof T]: Ref<T[K]> }

function createEventHub(): EventHub {
  const { on, once, emit } = createEvents<StoreEvents>()
  return { on, once, fire: emit }
}

export function createState(): Refs<Omit<RootState, 'emmit'>> & Pick<RootState, 'emmit'> {
  return {
    emmit: createEventHub(),
    navigateToClicked: ref(false),
    homeConfig: shallowRef(null),
    shop: ref(null),
    loginStatus: ref(1),
    hasLogin: ref(false),
    appCheck: ref(true),
    userInfo: ref(null),
    location: ref(null),
    address: ref(null),
    cartList: ref([]),
    cartObj: ref(null),
    nowList: ref([]),
    queryVal: ref(null),
    chooseGoodsList: ref([]),
    loginCodeItem: ref(null),
    goodsComment: ref([]),
    communityObj: ref(null),
    recommend: ref(null),
    hasDing: ref(platform.storage.get<boolean>('hasDing') ?? true),
    unReadMsg: ref(null),
    titleObj: ref(null),
    shareCode: ref(null),
    freight: ref(null),
    selectAddress: ref(null),
    onGoshop: ref(platform.storage.get<'seller' | 'buyer'>('onGoshop') ?? 'seller'),
    companyConfig: ref({}),
    session: ref(null),
    wxcode: ref(null),
    groupVal: ref(null),
  }
}

export type State = ReturnType<typeof createState>
