/** For the field of a login's new password. An iPhone's own suggestions have hyphens, which no login takes. */
export const NEW_PASSWORD = {
  autocomplete: 'new-password',
  passwordrules: 'required: lower; required: upper; required: digit; maxlength: 20',
}
