import type { ValidationRule } from '@/common/method/form'

/** What a real-name record must be, in the order in which it is checked. */
export function realNameRules(needsCard: boolean, ...ofTheName: ValidationRule[]) {
  return {
    username: [
      { required: true, msg: '请输入真实姓名' },
      { regexp: 'testChinese', msg: '请输入有效真实姓名' },
      ...ofTheName,
    ],
    id_card: [
      { required: true, msg: '请输入身份证' },
      { regexp: 'testIdCard', msg: '请填写正确的身份证号码' },
    ],
    image_front: [{ required: needsCard, msg: '请上传身份证正面' }],
    image_behind: [{ required: needsCard, msg: '请上传身份证反面' }],
  }
}
