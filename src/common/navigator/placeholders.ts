import { md5 } from '../md5'

/** In an address it stands for the id by which outside pages know the user. */
export const OPEN_ID = '{_open_user_id_}'

/** What a web address can ask to be told about the user. */
export interface Told {
  invite_code?: string | null
  phone?: string | null
  open_user_id?: string | null
}

/** The one thing that may stand in an address which the user shares. */
export const fillInviteCode = (address: string, told?: Told): string =>
  address.replaceAll('{_invite_code_}', () => told?.invite_code ?? '')

export const fillAll = (address: string, told?: Told): string =>
  fillInviteCode(address, told)
    .replaceAll('{_phone_}', () => told?.phone ?? '')
    .replace(/_md5\((.*)\)_/s, (_, text: string) => md5(text))
    .replaceAll(OPEN_ID, () => told?.open_user_id ?? '')
