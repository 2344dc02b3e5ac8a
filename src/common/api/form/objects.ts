declare module '..' {
  interface Calls {
    /** `sign` is the field's upload signature. */
    'POST /api/object/upload': { file: true; params: { sign: string; app: 'form' }; data: StoredObject }
    /** `limitSign` is the field's upload signature, the list holds the objects' own. */
    'POST /api/object/delete': { params: { limitSign: string; metadataSignList: string[]; app: 'form' } }
  }
}

export interface StoredObject {
  /** `type` is the extension without its dot, `size` is in bytes. */
  object_metadata?: { name?: string; type?: string; size?: number; thumbnail?: string; url?: string } | null
  sign?: string
}
