import { POST_JSON_UNMASKED } from '@/common/ajax/options'
import type { FieldData } from '@/common/api/form'
import { useApp } from '@/common/services'
import { type PageEntry, useHostPage } from '@/platform/pages'

/** The signatures of files that were taken out of a field, and the field's own. */
export interface RemovedFiles {
  fieldKey: string
  sign: string
  metaSigns: string[]
}

const removedOn = new WeakMap<PageEntry, RemovedFiles[]>()

/** A file that was taken out of a form is deleted once a record is saved without it: until then it may stay. */
export function useRemovedFiles() {
  const { $ajax } = useApp()
  const page = useHostPage()
  const all = removedOn.get(page) ?? []
  removedOn.set(page, all)

  return {
    /** For a form that was given up, whose record keeps its files. */
    forget: () => void all.splice(0),
    note: (removed: RemovedFiles) => void all.push(removed),
    deleteMissingFrom(saved: FieldData) {
      const text = JSON.stringify(saved)
      for (const { fieldKey, sign, metaSigns } of all.splice(0)) {
        // A field that wasn't sent keeps its files.
        if (!text.includes(`${JSON.stringify(fieldKey)}:`)) continue
        const metadataSignList = metaSigns.filter((one) => !text.includes(JSON.stringify(one)))
        const body = { limitSign: sign, metadataSignList, app: 'form' } as const
        // Nobody misses it if it fails.
        if (metadataSignList.length)
          $ajax('/api/object/delete', body, { ...POST_JSON_UNMASKED, noAlert: true })
      }
    },
  }
}
