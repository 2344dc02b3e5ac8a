import type { ValidationRule } from '@/common/method'

export interface SubAccountForm {
  name: string
  account: string
  password: string
  /** The password once more. */
  cpword: string
}

/** An existing sub-account keeps its account name, and its password unless a new one is typed. */
export function subAccountRules(
  { password }: SubAccountForm,
  isNew: boolean,
): Record<string, ValidationRule[]> {
  const account = [
    { required: true, msg: '请输入帐号' },
    { regexp: 'testNo', type: 'string', min: 6, max: 15, msg: '请输入6到15位英文或数字' },
  ]
  const passwords = {
    password: [
      { required: true, msg: '请输入密码' },
      { regexp: 'testNo', type: 'string', min: 6, max: 20, msg: '密码格式不对，请重新输入' },
    ],
    cpword: [
      { required: true, msg: '请确认密码' },
      { validator: (again: string) => again === password, msg: '两次密码输入不一致，请重新输入' },
    ],
  }
  return {
    name: [{ required: true, msg: '请输入姓名' }],
    ...(isNew && { account }),
    ...((isNew || password) && passwords),
  }
}
