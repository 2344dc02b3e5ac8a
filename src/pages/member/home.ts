/*
 * Keeps the state and the requests of the member home and hands them out as one reactive object.
 * Control runs from show through the shop to login, and only a profile lets loadData start the
 * member's requests. A member request that fails for want of a login sends control back to login.
 * The rights are loaded on a path of their own, since they can be asked for without a token;
 * refresh starts both paths.
 */
import { computed, reactive, ref, watch } from 'vue'
import { QUIET } from '@/common/ajax/options'
import type { Failure } from '@/common/api'
import type { SettlementPeriod, VipSettlement, VipTeamStatistics } from '@/common/api/member/home'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { useLoad } from '@/components/page/load'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'

export type MemberHome = ReturnType<typeof useMemberHome>

/**
 * Requests with this option are started by reload, so that loadData and loadRights decide when and
 * whether they run.
 */
const ON_CALL = { on: 'call' } as const
const PATIENCE_MS = 1000

/** What the member home shows. Each request fills a part of its own, which stays when the next one fails. */
export function useMemberHome(askLogin: () => void) {
  const services = useApp()
  const { $ajax, store, token } = services
  const settings = computed(() => store.mine.member ?? {})
  const isCommission = computed(() => store.companyType === 'commission')

  const hasNoProfile = ref(false)
  const teamStatistics = ref<VipTeamStatistics>()
  const settlementKey = ref<SettlementPeriod>('today')
  /** The newest answer for each period. */
  const settle = reactive<Partial<Record<SettlementPeriod, VipSettlement | null>>>({})

  // The loading sign is asked for only the first time; later refreshes happen behind what is
  // already shown.
  const member = useLoad(({ isFirst }) => $ajax('/api/vip/index', {}, { loading: isFirst }), ON_CALL)
  const inviter = useLoad(() => $ajax('/api/vip/vip_team/team_statistics'), {
    ...ON_CALL,
    done(data) {
      if (data) teamStatistics.value = data
    },
  })
  const team = useLoad(() => $ajax('/api/vip/team/overview'), ON_CALL)
  const rights = useLoad(() => $ajax('/api/vip/policyset/vip_exclusive', {}, { canNoToken: true }), ON_CALL)
  const objective = useLoad(() => $ajax('/api/vip/examine/notice', {}, QUIET), ON_CALL)
  const statics = useLoad(() => $ajax('/api/vip/sale/statistics'), ON_CALL)
  const schedule = useLoad(() => $ajax('/api/vip/benefit/progress/marketBonus', {}, QUIET), ON_CALL)

  const hasFailed = computed(() => hasNoProfile.value || !!member.failure)
  /** At first the parts appear together, so that none pushes another aside. A late one holds up nobody. */
  const isDrawn = ref(false)
  const patience = useTimer()

  // The period changes even if the request fails or the setting is off. Each answer is stored
  // under the type it was asked for, so a late one can't land in another period. A failure leaves
  // the older answer, whereas an answer without data is stored as it is.
  async function chooseSettlement(type: SettlementPeriod) {
    settlementKey.value = type
    if (!settings.value.showSettlementIncome) return
    const request = $ajax('/api/vip/award/settlement', { type }, { loading: !settle[type] })
    const answer = await request.promise().catch(() => undefined)
    if (answer) settle[type] = answer.data
  }

  function loadData() {
    const loads = [member.reload(), inviter.reload(), team.reload()]
    if (isCommission.value) {
      loads.push(statics.reload(), chooseSettlement(settlementKey.value))
      if (settings.value.objective) loads.push(objective.reload())
      if (settings.value.salesSchedule) loads.push(schedule.reload())
    }
    const show = () => {
      isDrawn.value = true
    }
    Promise.all(loads).then(show)
    // Draws the parts after a second if a load is still pending. If show runs twice, it only sets
    // true again.
    patience.start(show, PATIENCE_MS)
  }

  // The company type is read after the wait, so that one which arrives with the config counts. A
  // failed config doesn't stop the rights.
  async function loadRights() {
    await store.getHomeConfig().catch(() => {})
    if (!isCommission.value) rights.reload()
  }

  /** A server that can't be reached ends no login. */
  function endLapsedLogin(failure?: Failure) {
    // Without a token the login counts as lapsed, whatever the failure was.
    const hasLapsed = !token.token || isLoginMissing(services, failure)
    const isMembersOnly = isCommission.value || store.companyType === 'dealer'
    if (hasLapsed && isMembersOnly) token.logout({ isForced: true })
  }

  // The profile is fetched with force where there is no token. With force, askLogin runs even if
  // the profile came.
  async function login(force = false) {
    // The profile outlasts a login that has lapsed.
    hasNoProfile.value = await store.getProfile(force || !token.token).then(
      () => false,
      (failure) => {
        endLapsedLogin(failure)
        return true
      },
    )
    if (force) askLogin()
    // Without a profile no load follows that could end the pull-down, so it is stopped here.
    if (hasNoProfile.value) platform.pages.stopPullDownRefresh()
    else loadData()
  }

  // Runs login only when the value turns from false to true, so a failure that persists doesn't
  // start a loop.
  watch(
    () => isLoginMissing(services, member.failure),
    (isMissing) => void (isMissing && login()),
  )

  async function show() {
    await store.getShop().catch(() => {})
    await login()
  }

  return reactive({
    settings,
    isCommission,
    hasFailed,
    isDrawn,
    member,
    record: computed(() => (hasFailed.value ? undefined : member.data)),
    teamStatistics,
    team,
    rights,
    objective,
    statics,
    schedule,
    settlementKey,
    settle,
    chooseSettlement,
    loadData,
    loadRights,
    login,
    show,
    refresh: () => void Promise.all([show(), loadRights()]),
  })
}
