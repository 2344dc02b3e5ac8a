import type { CompanyType, MineConfig } from '@/common/api/home'

interface Opening {
  companyType: CompanyType | ''
  login: MineConfig['login']
  canPassLogin: boolean
  hasWxAPP: boolean
  /** The way that the user chose last: 1 the password, any other value the code. */
  lastWay: unknown
}

/** Whether the page opens on the phone form, and whether that asks for the password. */
export function chooseOpening({ companyType, login, canPassLogin, hasWxAPP, lastWay }: Opening) {
  if (companyType === 'admin' || login?.onlyPass) return { phoneLogined: true, isPassWord: true }
  const phoneLogined = !hasWxAPP || companyType === 'commission'
  const prefersPassword = lastWay === undefined ? Boolean(login?.passAdvance) : lastWay === 1
  return { phoneLogined, isPassWord: phoneLogined && canPassLogin && prefersPassword }
}
