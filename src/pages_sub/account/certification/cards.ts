/*
 * Turns a row of either list into the texts, look and button of one card. The row's kind is told
 * by its applyId key, which picks the builder. Codes that the tables don't know end as dashes, a
 * neutral look or no button, never as an error.
 */
import type { ContractApplication, ContractRecord } from '@/common/api/contract'

export type CentreRow = ContractRecord | ContractApplication

/** What a row of either list shows. */
interface Card {
  title: string
  look: 'danger' | 'primary' | 'custom'
  notice?: string
  lines: string[]
  button?: '签约' | '查看' | '实名'
}

const NONE = '---'
const CONTRACT_TYPES: Record<number, string> = { 1: '销售合同', 2: '推广合同' }
const SUBJECT_TYPES: Record<number, string> = { 1: '个人', 2: '企业' }
const LOOKS: Record<number, Card['look']> = { 1: 'danger', 2: 'primary' }
const BUTTONS: Record<number, Card['button']> = { 1: '签约', 2: '查看', 5: '查看', 6: '查看' }

/**
 * TypeScript infers a type guard from this expression, and cardOf needs it to narrow both
 * branches; a declared boolean would lose it.
 */
export const isApplication = (row: CentreRow) => 'applyId' in row

const contractCard = ({ name, type, status, signTime }: ContractRecord): Card => ({
  title: name,
  look: LOOKS[status] ?? 'custom',
  lines: [`合同类型：${CONTRACT_TYPES[type] ?? NONE}`, `签约时间：${signTime || NONE}`],
  button: BUTTONS[status],
})

/**
 * Status 2 with authStatus 1 gets the notice and no button, with authStatus 0, 2 or 3 the button
 * and no notice.
 */
const applicationCard = ({
  status,
  authStatus,
  authType,
  username,
  createdTime,
}: ContractApplication): Card => ({
  title: '推广合同申请',
  look: status === 3 ? 'danger' : 'primary',
  notice: status === 2 && authStatus === 1 ? '审核通过，请在「合同列表」完成签约，如已签约请忽略' : undefined,
  lines: [
    `申请类型：${SUBJECT_TYPES[authType] ?? NONE}`,
    `申请人：${username || NONE}`,
    `申请时间：${createdTime || NONE}`,
  ],
  button: status === 2 && [0, 2, 3].includes(authStatus) ? '实名' : undefined,
})

export const cardOf = (row: CentreRow) => (isApplication(row) ? applicationCard(row) : contractCard(row))
