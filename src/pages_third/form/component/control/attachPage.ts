import type { AttachmentItem } from '@/common/api/form'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { usePage } from '@/platform/pages'
import { fetchSign, NO_SIGN, openAttachPage, takeHandOver } from '../../utils/attachments'
import { withOthers } from '../../utils/entries'
import { useRemovedFiles } from '../../utils/removedFiles'
import { listOf, owningFormId } from '../../utils/widgets'
import type { FieldEditor } from './editor'

/** A field has two ways to the page, which share its signature. */
const signs = new WeakMap<FieldEditor, string>()

/** Sends a field's files to the attachment page, and takes them back when the user returns. */
export function useAttachPage(editor: FieldEditor) {
  const services = useApp()
  const removedFiles = useRemovedFiles()
  const field = () => ({
    formId: owningFormId(editor.widget),
    recordId: editor.widget.recordId,
    rowMark: editor.widget.rowMark,
    fieldKey: editor.widget.field,
  })

  const { entry } = usePage({
    onShow() {
      const returned = takeHandOver(field(), entry.id)
      if (returned?.status !== 'changed') return
      const { fieldKey, sign = '', removed: metaSigns, attach, before } = returned
      signs.set(editor, sign)
      if (metaSigns) removedFiles.note({ fieldKey, sign, metaSigns })
      // The phone may have built this page anew, with files that others have added meanwhile.
      editor.write(withOthers(editor.widget, editor.widget.value, attach, before) ?? attach)
    },
  })

  async function loadSign() {
    const sign = await fetchSign(services, field()).catch(() => undefined)
    if (sign) signs.set(editor, sign)
    else if (sign === '') platform.feedback.toast(NO_SIGN, { duration: 3000 })
  }

  function open() {
    if (platform.pages.current() !== entry || !editor.mayEdit()) return
    const { value, customField } = editor.widget
    const attach = listOf<AttachmentItem>(value)
    openAttachPage(services, {
      ...field(),
      page: entry.id,
      sign: signs.get(editor),
      attach,
      before: attach,
      attachConfig: customField.attachmentsConfig ?? '',
      status: 'origin',
    })
  }

  return { loadSign, open }
}
