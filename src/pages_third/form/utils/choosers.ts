import type { Flag, Id } from '@/common/api'
import type { AssociateConfig, LayerPathItem, LayerRelationConfig } from '@/common/api/form'
import { pageAddress } from '@/common/method/url'
import { useApp } from '@/common/services'
import { useHandedBack } from '@/components/page/handBack'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'
import type { RelationRow } from './widgets'

declare module '@/platform/events' {
  interface AppEvents {
    /** The chosen records; of those held before that the chooser hasn't listed, the ids; and who has asked. */
    passingRelationData: [rows: RelationRow[], unlisted: string[], asker?: Asker]
    cascaderData: [query: LayerQuery, path: LayerPathItem[]]
  }
}

/** The field that gets a choice, and its page, whose id stays the same when the phone builds it anew. */
export interface Asker {
  page: number
  field: string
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
  asker?: Asker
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
  asker?: Asker
}

export const RELATION_DATA = 'relation_data'

/** Who opens a chooser. The phone may build their page anew meanwhile: the choice then finds its field by name. */
interface Opener<Chosen> {
  has(field: string): boolean
  take(chosen: Chosen[], field: string): void
}

function useOpener({ has }: Pick<Opener<unknown>, 'has'>) {
  const { goPage } = useApp()
  const page = useHostPage()
  return {
    isMine: (asker?: Asker) => asker?.page === page.id && has(asker.field),
    open(field: string, prepare: (asker: Asker) => string) {
      // A tap may land while a chooser slides in.
      if (platform.pages.current() === page) goPage(prepare({ page: page.id, field }))
    },
  }
}

const idOf = ([first]: RelationRow) => String(first?.recordId)

interface RelationOpener extends Opener<RelationRow> {
  /** The records that the field has now. */
  held(field: string): RelationRow[]
}

/** Gives the function that opens the page of related records for a field. */
export function useRelationChooser(opener: RelationOpener) {
  const { isMine, open } = useOpener(opener)
  const { held, take } = opener
  useHandedBack(
    'passingRelationData',
    (rows, unlisted, asker) => {
      const field = asker?.field ?? ''
      take([...held(field).filter((row) => unlisted.includes(idOf(row))), ...rows], field)
    },
    (_rows, _unlisted, asker) => isMine(asker),
  )
  return (field: string, input: Omit<RelationChooserInput, 'recordIds' | 'asker'>) =>
    open(field, (asker) => {
      const recordIds = held(field).map(idOf).join(',')
      platform.windowStorage.set(RELATION_DATA, { ...input, recordIds, asker })
      return '/pages_third/form/relation'
    })
}

/** The same for layered options. Of the path, `take` gets the last step, or with `allPath` all. */
export function useLayerChooser(opener: Opener<LayerPathItem>) {
  const { isMine, open } = useOpener(opener)
  useHandedBack(
    'cascaderData',
    ({ allPath, asker }, path) => opener.take(allPath ? path : path.slice(-1), asker?.field ?? ''),
    ({ asker }) => isMine(asker),
  )
  return (field: string, query: LayerQuery) =>
    open(field, (asker) =>
      pageAddress('/pages_third/form/cascader', { obj: JSON.stringify({ ...query, asker }) }),
    )
}

/** What a field's settings say of its first level. */
export function firstLayer(config?: LayerRelationConfig | null): LayerQuery {
  const { showType, anyLevel, allPath, pidDefaultValue } = config ?? {}
  return { showType, anyLevel, allPath, pid: pidDefaultValue }
}

export const pathText = (path: LayerPathItem[]) => path.map((step) => step?.label).join('-')
