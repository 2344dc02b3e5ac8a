/*
 * Describes the columns in which related customers and visits are shown, so that relation fields
 * in different forms can share them; the customer form takes TO_VISITS for its visits. The keys
 * are field keys of the form related to, and must change along with them.
 */
import type { ColumnSettings } from '@/common/api/form'
import { CUSTOMERS, relatesTo, VISITS } from './parts'

/** The tree of trades that all forms share. */
export const TRADES = { formSource: 'SYSTEM', layerRelationId: 'trades' } as const

/**
 * The type names the widget and dataType the broader kind of data: a date, a dateTimeRange and a
 * timeRange are all DATE below.
 */
const column = (name: string, type: string, dataType: string): ColumnSettings => ({ name, type, dataType })

export const TO_CUSTOMERS = relatesTo(
  CUSTOMERS,
  {
    name: column('客户名称', 'text', 'TEXT'),
    contact: column('联系人', 'text', 'TEXT'),
    phone: column('联系电话', 'text', 'TEXT'),
    level: column('客户等级', 'select', 'OPTION'),
    trade: { ...column('所属行业', 'cascader', 'LAYER_RELATION'), ...TRADES, allPath: true, anyLevel: true },
    credit: column('授信额度', 'number', 'NUMBER'),
    photos: column('门头照片', 'image', 'PHOTO'),
  },
  ['contact', 'level', 'trade', 'credit'],
)

export const TO_VISITS = relatesTo(
  VISITS,
  {
    subject: column('拜访主题', 'text', 'TEXT'),
    visitedOn: column('拜访日期', 'date', 'DATE'),
    result: column('拜访结果', 'flowSelect', 'OPTION'),
    samples: column('赠送样品', 'number', 'NUMBER'),
    nextAt: column('下次拜访', 'dateTimeRange', 'DATE'),
    arrivedAt: column('到店时间', 'timeRange', 'DATE'),
  },
  ['subject', 'nextAt', 'arrivedAt'],
)
