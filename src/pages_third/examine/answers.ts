/*
 * Carries a form from its fields to the answers sent. blankEntries adds room for input to each
 * field, the page fills it in, findMissing names the first gap, and toAnswers builds the list to
 * submit. The last two both go through answerOf, so what counts as empty is exactly what would be
 * sent empty.
 */
import type { AuditAnswer, AuditField, AuditForm } from '@/common/api/member/joining'

export const FIELD = { text: 0, photos: 3, date: 4, choice: 5 }

/** A field with what the user has entered. */
export interface Entry extends AuditField {
  type: number
  value: AuditAnswer['value']
  photoList: string[]
}

export const PERSONAL_FORM: AuditForm = {
  title: '个人信息',
  fields: [
    { fieldId: 'name', name: '姓名', type: FIELD.text, isMust: 1, placeholder: '请输入您的真实姓名' },
    { fieldId: 'birthday', name: '生日', type: FIELD.date, isMust: 1, placeholder: '请选择日期' },
    {
      fieldId: 'gender',
      name: '性别',
      type: FIELD.choice,
      radioList: [
        { val: 1, name: '男' },
        { val: 2, name: '女' },
      ],
    },
  ],
}

/**
 * The type may come as text, such as '3', and is made a number because later comparisons with
 * FIELD are strict.
 */
export const blankEntries = ({ fields }: AuditForm): Entry[] =>
  (fields ?? []).map((field) => ({ ...field, type: Number(field.type), value: '', photoList: [] }))

export const isFilled = ({ value, photoList }: Entry) => value !== '' || photoList.length > 0

/**
 * Photos are sent as one string without the blanks: 'a', '' and 'b' give a&&b, and none gives an
 * empty string.
 */
const answerOf = ({ type, value, photoList }: Entry) =>
  type === FIELD.photos ? photoList.filter(Boolean).join('&&') : value

export const toAnswers = (entries: Entry[]): AuditAnswer[] =>
  entries.map((entry) => ({ fieldId: entry.fieldId, name: entry.name, value: answerOf(entry) }))

/** The message for the first required field that is empty. */
export function findMissing(entries: Entry[]): string | undefined {
  // Compares with the empty string instead of testing for a falsy value, so a choice of 0 counts
  // as an answer.
  const entry = entries.find((one) => one.isMust && answerOf(one) === '')
  return entry && `${entry.type === FIELD.photos ? '请选择' : '请填写'}${entry.name}`
}
