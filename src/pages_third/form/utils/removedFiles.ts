import { POST_JSON_UNMASKED } from '@/common/ajax/options'
import type { FieldData } from '@/common/api/form'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'

/** The signatures of files that were taken out of a field, and the field's own. */
export interface RemovedFiles {
  fieldKey: string
  sign: string
  metaSigns: string[]
}

/** A file that was taken out of a form is deleted once a record is saved without it: until then it may stay. */
export function useRemovedFiles() {
  const { $ajax } = useApp()
  const { windowStorage } = platform
  const key = `removed_files_${useHostPage().id}`
  const all = () => windowStorage.get<RemovedFiles[]>(key) ?? []
  const forget = () => windowStorage.remove(key)

  return {
    /** For a form that was given up, whose record keeps its files. */
    forget,
    note: (removed: RemovedFiles) => windowStorage.set(key, [...all(), removed]),
    deleteMissingFrom(saved: FieldData) {
      const text = JSON.stringify(saved)
      const removed = all()
      forget()
      for (const { fieldKey, sign, metaSigns } of removed) {
        // A field that wasn't sent keeps its files.
        if (!text.includes(`${JSON.stringify(fieldKey)}:`)) continue
        const metadataSignList = metaSigns.filter((one) => !text.includes(JSON.stringify(one)))
        const body = { limitSign: sign, metadataSignList, app: 'form' } as const
        // Nobody misses it if it fails.
        if (metadataSignList.length)
          void $ajax('/api/object/delete', body, { ...POST_JSON_UNMASKED, noAlert: true })
      }
    },
  }
}
