/*
 * Answers the requests for form definitions and for listing, adding, changing and removing
 * records, and works out single formulas. Each handler first finds the form, which then decides
 * what is allowed through its views, relations, closed and expressions. Sent values pass through
 * readValues before they are stored, both for new records and for edits. Edits and removals also
 * go through findOpenRecord. Lists are filtered first and then cut into pages, so the total counts
 * all the matches.
 */
import type { FieldData, QueryFieldsFilter } from '@/common/api/form'
import {
  type Area,
  endpoint,
  flag,
  json,
  listOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  Told,
  text,
} from '../../endpoint'
import { nextId, serialNumber } from '../../model/ids'
import type { Place } from '../../world'
import { toDefinition, toListed, toSet } from './answers'
import { readValues } from './checks'
import type { Form } from './forms/parts'
import { containsText, toFilter } from './search'
import {
  findField,
  findForm,
  findRecord,
  recordsOf,
  relatedForm,
  type StoredRecord,
  storedRecords,
} from './store'

/**
 * If readValues throws, nothing has been stored yet.
 */
export function addRecord(place: Place, form: Form, sent: FieldData, id = nextId(place)): StoredRecord {
  const values = readValues(place, form, sent)
  // Comes after readValues, so the generated number replaces whatever was sent for that field. In
  // the expenses form, code gets 'BX' and the serial number.
  for (const { key, prefix } of form.fields) if (prefix) values[key] = prefix + serialNumber(place, id)
  const record = { recordId: String(id), formId: form.formId, values }
  // Puts new records at the front of the stored list.
  storedRecords(place).unshift(record)
  return record
}

function findOpenRecord(place: Place, form: Form, recordId: string) {
  const record = findRecord(place, form, recordId)
  // A form without closed, or one whose closed gives false, lets the record through.
  const reason = form.closed?.(record.values)
  if (reason) throw new Refusal(400, reason)
  return record
}

const formId = text()
const recordId = text()
const fieldData = json<FieldData>()
const searching = {
  ...paging,
  formId,
  keyWords: optional(text()),
  queryFieldsFilter: optional(json<QueryFieldsFilter>()),
}

export const endpoints: Area = {
  'GET /api/form/:formId': endpoint({
    params: { formId },
    answer: (call) => toDefinition(call, findForm(call, call.params.formId)),
  }),
  'GET /api/form/:formId/entrance/:entranceId/view': endpoint({
    params: { formId, entranceId: text(/^\d+$/) },
    answer(call) {
      const form = findForm(call, call.params.formId)
      // For visits, entrance 1 offers [2], so only the view with id 2 remains. The form is copied
      // with fewer views below, which leaves the shared definition unchanged.
      const offered = form.entrances?.[call.params.entranceId]
      if (!offered) throw new Refusal(404, '入口不存在')
      return toDefinition(call, {
        ...form,
        views: form.views?.filter(({ id }) => offered.includes(Number(id))),
      })
    },
  }),
  'GET /api/form/record/detail': endpoint({
    params: { formId, recordId },
    answer(call) {
      const form = findForm(call, call.params.formId)
      return toDefinition(call, form, findRecord(call, form, call.params.recordId))
    },
  }),
  'POST /api/form/record/list': endpoint({
    params: { ...searching, viewId: text(), keyWordFields: optional(json<string[]>()) },
    ignored: ['last_id'],
    answer(call) {
      const { viewId, keyWords = '', keyWordFields, queryFieldsFilter } = call.params
      const form = findForm(call, call.params.formId)
      const view = form.views?.find(({ id }) => String(id) === viewId)
      if (!view) throw new Refusal(404, '视图不存在')
      const passes = toFilter(form, queryFieldsFilter)
      // Without keywords everything passes. With keywords but no fields to search, the result is
      // undefined, so nothing is found.
      const isSought = (values: FieldData) =>
        !keyWords || keyWordFields?.some((key) => containsText(values[key], keyWords))
      const found = recordsOf(call, form).filter(
        ({ values }) => (view.lists?.(values) ?? true) && isSought(values) && passes(values),
      )
      // The page is cut before toListed runs, so only its own records are converted.
      const { data, total } = paged(found, call.params)
      return new Paged(
        toSet(
          form,
          data.map((record) => toListed(call, form, record)),
        ),
        total,
      )
    },
  }),
  'POST /api/form/Relate/record/list': endpoint({
    params: {
      ...searching,
      fieldRelateKey: text(),
      recordIds: optional(listOf(text())),
      preData: optional(json<FieldData>()),
    },
    ignored: ['last_id'],
    // The default of num matters for the page count at the end: 21 matches at 10 a page give 3
    // pages.
    answer(call) {
      const { recordIds, keyWords = '', preData = {}, num = 10 } = call.params
      const field = findField(findForm(call, call.params.formId), call.params.fieldRelateKey)
      const form = relatedForm(call, field)
      const passes = toFilter(form, call.params.queryFieldsFilter)
      // Without recordIds all records stay, but an empty list keeps none. Here toListed has to run
      // before paging, because offers reads the listed values, such as the title of a related
      // customer. By contrast, accepts gets the stored values and merely marks the record.
      const found = recordsOf(call, form)
        .filter(({ recordId }) => recordIds?.includes(recordId) ?? true)
        .filter(({ values }) => containsText(values[form.titleKey], keyWords) && passes(values))
        .map((record) => ({
          ...toListed(call, form, record),
          allowSelect: field.accepts?.(record.values) ?? true,
        }))
        .filter(({ fieldData }) => field.offers?.(fieldData, preData) ?? true)
      const { data, total } = paged(found, call.params)
      return new Paged(toSet(form, data), total, Math.ceil(total / num))
    },
  }),
  'POST /api/form/record/save': endpoint({
    params: { formId, fieldData },
    answer: (call) =>
      new Told(addRecord(call, findForm(call, call.params.formId), call.params.fieldData).recordId),
  }),
  'POST /api/form/record/edit': endpoint({
    params: { formId, recordId, fieldData, partUpdate: optional(flag()) },
    answer({ params, ...call }) {
      const form = findForm(call, params.formId)
      // Judges the values stored so far, so an edit can't reopen a closed record by sending
      // another state.
      const record = findOpenRecord(call, form, params.recordId)
      // The old values go along so that a partial update can keep the fields that weren't sent.
      // When readValues throws, the assignment doesn't happen.
      record.values = readValues(call, form, params.fieldData, record.values, params.partUpdate)
      return new Told(record.recordId)
    },
  }),
  'POST /api/form/record/remove': endpoint({
    params: { formId, recordIds: listOf(recordId) },
    answer(call) {
      const form = findForm(call, call.params.formId)
      const all = storedRecords(call)
      // All records are looked up before the first is removed, so one closed record stops the
      // whole request. The set drops repeated ids: a second indexOf for the same record would give
      // -1, and splice(-1, 1) would remove the last record of the list.
      const removed = new Set(call.params.recordIds.map((id) => findOpenRecord(call, form, id)))
      for (const record of removed) all.splice(all.indexOf(record), 1)
    },
  }),
  'POST /api/form/expression/result': endpoint({
    params: { formId, expressionId: text(), preData: json<FieldData>() },
    answer({ params, ...call }) {
      const { expressions = {} } = findForm(call, params.formId)
      // Looks at own keys only, as an id like 'toString' would otherwise find an inherited
      // function.
      if (!Object.hasOwn(expressions, params.expressionId)) throw new Refusal(404, '公式不存在')
      // Works on the values that were sent and stores nothing. For the expenses form, allowance
      // with days '5' gives a result of 400.
      return { result: expressions[params.expressionId]?.(params.preData) }
    },
  }),
}
