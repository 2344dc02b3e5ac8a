/** The named tests of a whole value, read as text. A validation rule may name any export of this module. */
const matches = (pattern: RegExp) => (value: unknown) => pattern.test(String(value ?? ''))

export const testMoney = matches(/^([1-9]\d*(\.\d{1,2})?|0|\d\.\d{1,2})$/)
export const testSanwei = matches(/^([1-9]\d*(\.\d{1,3})?|0|\d\.\d{1,3})$/)
export const testNo = matches(/^[a-zA-Z\d]+$/)
export const testNumber = matches(/^\d+$/)
export const testFloat = matches(/^\d+(\.\d+)?$/)
export const testWechat = matches(/^[\w-]{5,}$/)
/** A mainland mobile number. */
export const testPhone = matches(/^1\d{10}$/)
/** A number of Hong Kong, Macao or Taiwan. */
export const testGATPhone = matches(/^\d{6,20}$/)
export const testEmail = matches(
  /^[a-zA-Z\d]+([_.|+-][a-zA-Z\d]+)*@[a-zA-Z\d]+([_.|-][a-zA-Z\d]+)*\.[a-zA-Z]+$/,
)
export const testIdCard = matches(/^\d{6}(18|19|20)?\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dxX]$/)
export const testBankCard = matches(/^[1-9]\d{13,20}$/)
export const testExpressNo = matches(/^[\w.-]{4,}$/)
/** Also a name of several parts, such as 阿依古丽·买买提. */
export const testChinese = matches(/^(\p{Script=Han}+([·•・]\p{Script=Han}+)*)?$/u)
