/*
 * Keeps the chosen tab, the filters, the counts and the rows of the team page in one reactive
 * object. A change of tab, text or choice is first written to that state; getData then builds the
 * request from it and hands it to the pager. takeRows picks the rows and figures out of each
 * answer, and countTabs notes the total for the tab's title. The levels to choose from come by a
 * request of their own. begin only sets state, so the caller still has to start the loading.
 */
import { computed, type Ref, reactive, ref, shallowRef } from 'vue'
import { serverPath } from '@/common/ajax'
import { QUIET } from '@/common/ajax/options'
import type { TeamAnswer, TeamFigures, TeamLevel, TeamRow } from '@/common/api/team/members'
import { readPath } from '@/common/method'
import { useApp } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import { useLoad } from '@/components/page/load'
import { type Choice, inviteChoices, levelChoices, levelValue, readLevelValue } from './choices'
import { listSections } from './sections'
import { configuredTabs, FIRST_TAB, LIST, listFields, type TeamScope, tabsOf, withCount } from './tabs'

/** The tabs of the team page with their counts, the filters, and the rows that they choose. */
export function useTeamList(scope: TeamScope, pager: Readonly<Ref<PagerHandle<TeamRow> | null>>) {
  const { $ajax, store } = useApp()

  const rows = shallowRef<TeamRow[]>([])
  /** The team's figures, as some lists bring them along. */
  const figures = shallowRef<TeamFigures>()
  const chosenTab = ref(0)
  const filter = reactive({ query_str: '', vip_level: '', invite_type: '', type: '' })
  /** By the index of the tab. */
  const totals = reactive(new Map<number, number>())
  const levels = shallowRef<TeamLevel[]>()
  const inviteCounts = shallowRef<TeamAnswer['invite_type_count']>()

  const settings = computed(() => store.mine.member ?? {})
  const tabs = computed(() => tabsOf(scope, settings.value))
  // An index without a tab falls back to the first: a chosenTab of 2 with only two tabs gives 0.
  const current = computed(() => (tabs.value[chosenTab.value] ? chosenTab.value : 0))
  const tab = computed(() => tabs.value[current.value] ?? FIRST_TAB)
  const listType = computed(() => tab.value.list_type)
  const isOperators = computed(() => !!tab.value.param?.operator_flag)
  const isFiltered = computed(() => !!(filter.vip_level || filter.query_str))
  const shown = computed(() =>
    listSections(scope, store.mine, {
      companyType: store.companyType,
      listType: listType.value,
      hasLevels: !!levels.value,
    }),
  )
  // The totals are those of unfiltered lists, so the titles drop them while a level or a text
  // filters the rows.
  const titles = computed(() =>
    tabs.value.map(({ title }, index) => (isFiltered.value ? title : withCount(title, totals.get(index)))),
  )

  const choices = computed(() =>
    shown.value.showDirectSearch
      ? inviteChoices(scope.level ? inviteCounts.value : undefined)
      : levelChoices(levels.value ?? [], isOperators.value),
  )
  const active = computed(() =>
    shown.value.showDirectSearch ? filter.invite_type : levelValue(filter, isOperators.value),
  )

  const levelRequest = useLoad(
    () => {
      const operators = isOperators.value ? { operator_flag: true } : {}
      const params = { list_type: current.value, user_id: scope.id, ...operators }
      return $ajax('/api/vip/team/directlyNumberList', params, QUIET)
    },
    {
      on: 'call',
      done(data) {
        if (data) levels.value = data
      },
    },
  )

  // Levels are of no use where the kind of invitation is chosen instead. Configured tabs get them
  // only if the settings ask for it.
  function getAllLevels() {
    if (shown.value.showDirectSearch) return
    if (!configuredTabs(scope, settings.value) || settings.value.team?.showLevel) levelRequest.reload()
  }

  function takeRows(data: unknown, isReload: boolean) {
    const { invite_type_count, mine } = data as TeamAnswer
    inviteCounts.value = invite_type_count
    // Only a reload renews figures that are already there; a new tab or filter keeps them. An
    // answer without mine never clears them.
    if (isReload || !figures.value) figures.value = mine ?? figures.value
    const found = readPath(data, tab.value.transformData ?? '')
    return Array.isArray(found) ? (found as TeamRow[]) : []
  }

  function countTabs(total: number) {
    // The total of a filtered list would be wrong for the tab as a whole, so it isn't noted.
    if (!shown.value.showTab || scope.level || isFiltered.value || filter.invite_type || filter.type) return
    // Has to come before totals.set, as it relies on the map still being empty. With two tabs, 1 -
    // current is the other one: 0 gives 1, and 1 gives 0.
    if (!totals.size && tabs.value.length === 2) countTab(1 - current.value)
    totals.set(current.value, total)
  }

  function countTab(index: number) {
    const { url, param } = tabs.value[index] ?? FIRST_TAB
    const whose = scope.id ? { user_id: scope.id } : {}
    // One row is enough, because only the total of the page is read. The tab's own param comes
    // last and wins.
    const params = { page: 1, num: 1, ...whose, ...(index ? {} : { query_str: '' }), ...param }
    $ajax(serverPath(url), params, QUIET).done(({ page }) => totals.set(index, page?.total ?? 0))
  }

  /** Without a page: those already seen, again. */
  function getData(n?: number) {
    if (!shown.value.showList) return pager.value?.empty()
    // Read before the request goes out, so a change of tab meanwhile doesn't alter how this answer
    // is treated.
    const isOnePage = listType.value === LIST.levels
    const parm = listFields(scope, settings.value, tab.value, filter)
    pager.value?.init({
      url: serverPath(tab.value.url),
      parm,
      n,
      // Calls with page 1 come from a tab, a search or a choice and don't count as a reload; only
      // a call without a page does.
      fn: (data: unknown) => takeRows(data, !n),
      ...QUIET,
      done({ page }) {
        countTabs(page?.total ?? 0)
        // The levels come in a single answer, so the pager must not ask for a second page.
        if (isOnePage && pager.value) pager.value.hasmore = false
      },
    })
  }

  /** A filter that the new tab doesn't show mustn't go on working unseen. */
  function changeTab(index: number) {
    // Clears the old rows at once, as they may have another shape than those of the new tab.
    // chosenTab must be set before shown is read below, because shown depends on the tab.
    rows.value = []
    chosenTab.value = index
    Object.assign(filter, { vip_level: scope.level, type: '' })
    if (!shown.value.showDirectSearch) filter.invite_type = ''
    getAllLevels()
    getData(1)
  }

  function search(text: string) {
    filter.query_str = text
    getData(1)
  }

  function choose({ value, count }: Choice) {
    const isInviteType = shown.value.showDirectSearch
    Object.assign(filter, isInviteType ? { invite_type: value } : readLevelValue(value, isOperators.value))
    // A kind of invitation known to have nobody empties the list without a request. '全部' has an
    // empty value and is asked for even at 0, and so is each level.
    if (isInviteType && value && count === 0) pager.value?.empty()
    else getData(1)
  }

  /** Sets the tab that the page begins with. */
  function begin(index: number) {
    chosenTab.value = index
    filter.vip_level = scope.level
  }

  return reactive({
    rows,
    figures,
    current,
    titles,
    listType,
    shown,
    choices,
    active,
    begin,
    getAllLevels,
    getData,
    changeTab,
    search,
    choose,
  })
}
