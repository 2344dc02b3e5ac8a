import type { RealNameRecord } from '@/common/api/account'
import type { ValidationRule } from '@/common/method/form'
import type { Services } from '@/common/services'

type Person = Pick<RealNameRecord, 'username' | 'id_card' | 'image_front'>

/** Where a record stands that is added. */
export const shelfOfRealNames = ({ $ajax }: Services) => ({
  list: () => $ajax('/api/user/realname/list'),
  isIt: ({ username, id_card, image_front }: Person, sent: Person) =>
    username === sent.username &&
    id_card === sent.id_card &&
    (image_front ?? '') === (sent.image_front ?? ''),
})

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
