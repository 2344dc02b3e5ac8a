/*
 * Offers the buttons of a form or of its records, and carries out what they do. A button either
 * acts at once through the trigger endpoint or asks for a payment, in which case the change is
 * made when paymentPaid reports it. Both ways end in new values on the stored record. Each step
 * picks the buttons afresh from the record's present values, so a button shown earlier may since
 * have gone.
 */
import type { CustomButton } from '@/common/api/form/buttons'
import { type Area, type Call, endpoint, optional, Refusal, text } from '../../endpoint'
import { companyAccount } from '../../model/accounts'
import { serialNumber } from '../../model/ids'
import { openPayment, paymentPaid, payments } from '../../model/payments'
import { readValue } from './checks'
import type { Button, Form } from './forms/parts'
import { findField, findForm, findRecord, isEmpty, type StoredRecord, storedRecords } from './store'

/**
 * Payments opened here carry this mark, and the listener below uses it to pass over those of
 * others.
 */
const PURPOSE = 'form'

/**
 * A button without a condition is offered for all records.
 */
const buttonsOf = ({ buttons = [] }: Form, { values }: StoredRecord) =>
  buttons.filter(({ when }) => when?.(values) ?? true)

/**
 * Turns an amount with decimals into hundredths. Rounding matters: 19.99 times 100 gives
 * 1998.9999999999998, which becomes 1999.
 */
const owedFor = ({ pays }: Button, { values }: StoredRecord) =>
  pays ? Math.round(Number(values[pays.key]) * 100) : 0

/** A pay button names its transaction, so that is opened when the button is first shown. */
function toPayParams(call: Call<unknown>, button: Button, record: StoredRecord) {
  const draft = {
    payerId: call.userId,
    purpose: PURPOSE,
    subjectId: Number(record.recordId),
    amount: owedFor(button, record),
  }
  // An open payment with the same payer, record and amount is used again, so that showing the
  // buttons repeatedly doesn't open more. Once the amount owed has changed, none matches and a new
  // one is opened.
  const wanted = Object.entries({ ...draft, state: 'open' })
  const { id, title, amount } =
    payments(call).find((payment) => wanted.every(([key, value]) => Reflect.get(payment, key) === value)) ??
    openPayment(call, { ...draft, title: button.name ?? '', payee: companyAccount() })
  const params = { orderNo: serialNumber(call, id), title, payAmount: amount, payTransId: id }
  return Object.entries(params).map(([paramKey, value]) => ({ paramKey, valueType: 2, value: String(value) }))
}

/**
 * Takes out the parts that the server works with, when, act and pays, and sends the rest with the
 * form's id.
 */
function toButton({ formId }: Form, { when, act, pays, ...button }: Button): CustomButton {
  return { ...button, formId }
}

function recordButtons(call: Call<unknown>, form: Form, recordId: string): CustomButton[] {
  const record = findRecord(call, form, recordId)
  return buttonsOf(form, record).map((button) => ({
    ...toButton(form, button),
    ...(button.pays && { redirect: { mobile: { redirectParams: toPayParams(call, button, record) } } }),
  }))
}

paymentPaid.listen((place, { purpose, subjectId, amount }) => {
  if (purpose !== PURPOSE) return
  const record = storedRecords(place).find(({ recordId }) => recordId === String(subjectId))
  // The payment doesn't say which button it came from, so the button is found by the amount it
  // owes now. If the record has changed so that none owes this amount, nothing is written and the
  // payment is refused.
  const owed =
    record &&
    buttonsOf(findForm(place, record.formId), record).find((button) => owedFor(button, record) === amount)
  if (!record || !owed) throw new Refusal(1, '记录已变更，请刷新后重试')
  record.values = { ...record.values, ...owed.pays?.changes }
})

const formId = text()

export const endpoints: Area = {
  'GET /api/form/:formId/custom-button': endpoint({
    params: { formId },
    answer(call) {
      const form = findForm(call, call.params.formId)
      // There is no record to test a condition against here, so buttons that have one are left
      // out.
      return (form.buttons ?? []).filter(({ when }) => !when).map((button) => toButton(form, button))
    },
  }),
  'GET /api/form/:formId/record/custom-button': endpoint({
    params: { formId, recordIds: text() },
    answer(call) {
      const form = findForm(call, call.params.formId)
      // Gives one list of buttons for each id, in the order of the ids.
      return call.params.recordIds.split(',').map((recordId) => recordButtons(call, form, recordId))
    },
  }),
  'GET /api/form/:formId/record/:recordId/custom-button': endpoint({
    params: { formId, recordId: text() },
    answer: (call) => recordButtons(call, findForm(call, call.params.formId), call.params.recordId),
  }),
  'POST /api/form/:formId/custom-button/:buttonId/trigger': endpoint({
    params: { formId, buttonId: text(), recordId: optional(text()) },
    answer({ params, sent, ...call }) {
      const form = findForm(call, params.formId)
      const record = findRecord(call, form, params.recordId)
      // Tests the conditions again, so a button that no longer applies can't be triggered. Ids are
      // compared as text because the path gives text.
      const button = buttonsOf(form, record).find(({ id }) => String(id) === params.buttonId)
      // Also refuses buttons that exist but have no act, such as those that only take a payment.
      if (!button?.act) throw new Refusal(400, '当前状态不能执行此操作')
      const keys = button.buttonActions?.flatMap(({ inputs }) => inputs ?? []) ?? []
      const inputs = keys.map((key) => {
        const field = findField(form, key)
        // Inputs that a button asks for must be filled in, even where the form itself doesn't
        // require the field.
        if (isEmpty(sent[key])) throw new Refusal(400, `${field.name}不能为空`)
        return [key, readValue(call, field, sent[key])]
      })
      // Reached only when all inputs have been read, so a refused input leaves the record as it
      // was. Whatever act returns is laid over the old values.
      record.values = { ...record.values, ...button.act(Object.fromEntries(inputs)) }
    },
  }),
}
