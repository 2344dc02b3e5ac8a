import { nextTick, watch } from 'vue'
import type { ExpressionConfig } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { useApp } from '@/common/services'
import { valueNow } from './current'
import { exactNumber } from './format'
import { serverDecisions } from './linkage'
import { givenValue } from './values'
import { hasField, type Widget, type WidgetMap } from './widgets'

/** A formula may read another, whose answer sets it off. Those that read each other would never end. */
const LONGEST_CHAIN = 10
const underWay = new WeakMap<WidgetMap, Set<Promise<unknown>>>()

/** Notes work that may yet change the form. It must not reject. */
export function expectChange(allItem: WidgetMap, work: Promise<unknown>) {
  const all = underWay.get(allItem) ?? new Set()
  underWay.set(allItem, all.add(work))
  work.then(() => all.delete(work))
}

/** Resolves once all that follows from the user's last change has reached the form. */
export async function settled(allItem: WidgetMap) {
  for (let round = 0; round < LONGEST_CHAIN; round++) {
    await nextTick()
    const all = underWay.get(allItem)
    if (!all?.size) return
    await Promise.all(all)
  }
}

/** `noNumber` is sent for a number field that is empty; undefined leaves it out. */
function formulaInputs({ referenceKeys }: ExpressionConfig, allItem: WidgetMap, noNumber?: number) {
  const sources = (referenceKeys ?? []).map((key) => allItem[key]).filter(hasField)
  return Object.fromEntries(
    sources.map((source) => {
      const value = valueNow(source, allItem)
      if (source.customField.type !== 'NUMBER') return [source.field, value]
      return [source.field, isEmpty(value) ? noNumber : exactNumber(value)]
    }),
  )
}

interface Question {
  expressionConfig: ExpressionConfig
  noNumber?: number
  take(result: unknown): void
}

/** Keeps a widget's formula, and those of its rules that the server decides, up to date with the form. */
export function useExpressions(
  item: () => Widget,
  allItem: () => WidgetMap,
  write: (value: unknown) => void,
) {
  const { $ajax } = useApp()

  function getFormula(widget: Widget): Question[] {
    const { useExpression, expressionConfig } = widget.customField ?? {}
    if (!useExpression || !expressionConfig || (widget.recordId && expressionConfig.onlyUpdateAtAdded))
      return []
    const take = (result: unknown) => {
      if (result !== null && result !== undefined) write(givenValue(widget, result))
    }
    return [{ expressionConfig, take }]
  }

  /** Asks whenever the inputs change. Returns the function that ends it. */
  function follow({ formId = '' }: Widget, { expressionConfig, noNumber, take }: Question) {
    return watch(
      () => JSON.stringify(formulaInputs(expressionConfig, allItem(), noNumber)),
      (inputs, _, onOutdated) => {
        let isNewest = true
        onOutdated(() => {
          isNewest = false
        })
        const body = { formId, expressionId: expressionConfig.id, preData: JSON.parse(inputs) }
        const asked = $ajax('/api/form/expression/result', body, {
          type: 'post',
          isJson: true,
          noAlert: true,
        })
        const taken = asked.promise().then(({ data }) => data && isNewest && take(data.result))
        expectChange(allItem(), Promise.allSettled([taken]))
      },
      { immediate: true },
    )
  }

  watch(
    item,
    (widget, _, onGone) => {
      const hasPlace = !widget.hiddenOnAdding || widget.isEdit
      const decisions = hasPlace ? serverDecisions(widget).map((one) => ({ ...one, noNumber: 0 })) : []
      for (const question of [...getFormula(widget), ...decisions]) onGone(follow(widget, question))
    },
    { immediate: true },
  )
}
