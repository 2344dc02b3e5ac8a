/*
 * Hands out upload signatures for attachment fields, takes in files under them and deletes files
 * again. A client first asks for a signature per field, then sends it with each upload and gets
 * back a second signature, which stands for the file. Deleting needs both: the field's signature
 * shows who is asking and for which field, and the files' own signatures say what to delete. The
 * two maps in memory link these steps.
 */
import { randomUUID } from 'node:crypto'
import { extname } from 'node:path'
import { type Area, type Call, endpoint, listOf, oneOf, optional, Refusal, text } from '../../endpoint'
import { dropFile } from '../../media'
import { memory } from '../../world'
import { keepUpload } from '../common'
import type { Field } from './forms/parts'
import { findField, findForm, findRecord } from './store'

/** By upload signature: who may put files into which field. */
const grants = memory(() => new Map<string, { userId: number; field: Field }>())
/** By an object's own signature. */
const objects = memory(() => new Map<string, { url: string; field: Field }>())

/**
 * An unknown signature gives no grant, so its userId is undefined and it is refused with the same
 * message as another user's signature.
 */
function fieldOf(call: Call<unknown>, sign: string): Field {
  const grant = grants(call).get(sign)
  if (grant?.userId !== call.userId) throw new Refusal(403, '签名已失效，请下拉刷新')
  return grant.field
}

export const endpoints: Area = {
  'GET /api/form/upload/secretkey': endpoint({
    params: { formId: text(), recordId: optional(text()), fieldKeys: text() },
    answer(call) {
      const { formId, recordId, fieldKeys } = call.params
      const form = findForm(call, formId)
      if (recordId) findRecord(call, form, recordId)
      const signs: Record<string, string> = {}
      for (const key of fieldKeys.split(',')) {
        const field = findField(form, key)
        // Keys of other field types are left out of the answer, not refused.
        if (field.type !== 'ATTACHMENT') continue
        const sign = randomUUID()
        // Bound to the user who asks, so a signature passed on to someone else doesn't work for
        // them.
        grants(call).set(sign, { userId: call.userId, field })
        signs[key] = sign
      }
      return signs
    },
  }),
  'POST /api/object/upload': endpoint({
    params: { sign: text(), app: oneOf('form') },
    answer(call) {
      const field = fieldOf(call, call.params.sign)
      const { name = '', type = '', content } = call.file ?? {}
      const size = content?.length ?? 0
      // Comes before keepUpload, so that a file that is too large is never kept. A field without a
      // limit takes any size, and a file of exactly maxSize still passes.
      if (size > (field.attachmentsConfig?.maxSize ?? Infinity)) throw new Refusal(400, '文件过大')
      const url = keepUpload(call)
      const sign = randomUUID()
      // The field is kept with the url, so that a later deletion can tell where the file was put.
      objects(call).set(sign, { url, field })
      return {
        object_metadata: { name, type: extname(name).slice(1) || type.split('/')[1], size, url },
        sign,
      }
    },
  }),
  'POST /api/object/delete': endpoint({
    params: { limitSign: text(), metadataSignList: listOf(text()), app: oneOf('form') },
    answer(call) {
      const field = fieldOf(call, call.params.limitSign)
      // Deleting a file again does no harm.
      const found = call.params.metadataSignList.flatMap((sign) => objects(call).get(sign) ?? [])
      // Checked for the whole list before anything is dropped, so one file of another field stops
      // the deletion of them all. Fields are compared as objects, not by key, since two forms may
      // use the same key.
      if (found.some((object) => object.field !== field)) throw new Refusal(403, '无权删除该文件')
      for (const { url } of found) dropFile(call.world, url)
    },
  }),
}
