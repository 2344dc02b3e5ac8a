/*
 * Keeps what an agent trades with: their record, the stock mode, the selling pools and the goods
 * and member of a shift. The state is one reactive object handed out as refs, so that it can be
 * reset in place, while the last chosen pool id and the login check of the list live beside it.
 * Pools come in through `getPolicyList`, which waits for the home configuration, asks the server
 * if it must, splits the answer into lists and then chooses a pool. The other getters of pools go
 * through it and differ in what they do with a failure. Each request is tied to the login that
 * sent it, so a late answer never lands in the next user's state.
 */
import { defineStore, type Pinia } from 'pinia'
import { computed, reactive, toRefs } from 'vue'
import { platform } from '@/platform'
import { NO_REASON } from '../ajax/answer'
import { isRefusal } from '../ajax/refused'
import type { Failure, Id } from '../api'
import type { AgentRecord, SellingPolicy } from '../api/dealer'
import type { AgentStockGoods, ShiftMember } from '../api/warehouse'
import { isGiven, isOff, isSameId } from '../method/record'
import type { Services } from '../services'
import { watchLogin } from './login'
import type { PolicyList, StockMode, WarehouseState, WarehouseStore } from './types'

/** All of it is the user's: the next one begins with a fresh one. */
const createState = (): WarehouseState => ({
  agent: null,
  shiftMember: platform.windowStorage.get('shiftMember') ?? null,
  shiftGoods: null,
  hasEnterPick: false,
  dhType: 'offline',
  allPolicyList: null,
  policyList: null,
  accountPolicyList: null,
  policy: null,
  accountPolicy: null,
})

/**
 * Has no leading slash, because it is compared with the routes of the page stack. The slash is
 * added for the redirect.
 */
const JOIN_PAGE = 'pages_sub/agent/index'

/** Only an agent's record tells whether they are activated. */
export const isAgent = (record?: AgentRecord | null): record is AgentRecord => isGiven(record?.activated)

/** In place of the page on top. Whoever has come to the login from an invitation goes back to that. */
function openJoinPage() {
  const { pages } = platform
  // The second entry from the end is the page below the top one. With a single page there is none,
  // and the redirect is taken.
  if (pages.entries.at(-2)?.route === JOIN_PAGE) pages.navigateBack()
  else pages.redirectTo(`/${JOIN_PAGE}`)
}

export function createWarehouseStore(services: Services, pinia: Pinia): WarehouseStore {
  return defineStore('warehouse', () => {
    // The refs below point into this object. It has to be changed in place, as `forget` does: a
    // new object would leave them on the old values.
    const state = reactive(createState())
    const { agent, shiftMember, shiftGoods, hasEnterPick, dhType } = toRefs(state)
    const { allPolicyList, policyList, accountPolicyList, policy, accountPolicy } = toRefs(state)

    /** The pool that the user chose last to buy in. */
    let chosenId: Id | undefined
    /** Whether the held pools were given to the login held now: a visitor's aren't the dealer's. */
    let isListCurrent = () => false

    // An empty or missing list of levels lets everybody in, and so does a level that is unknown or
    // 0. With levels 2 and 3 listed, level 1 is kept out and level 3 is let in.
    const isCloudShown = computed(() => {
      const { showBtn, showCloudLevel } = services.store.mine.warehouse
      const level = agent.value?.level
      return !!showBtn && (!showCloudLevel?.length || !level || showCloudLevel.includes(level))
    })
    // Only a dealer company is held to the switch. `dhType` itself is left alone, so the user's
    // choice returns once the switch allows it.
    const dhTypeGetter = computed<StockMode>(() =>
      services.store.companyType !== 'dealer' || isCloudShown.value ? dhType.value : 'offline',
    )

    // A move to another pool ends a stock mode that was only brought along, and the user's own one
    // comes back. The ids must be compared before `chosenId` is overwritten, or no move would ever
    // be noticed. Null removes the stored id, but `chosenId` stays until the choices are read
    // again.
    function setPolicy(pool: SellingPolicy | null) {
      policy.value = pool
      if (pool) {
        const ownType = platform.storage.get<StockMode>('ownDhType')
        if (ownType && !isSameId(pool.policyId, chosenId)) setDHType(ownType)
        chosenId = pool.policyId
        platform.storage.set('policy_id', chosenId)
      } else {
        platform.storage.remove('policy_id')
      }
    }

    /** A choice among accounts never moves what the user buys into another pool. */
    function setAccountPolicy(pool: SellingPolicy | null) {
      accountPolicy.value = pool
    }

    // The login is noted along with the list, so that a later call can tell whom it was given to.
    // Null stays null in the derived lists and means not loaded, unlike an empty list. A pool
    // without `rechargeShow` is listed among the accounts, but one without `policyEnable` can't be
    // bought in.
    function setPolicyList(list: PolicyList | null) {
      isListCurrent = watchLogin(services)
      allPolicyList.value = list
      accountPolicyList.value = list?.filter(({ rechargeShow }) => !isOff(rechargeShow)) ?? null
      policyList.value = list?.filter(({ policyEnable }) => policyEnable) ?? null
    }

    // Tries the wanted id, then the first pool, then null. An undefined `wanted` also falls back
    // to `chosenId`, since that is how default parameters work.
    const choose = (pools: SellingPolicy[] | null, wanted = chosenId) =>
      pools?.find(({ policyId }) => isSameId(policyId, wanted)) ?? pools?.[0] ?? null

    function askToJoin() {
      if (services.store.companyType === 'dealer') openJoinPage()
    }

    // Resolves only with a record that has `activated`. A failed request rejects with its failure.
    // A missing profile, a changed login or an answer without a record rejects with nothing, so
    // callers can't count on a reason.
    async function getAgent(force?: boolean): Promise<AgentRecord> {
      if (agent.value && !force) return agent.value
      await services.store.getProfile().catch(() => Promise.reject())
      const isSameLogin = watchLogin(services)
      const { data } = await services
        .$ajax('/api/agent/detail', {}, { noAlert: true })
        .promise()
        .catch((failure) => {
          // Neither an unreachable server nor a missing login says that the user is no agent. Nor does a refusal
          // to one who is known to be: pages ask again on each return.
          if (isRefusal(services, failure) && isSameLogin() && !agent.value) askToJoin()
          return Promise.reject(failure)
        })
      // Somebody else has signed in meanwhile. The record is not theirs and must be neither kept
      // nor used to open a page.
      if (!isSameLogin()) return Promise.reject()
      // Runs before the rejection below, so that a record the server no longer has is dropped and
      // the next call asks again.
      setAgent(isAgent(data) ? data : null)
      if (!isAgent(data)) {
        askToJoin()
        return Promise.reject()
      }
      // The promise still resolves, with the record of an agent who has yet to make the first
      // purchase.
      if (isOff(data.activated)) platform.pages.redirectTo('/pages_sub/warehouse/purchase_number')
      return data
    }

    async function getPolicyList(force?: boolean): Promise<PolicyList | undefined> {
      await services.store.getHomeConfig()
      if (!services.store.mine.warehouse.hasPolicy) {
        setPolicyList(null)
        setPolicy(null)
        return undefined
      }
      // An empty list counts as loaded and isn't asked for again under the same login. Another
      // login makes even a full list stale.
      if (force || !allPolicyList.value || !isListCurrent()) {
        const isSameLogin = watchLogin(services)
        const { data } = await services
          .$ajax('/api/policy/bank/allaccount', {}, { canNoToken: true, noAlert: true })
          .promise()
        // Starts over for the login held now. It is forced, because a list may be held already.
        if (!isSameLogin()) return getPolicyList(true)
        // The amounts are put on the array itself, so the full list carries them. The lists
        // filtered from it don't.
        const amounts = { amtAvailable: data?.amtAvailable ?? 0, amtTotal: data?.amtTotal ?? 0 }
        const pools = (data?.policyList ?? []).map((pool) => ({
          ...pool,
          policyName: pool.policyName || pool.name,
        }))
        setPolicyList(Object.assign(pools, amounts))
      }
      // Chosen among the enabled pools only. One that has been switched off gives way to the first
      // that is left.
      const pool = choose(policyList.value)
      // Whoever signs in next would take over what a visitor was given as their own choice.
      if (services.token.token) setPolicy(pool)
      else policy.value = pool
      return allPolicyList.value ?? undefined
    }

    // Never rejects: after a failure it returns the pool held before, or null.
    async function getPolicy(): Promise<SellingPolicy | null> {
      await getPolicyList().catch(() => {})
      return policy.value
    }

    // Throws only if the feature is on and no pool is held; otherwise the failure is swallowed and
    // the held pool or null returned. A server that answers with no pools gives null without
    // throwing, so callers must check for it.
    async function requirePolicy({ force = false, tells = false } = {}): Promise<SellingPolicy | null> {
      await getPolicyList(force).catch((failure?: Failure) => {
        if (!services.store.mine.warehouse.hasPolicy || policy.value) return
        if (tells) platform.feedback.toast(failure?.msg || NO_REASON)
        throw failure
      })
      return policy.value
    }

    async function getAccountPolicyList(force?: boolean): Promise<SellingPolicy[] | null> {
      await getPolicyList(force)
      // With no account chosen yet the id is undefined, so `choose` tries the pool that the user
      // buys in before it takes the first.
      setAccountPolicy(choose(accountPolicyList.value, accountPolicy.value?.policyId))
      return accountPolicyList.value
    }

    function setDHType(mode: StockMode) {
      dhType.value = mode
      platform.storage.set('dhType', mode)
      platform.storage.remove('ownDhType')
    }

    // Switches the mode for a while and remembers the user's own. `setDHType` removes `ownDhType`,
    // so it must be read before and written after. If the own mode is offline, bringing online
    // stores offline as the own one, and bringing offline again leaves nothing stored. A second
    // change in a row still keeps the first own mode.
    function bringDHType(mode: StockMode) {
      const ownType = platform.storage.get<StockMode>('ownDhType') ?? dhType.value
      setDHType(mode)
      if (mode !== ownType) platform.storage.set('ownDhType', ownType)
    }

    // Takes the choices from storage and picks from the list already held, so the pool is null
    // until one is loaded.
    function readChoices() {
      dhType.value = platform.storage.get('dhType') ?? 'offline'
      chosenId = platform.storage.get('policy_id')
      policy.value = choose(policyList.value)
    }
    readChoices()

    function setAgent(record: AgentRecord | null) {
      agent.value = record
    }

    return {
      agent,
      shiftMember,
      shiftGoods,
      hasEnterPick,
      dhType,
      allPolicyList,
      policyList,
      accountPolicyList,
      policy,
      accountPolicy,
      isCloudShown,
      dhTypeGetter,
      setAgent,
      setMember(member: ShiftMember | null) {
        shiftMember.value = member
        platform.windowStorage.set('shiftMember', member)
      },
      setGoods(goods: AgentStockGoods[] | null) {
        shiftGoods.value = goods
      },
      setHasEnterPick(on: boolean) {
        hasEnterPick.value = on
      },
      setDHType,
      bringDHType,
      setPolicy,
      setAccountPolicy,
      setPolicyList,
      // The fresh state has the default stock mode, so the choices must be read after it. Storage
      // isn't cleared here: whatever it holds by now is taken up again.
      forget() {
        Object.assign(state, createState())
        readChoices()
      },
      readChoices,
      getAgent,
      getPolicyList,
      getPolicy,
      requirePolicy,
      getAccountPolicyList,
    }
  })(pinia)
}
