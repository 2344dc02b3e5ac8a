/*
 * Defines the fields of the application form and turns what an applicant sent into a full list of
 * answers. readAnswers walks the defined fields and not the sent ones, so the result has one
 * answer per field, in the order of FIELDS, and anything sent under another id is dropped.
 */
import type { AgentAnswer, AgentField } from '@/common/api/agent'
import { Refusal } from '../../endpoint'

export const FIELDS: AgentField[] = [
  { fieldId: 1, title: '姓名', format: 'text', required: 1 },
  { fieldId: 2, title: '身份证号', format: 'id', required: 1 },
  { fieldId: 3, title: '年龄', format: 'number' },
  { fieldId: 4, title: '性别', format: 'radio', initValue: '男,女' },
  { fieldId: 5, title: '省', format: 'region', keyFlag: 'province', required: 1 },
  { fieldId: 6, title: '市', format: 'region', keyFlag: 'city' },
  { fieldId: 7, title: '区', format: 'region', keyFlag: 'area' },
  { fieldId: 8, title: '销售渠道', format: 'checkbox', initValue: '朋友圈,社群团购,实体门店,直播' },
  { fieldId: 9, title: '从业日期', format: 'date' },
  { fieldId: 10, title: '营业执照', format: 'image' },
]

export const answerTo = (answers: AgentAnswer[], title: string) =>
  String(answers.find(({ name }) => name === title)?.value ?? '')

/** The answers to the company's own fields, with the applicant's name among them. */
export function readAnswers(sent: AgentAnswer[] = []) {
  const answers = FIELDS.map(({ fieldId, title, required, format }) => {
    // Matched by id alone; the title stored with the answer comes from FIELDS, whatever name was
    // sent. A missing answer becomes an empty text.
    const value = sent.find((answer) => answer.fieldId === fieldId)?.value ?? ''
    // Only the empty text counts as missing, so a 0 would be accepted.
    if (required && value === '') throw new Refusal(400, `${title}不能为空`)
    // Accepts 15 digits, or 17 digits followed by a digit or an x of either case.
    if (format === 'id' && !/^(\d{15}|\d{17}[\dx])$/i.test(String(value)))
      throw new Refusal(400, `${title}不正确`)
    return { fieldId, name: title, value }
  })
  return { answers, name: answerTo(answers, '姓名') }
}
