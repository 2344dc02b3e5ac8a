import { computed, ref } from 'vue'
import { leaveOnTap } from '@/components/form/leaveOnTap'
import { plainEntry } from '../../utils/checks'
import { expectChange } from '../../utils/expressions'
import type { FieldEditor } from './editor'

/** Long enough for a tap on the clear mark to arrive where it takes the focus. */
const BLUR_MS = 200

/** A field that is typed into. Its dependents are emptied once the user has left it changed. */
export function useTyping(editor: FieldEditor) {
  const text = computed({ get: () => String(editor.widget.value ?? ''), set: editor.write })
  const isFocused = ref(false)
  let before = ''
  let visits = 0

  function focus(event: FocusEvent) {
    leaveOnTap(event)
    before = text.value
    isFocused.value = true
    visits++
  }

  async function leave() {
    if (text.value !== before) text.value = plainEntry(editor.widget, text.value)
    const [visit, isChanged] = [visits, text.value !== before]
    await new Promise((resolve) => setTimeout(resolve, BLUR_MS))
    if (visit === visits) isFocused.value = false
    if (isChanged) editor.emptyRelationField()
  }

  return { text, isFocused, focus, blur: () => expectChange(editor.allItem, leave()) }
}
