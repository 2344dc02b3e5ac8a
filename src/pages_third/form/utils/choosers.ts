import { onScopeDispose } from 'vue'
import type { Flag, Id } from '@/common/api'
import type { AssociateConfig, LayerPathItem, LayerRelationConfig } from '@/common/api/form'
import { pageAddress } from '@/common/method/url'
import { useApp } from '@/common/services'
import { rememberForUser } from '@/common/store/memory'
import { useEvents } from '@/components/time/events'
import { platform } from '@/platform'
import type { AppEvents, EventHandler } from '@/platform/events'
import { usePage } from '@/platform/pages'
import type { RelationRow } from './widgets'

declare module '@/platform/events' {
  interface AppEvents {
    /** The chosen records; of those held before that the chooser hasn't listed, the ids. */
    passingRelationData: [rows: RelationRow[], unlisted: string[]]
    cascaderData: [query: LayerQuery, path: LayerPathItem[]]
  }
}

export interface RelationChooserInput {
  showType: 'select' | 'table'
  /** Those that the field holds, joined by ",". */
  recordIds: string
  aConfig?: AssociateConfig | null
  multiply?: Flag | null
  /** The form and the record that have the relation field. */
  oriFormId: Id
  oriRecordId: Id
  fieldRelateKey: string
  preData?: Record<string, unknown>
}

export interface LayerQuery extends Omit<LayerRelationConfig, 'pidDefaultValue'> {
  /** "SYSTEM": the options are those of `layerRelationId`; else those of the form's field. */
  where?: 'SYSTEM' | 'CUSTOM'
  layerRelationId?: Id
  formId?: Id
  field?: string
  recordId?: Id
  /** The option whose children are listed. */
  pid?: Id
}

export const RELATION_DATA = 'relation_data'

/**
 * Who waits for a choice; only the last gets it. The earlier ones go on waiting, since a chooser's button can
 * open a form that has choosers of its own.
 */
const waiters = rememberForUser(() => new Set<object>())

function useChooser<Name extends 'passingRelationData' | 'cascaderData'>(event: Name) {
  const services = useApp()
  const waiting = waiters(services)
  const events = useEvents()
  let stop = () => {}
  const { entry } = usePage({ onShow: () => stop() })
  onScopeDispose(() => stop())

  return (prepare: () => string, take: EventHandler<AppEvents, Name>) => {
    // A tap that lands while a chooser slides in must not take that one's choice.
    if (platform.pages.current() !== entry) return
    stop()
    const end = events.on(event, (...choice) => {
      if ([...waiting].at(-1) !== end) return
      stop()
      take(...choice)
    })
    waiting.add(end)
    stop = () => {
      waiting.delete(end)
      end()
    }
    services.goPage(prepare())
  }
}

const idOf = ([first]: RelationRow) => String(first?.recordId)

/**
 * Gives the function that opens the page of related records, with those that are `held`. Without a choice, `take`
 * isn't called.
 */
export function useRelationChooser() {
  const open = useChooser('passingRelationData')
  return (
    input: Omit<RelationChooserInput, 'recordIds'>,
    held: RelationRow[],
    take: (rows: RelationRow[]) => void,
  ) =>
    open(
      () => {
        platform.windowStorage.set(RELATION_DATA, { ...input, recordIds: held.map(idOf).join(',') })
        return '/pages_third/form/relation'
      },
      (rows, unlisted) => take([...held.filter((row) => unlisted.includes(idOf(row))), ...rows]),
    )
}

/** The same for layered options. Of the path, `take` gets the last step, or with `allPath` all. */
export function useLayerChooser() {
  const open = useChooser('cascaderData')
  return (query: LayerQuery, take: (path: LayerPathItem[]) => void) =>
    open(
      () => pageAddress('/pages_third/form/cascader', { obj: JSON.stringify(query) }),
      ({ allPath }, path) => take(allPath ? path : path.slice(-1)),
    )
}

/** What a field's settings say of its first level. */
export function firstLayer(config?: LayerRelationConfig | null): LayerQuery {
  const { showType, anyLevel, allPath, pidDefaultValue } = config ?? {}
  return { showType, anyLevel, allPath, pid: pidDefaultValue }
}

export const pathText = (path: LayerPathItem[]) => path.map((step) => step?.label).join('-')
