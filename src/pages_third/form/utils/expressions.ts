import { nextTick, watch } from 'vue'
import { noneIfRefused } from '@/common/ajax/refused'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure } from '@/common/api'
import type { ExpressionConfig } from '@/common/api/form'
import { isEmpty } from '@/common/method/form'
import { isSameForm } from '@/common/method/record'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { valueNow } from './current'
import { exactNumber } from './format'
import { serverDecisions } from './linkage'
import { givenValue } from './values'
import { hasField, type Widget, type WidgetMap } from './widgets'

/** A formula may read another, whose answer sets it off. Those that read each other would never end. */
const LONGEST_CHAIN = 10

interface Work {
  underWay: Set<Promise<unknown>>
  /** The formulas that got no answer: how to ask again, why there was none, and whether an older result stands. */
  unanswered: Map<() => void, { failure: Failure; isBehind: boolean }>
  /** The user knows of the older results. */
  isWarned?: boolean
}
const works = new WeakMap<WidgetMap, Work>()

function workOn(allItem: WidgetMap): Work {
  const work: Work = works.get(allItem) ?? { underWay: new Set(), unanswered: new Map() }
  works.set(allItem, work)
  return work
}

/** Notes work that may yet change the form. It must not reject. */
export function expectChange(allItem: WidgetMap, work: Promise<unknown>) {
  const { underWay } = workOn(allItem)
  underWay.add(work)
  work.then(() => underWay.delete(work))
}

/**
 * Resolves once all that follows from the user's last change has reached the form. Formulas without an answer are
 * asked again: if there is none now either, the user is told, and it rejects.
 */
export async function settled(allItem: WidgetMap) {
  const work = workOn(allItem)
  const { underWay, unanswered } = work
  await nextTick()
  for (const ask of [...unanswered.keys()]) ask()
  for (let round = 0; round < LONGEST_CHAIN && underWay.size; round++) {
    await Promise.all(underWay)
    await nextTick()
  }
  for (const { failure, isBehind } of unanswered.values()) {
    if (failure.isCut) platform.feedback.toast('有数据未能算出，请检查网络后重试', { duration: 3000 })
    else if (isUnanswered(failure)) {
      // A server that breaks down over a formula each time would never let the form be saved.
      if (!isBehind || work.isWarned) continue
      work.isWarned = true
      platform.feedback.toast('有数据未能重新算出，请核对后再点一次', { duration: 3000 })
    }
    throw failure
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

/** The fields as they were before the user has changed any. */
const asOpened = (allItem: WidgetMap): WidgetMap =>
  Object.fromEntries(
    Object.entries(allItem).map(([key, widget]) => [key, widget && { ...widget, value: widget.given }]),
  )

interface Question {
  expressionConfig: ExpressionConfig
  noNumber?: number
  /** Whether the user has entered something else since the question came up. */
  isEntered?(): boolean
  /** Whether what the field was opened with stays as long as no input changes. */
  isToStay?(): boolean
  take(result: unknown): void
}

/** Keeps a widget's formula, and those of its rules that the server decides, up to date with the form. */
export function useExpressions(
  item: () => Widget,
  allItem: () => WidgetMap,
  write: (value: unknown) => void,
) {
  const services = useApp()

  function getFormula(widget: Widget): Question[] {
    const { useExpression, expressionConfig } = widget.customField ?? {}
    if (!useExpression || !expressionConfig || (widget.recordId && expressionConfig.onlyUpdateAtAdded))
      return []
    const isEntered = () => widget.value !== widget.given && !isEmpty(widget.value)
    const take = (result: unknown) => {
      if (result === null || result === undefined || isEntered()) return
      write(givenValue(widget, result))
      widget.given = widget.value
    }
    const isToStay = () =>
      !!widget.rowMark &&
      !!expressionConfig.onlyUpdateAtAdded &&
      !isEmpty(widget.value) &&
      isSameForm(
        formulaInputs(expressionConfig, allItem()),
        formulaInputs(expressionConfig, asOpened(allItem())),
      )
    return [{ expressionConfig, isEntered, isToStay, take }]
  }

  /** Asks whenever the inputs change. Returns the function that ends it. */
  function follow(widget: Widget, question: Question) {
    const { expressionConfig, noNumber, isEntered, isToStay, take } = question
    return watch(
      () => JSON.stringify(formulaInputs(expressionConfig, allItem(), noNumber)),
      (inputs, last, onOutdated) => {
        // A reload may have brought back what the user has entered over the result.
        if (last === undefined && (isEntered?.() || isToStay?.())) return
        if (isEntered) widget.given = widget.value
        const work = workOn(allItem())
        const { unanswered } = work
        work.isWarned = false
        const body = {
          formId: widget.formId ?? '',
          expressionId: expressionConfig.id,
          preData: JSON.parse(inputs),
        }
        let isNewest = true
        onOutdated(() => {
          isNewest = false
          unanswered.delete(ask)
        })

        function ask() {
          unanswered.delete(ask)
          const taken = services
            .$ajax('/api/form/expression/result', body, { type: 'post', isJson: true, noAlert: true })
            .promise()
            .catch(noneIfRefused(services))
            .then(
              (answer) => answer?.data && isNewest && take(answer.data.result),
              (failure) => {
                const isBehind = !!isEntered && !isEntered() && !isEmpty(widget.value)
                if (isNewest) unanswered.set(ask, { failure, isBehind })
              },
            )
          expectChange(allItem(), Promise.allSettled([taken]))
        }
        ask()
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
