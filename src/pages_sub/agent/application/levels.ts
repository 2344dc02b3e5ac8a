/*
 * Keeps the level and the joining condition a user has picked, and asks for each on a sheet of the
 * given picker. Picking a level sets both, so a level has to be picked before the sheet of
 * conditions has anything to show.
 */
import { type Ref, shallowRef } from 'vue'
import type { AgentCondition, AgentLevel } from '@/common/api/agent'
import type { ShowPicker } from '@/components/picker/vPicker.vue'

export const NO_INVITING = { content: '当前暂无邀请权限，请联系公司', confirmText: '知道了' }

/** The level that the user picks, with the condition of joining it. */
export function useLevelChoice(picker: Readonly<Ref<{ show: ShowPicker } | null>>) {
  const level = shallowRef<AgentLevel>()
  const condition = shallowRef<AgentCondition>()

  function chooseLevel(levels?: AgentLevel[] | null) {
    if (!levels?.length) return
    const list = levels.map((one) => ({ ...one, value: one.level }))
    picker.value?.show({ title: '选择级别', list, activeItems: level.value?.level }).done((chosen) => {
      const [first, second] = chosen.conditions ?? []
      level.value = chosen
      // A lone condition that can be selected is taken at once. Otherwise this clears the one kept
      // from the previous level, which may not belong to this one.
      condition.value = first?.selectable && !second ? first : undefined
    })
  }

  function chooseCondition() {
    const list = level.value?.conditions?.map((one) => ({
      ...one,
      name: one.title,
      disabled: !one.selectable,
    }))
    if (!list?.length) return
    picker.value
      ?.show({ title: '选择加入条件', list, activeItems: condition.value?.title })
      .done((chosen) => {
        if (chosen.selectable) condition.value = chosen
      })
  }

  return { level, condition, chooseLevel, chooseCondition }
}
