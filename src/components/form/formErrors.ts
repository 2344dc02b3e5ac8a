import { reactive, watch } from 'vue'
import { isEmpty, type ValidationRule, validate } from '@/common/method'

/** Checks a form and keeps what is wrong with each field, so that it can be told beside it. */
export function useFormErrors<Form extends object, Field extends keyof Form & string>(
  form: Form,
  rules: () => Partial<Record<Field, ValidationRule[]>>,
) {
  const errors = reactive<Partial<Record<string, string>>>({})
  const fields = () => Object.keys(rules()) as Field[]

  async function check(field: Field) {
    errors[field] = await validate(form, { [field]: rules()[field] ?? [] }).then(
      () => undefined,
      (message) => String(message),
    )
  }

  // What is put right loses its mark at once.
  watch(
    () => fields().map((field) => form[field]),
    () => {
      for (const field of fields()) if (errors[field]) check(field)
    },
  )

  return {
    errors,
    /** For a field that the user leaves: one still empty is no mistake yet. */
    checkField: (field: Field) => (isEmpty(form[field]) ? undefined : check(field)),
    /** Resolves with the first message, or with nothing when the form is right. */
    async checkForm(): Promise<string | undefined> {
      await Promise.all(fields().map(check))
      return fields()
        .map((field) => errors[field])
        .find(Boolean)
    },
  }
}
