/**
 * Names the tabs and picks them by belong type: 2 has its own list, and enterprise chat takes the
 * tasks from type 1 only.
 */
export const TAB_NAMES = {
  info: '资料',
  order: '订单',
  task: '任务',
  leida: '动态雷达',
  record: '记录',
  storeCard: '储值卡',
  bussiness: '业务机会',
}

export type TabKey = keyof typeof TAB_NAMES

export function tabsOf(belongType: number | undefined, isChat: boolean): TabKey[] {
  if (belongType === 2) return ['info', 'order', 'record', 'bussiness']
  const tabs: TabKey[] = ['info', 'order', 'task', 'leida', 'record', 'storeCard']
  return isChat && belongType === 1 ? tabs.filter((key) => key !== 'task') : tabs
}
