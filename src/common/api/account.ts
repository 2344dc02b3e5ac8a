import type { Flag, Id } from '.'
import type { OwnShop } from './shop'

declare module '.' {
  interface Calls {
    'GET /api/user/profile': { data: UserProfile }
    'GET /api/user/config/check': { params: { shopId?: Id }; data: { isForward?: Flag; url?: string } }
    /** `state` 1: approved. */

    'GET /api/user/company_list': { data: Brand[] }
    'GET /api/wx_app/international/sms': { data: CountryCodeItem[] }
    'POST /api/wx_app/login/send/captcha': {
      params: CodeRequest & { inviteWay?: number; inviteCode?: string }
    }
    'POST /api/wx_app/login': {
      params: {
        type: 'captcha' | 'password'
        phone: string
        country_code?: string
        valid_code?: string
        /** Its MD5 digest. */
        password?: string
        openid?: string
        unionid?: string
        company_id?: Id
        invite_way?: number
        invite_code?: string
      }
      data: { token: string }
    }
    'POST /api/wx_app/auth': { params: { code: string }; data: { token: string } }
    'POST /api/wechat/send/captcha': { params: CodeRequest }
    'POST /api/wx_app/bind/userphone': {
      params: { phone: string; validCode: string; countryCode?: string }
      data: { token?: string } | null
    }
    /** A newcomer becomes a user of that company, and the sharer's whose code is sent along. */
    'POST /api/user/login_by_company': {
      params: { company_id: Id; invite_code?: string }
      data: { token: string }
    }
    'POST /api/user/logout': { data: null }
    'POST /api/appPush/save': { params: { clientId: string; uuid: string } }

    /** Which passwords are set. */
    'GET /api/password/state': { data: Record<PasswordKind, boolean> }
    'POST /api/captcha/send': { params: { module: string; phone?: string; countryCode?: string } }
    'POST /api/password/set': {
      params: { type: PasswordKind; way: 'captcha'; captcha: string; password: string; phone?: string }
    }

    'POST /api/user/change/old/phone/sms': { data: null }
    'POST /api/user/change/old/phone': { params: { oldCaptcha: string } }
    'POST /api/user/change/new/phone/sms': { params: { newPhone: string; countryCode?: string } }
    /** Answers with what the user has to confirm, or with why the phone can't be had. */
    'GET /api/user/change/new/phone': {
      params: { oldCaptcha: string; newCaptcha: string; newPhone: string }
      data: string
      refusal: string | null
    }
    'POST /api/user/define/change/phone': { params: { newPhone: string } }

    'GET /api/vip/info': {
      params: { invite_code: string }
      data: { nickname?: string; avatar?: string; can_invite?: Flag }
    }
    /** `type` 1: the company's own inviter. */
    'POST /api/vip/invite_code': { params: { invite_code: string; type?: number } }
    'GET /api/vip/bind/invitor/config/info': {
      data: { inviteCode?: string; nickname?: string; avatar?: string }
    }

    'GET /api/user/info/get': { data: AvatarInfo }
    /** `state` 1: take WeChat's picture; 2: what is sent. */
    'POST /api/user/info/set': { params: { state: 1 | 2; avatar?: string; nickname?: string } }
    'POST /api/user/birthday/set': { params: { date: string } }
    'GET /api/user/privacy/state': { data: PrivacyItem[] }
    'POST /api/user/privacy/update': { params: { id: Id; type: string; state: 0 | 1 } }

    'GET /api/user/realname/list': { data: RealNameRecord[] }
    'GET /api/user/realname/detail': { params: { realname_id: Id }; data: RealNameRecord }
    'POST /api/user/realname/add': { params: RealNameFields; data: { realname_id: Id } }
    /** At the checkout. It becomes the default. */
    'POST /api/user/realname/create': { params: Omit<RealNameFields, 'is_default'> }
    'POST /api/user/realname/update': { params: RealNameFields & { realname_id: Id } }
    'POST /api/user/realname/delete': { params: { realname_id: Id } }

    /** 1: the user has applied. */
    'GET /api/user/deregister/state': { data: number }
    'POST /api/user/deregister/captcha/send': { params: { phone: string } }
    'POST /api/user/deregister/captcha/valid': { params: { phone: string; validCode: string } }
    'POST /api/user/deregister/apply': { params: { type: number; reason?: string } }
  }
}

declare module './home' {
  interface MineConfig {
    login?: {
      official?: { key?: string; text?: string }
      agree?: { name: string; url: string }[]
      logo?: string
      /** The user logs in to one of several brands. */
      multiBrand?: Flag
      /** The user can choose the country of the phone. */
      isoCode?: Flag
      /** Accounts with passwords only. */
      onlyPass?: Flag
      /** The password way comes first. */
      passAdvance?: Flag
      /** Another login page. */
      otherLogin?: { name: string; url: string }
    }
    account?: {
      hidePhoneChange?: Flag
      /** Also: no login by password. */
      hidePass?: Flag
      hidePayPass?: Flag
      hideBank?: Flag
      hidePrivacy?: Flag
      showDeregister?: Flag
      /** The merchant types that can't be opened. */
      hideZjTypeArr?: number[]
      /** The pay ways for which a merchant can apply. */
      showPayFeatureArr?: number[]
    }
    /** `idRequiredCard`: a real-name record needs pictures of the identity card. */
    real?: {
      /** A real-name record needs pictures of both sides of the card. */
      idRequiredCard?: Flag
      /** Its name must be that of the consignee. */
      nameRequieAddress?: Flag
    }
  }
}

/** The signed-in user. */
export interface UserProfile {
  /** The user's own. */
  shop?: OwnShop | null
  info: {
    user_id: number | string
    nickname?: string
    avatar?: string
    phone?: string
    /** 2: frozen. */
    user_state?: number
    /** "yyyy-MM-dd"; can be set once. */
    birthday?: string
    gender?: number
    /** The login account. */
    primary?: string
    invite_code?: string
    can_invite?: Flag
    regions?: unknown
    /** The WeChat id that the user tells others. */
    wx?: string
    open_user_id?: string
    open?: string
    union?: string
    vip_level?: number
    level_name?: string
    /** The day on which the member reached the level. */
    level_changed_time?: string
    /** 0: the member programme waits for its activation. */
    vip_auth?: number
    /** 0: may not buy. */
    vip_allow_buy?: number
    invitor_user_id?: number | string | null
    invitor_nickname?: string
    invitor_avatar?: string
    /** An inviter must be bound. */
    invitor_required?: Flag
    /** The inviter of the launch is bound without asking. */
    invitor_default?: Flag
  }
  /** The user's role in the shop. */
  identity?: 'buyer' | 'seller' | 'clerk' | 'veeker'
  account?: {
    /** Fen. */
    amt_balance?: number
    amt_available?: number
    /** Yuan texts, added by the loader. */
    _balance?: string
    _available?: string
  }
  stations?: { un_read_total?: number }
  permission?: Permission
  /** The membership upgrade in progress. */
  progress?: { id?: number; current?: number; expected?: number; state?: number }
  order?: { to_pay?: number; to_deliver?: number; delivered?: number }
  /** The tenant that the user belongs to. */
  app_code?: string
}

export interface Permission {
  order: Flag
  operate: Flag
  invite: Flag
}

/** A person as goods that need a buyer's identity are ordered for. */
export interface RealNameRecord {
  realname_id: number
  username: string
  id_card: string
  /** The stored addresses of the identity card's two sides. */
  image_front?: string
  image_behind?: string
  /** Where the two can be seen; only the detail has them. */
  url_front?: string
  url_behind?: string
  is_default: 0 | 1
}

export type PasswordKind = 'account' | 'payment'

/** A brand that the user can log in to. */
export interface Brand {
  companyId: number
  name: string
  isRecent?: number
}

export interface CountryCodeItem {
  countryName: string
  /** The dialling digits. */
  isoCode: string
  countryCode: string
}

export interface AvatarInfo {
  /** The picture of the user's WeChat profile. */
  wxAvatar?: string
  /** The user's own. */
  ctmAvatar?: string
}

export interface PrivacyItem {
  id: number
  type: string
  /** 0: related members see it. */
  state: 0 | 1
  isHidden?: boolean
}

interface CodeRequest {
  phone: string
  countryCode?: string
  companyId?: Id
}

interface RealNameFields {
  username: string
  id_card: string
  is_default: Flag
  image_front?: string
  image_behind?: string
}
