/*
 * Builds the state of the central store as a record of refs. What belongs to the user comes from
 * `createPersonalState` as one reactive object, which `toRefs` splits into linked refs; the shared
 * members get a ref each. Storage is read while the state is being created, so choices saved
 * earlier are there from the start.
 */
import { markRaw, type Ref, reactive, ref, shallowRef, type ToRefs, toRefs } from 'vue'
import { platform } from '@/platform'
import { createEvents } from '@/platform/events'
import type { EventHub, PersonalState, RootState, StoreEvents } from './types'

type Refs<T> = { [K in keyof T]: Ref<T[K]> }

function createEventHub(): EventHub {
  const { on, once, emit } = createEvents<StoreEvents>()
  return { on, once, fire: emit }
}

/** What the user has chosen and storage keeps. */
export const readChoices = (): Pick<PersonalState, 'hasDing' | 'onGoshop' | 'workplace'> => ({
  hasDing: platform.storage.get('hasDing') ?? true,
  onGoshop: platform.storage.get('onGoshop') ?? 'seller',
  workplace: platform.storage.get('workplace') ?? null,
})

/** At a change of user a fresh one takes its place. */
export const createPersonalState = (): PersonalState => ({
  hasLogin: false,
  userInfo: null,
  unReadMsg: null,
  address: null,
  cartList: [],
  cartObj: null,
  nowList: [],
  recommend: null,
  workplaces: null,
  chooseGoodsList: [],
  goodsComment: [],
  communityObj: null,
  shareCode: null,
  freight: null,
  selectAddress: null,
  session: null,
  wxcode: null,
  groupVal: null,
  memories: markRaw(new Map()),
  ...readChoices(),
})

/**
 * `emmit` is left out because it is handed over bare, not as a ref.
 */
type SharedState = Omit<RootState, keyof PersonalState | 'emmit'>

export function createState(): Refs<SharedState> & ToRefs<PersonalState> & Pick<RootState, 'emmit'> {
  // The personal refs write through to their common reactive object. `memories` is marked raw, so
  // entries added to that map trigger no watcher.
  return {
    emmit: createEventHub(),
    navigateToClicked: ref(false),
    homeConfig: shallowRef(null),
    shop: ref(null),
    loginStatus: ref(1),
    appCheck: ref(true),
    location: ref(null),
    queryVal: ref(null),
    loginCodeItem: ref(platform.windowStorage.get('loginCodeItem') ?? null),
    titleObj: ref(null),
    companyConfig: ref({}),
    ...toRefs(reactive(createPersonalState())),
  }
}

export type State = ReturnType<typeof createState>
