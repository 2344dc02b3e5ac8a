import type { EventBus } from '@/platform/events'
import type { PageQuery } from '@/platform/pages'
import type { ImagePickerOptions } from '@/platform/pickers'
import type { Answered } from '../ajax/contract'
import type { UploadForm, UploadPath } from '../ajax/types'
import type { Failure, Id, ResponseEnvelope } from '../api'
import type { CountryCodeItem, Permission, UserProfile } from '../api/account'
import type { AddressRecord, LocationRecord } from '../api/address'
import type { CartLine, CartType, CheckoutLine } from '../api/cart'
import type { LaunchQuery } from '../api/common'
import type { NoteMedia } from '../api/content/notes'
import type { AgentRecord, SellingPolicy } from '../api/dealer'
import type { RecommendGroup } from '../api/goods'
import type { CompanyType, ConfigQuery, HomeConfig, MineConfig } from '../api/home'
import type { LiveGoods } from '../api/live/records'
import type { ShareImages } from '../api/share'
import type { GoodsDraft } from '../api/shelf/own'
import type { ShopRecord } from '../api/shop'
import type { SellerShop } from '../api/store/guides'
import type { AgentStockGoods, ShiftMember } from '../api/warehouse'

/** The title bar of the tab container. */
export interface TitleRecord {
  uri: string
  title: string
  frontColor: string
  bgColor: string
  isSticky: boolean
  hideTitle?: boolean
}

/** Cart lines, as the screens edit them. */
export interface CartItem extends CartLine {
  _check: boolean
  _left: number
  _num: number
}

export type CartList = CartItem[] & {
  /** The lines have come from the server at least once. */
  _one?: true
  /** Which cart it is, as `cartInUse` names them. */
  _cart?: string
  /** Why the last load failed. The lines are then the ones from before: none doesn't mean an empty cart. */
  _failure?: Failure
}

export type StockMode = 'offline' | 'online'

/** The store's own events, each with the list of its values. */
export interface StoreEvents {
  /** An order has been placed or paid. */
  order: []
}

export interface EventHub extends Pick<EventBus<StoreEvents>, 'on' | 'once'> {
  fire: EventBus<StoreEvents>['emit']
}

/** What belongs to the user: it goes when another one signs in. */
export interface PersonalState {
  hasLogin: boolean
  userInfo: UserProfile | null
  unReadMsg: number | null
  address: AddressRecord | null
  cartList: CartList
  /** The cart lines by goods and `choiceKey`. */
  cartObj: Record<
    string,
    Record<string, { id: number; shop_id: number; num: number; _num: number } | null>
  > | null
  nowList: CheckoutLine[]
  recommend: RecommendGroup[] | null
  chooseGoodsList: LiveGoods[]
  goodsComment: unknown[]
  communityObj: { type: 'image' | 'video'; image: NoteMedia[] } | null
  shareCode: string | null
  freight: FreightAmounts | null
  selectAddress: {
    latitude: number
    longitude: number
    province: string
    city: string
    county: string
    name: string
    detail: string
  } | null
  /** Nearby shops follow the device's position; else the chosen address. */
  hasDing: boolean
  onGoshop: 'seller' | 'buyer'
  /** The store that somebody works in, if they have chosen one: `workplaceOf` tells which it is. */
  workplace: Id | null
  /** The stores that have taken them on, once these have been asked for. */
  workplaces: SellerShop[] | null
  session: unknown
  wxcode: unknown
  groupVal: Record<string, unknown> | null
  /** What modules have asked to be remembered with `rememberForUser`. */
  memories: Map<unknown, unknown>
}

export interface RootState extends PersonalState {
  emmit: EventHub
  navigateToClicked: boolean
  /** Large, and read everywhere: only its replacement is noticed, no change inside it. */
  homeConfig: HomeConfig | null
  shop: ShopRecord | null
  /** 0: open the login page at the next need; 1: quiet; 2: the login page has been shown. */
  loginStatus: 0 | 1 | 2
  appCheck: boolean
  location: LocationRecord | null
  queryVal: LaunchQuery | null
  loginCodeItem: CountryCodeItem | null
  titleObj: TitleRecord | null
  companyConfig: Record<string, unknown>
}

export interface RootGetters {
  readonly pageColor: string
  readonly pageStyle: string
  /** Named in requests and shared links: the company of the link, else the user's, else the build's. */
  readonly companyCode: string
  readonly companyType: CompanyType | ''
  readonly mine: MineConfig & { warehouse: NonNullable<MineConfig['warehouse']> }
  readonly stock_cart_type: { cart_type: CartType; stock_type: '' | 'local' | 'cloud' }
  readonly stock_type: '' | 'local' | 'cloud'
  readonly cart_type: CartType
  readonly kefuSession: Record<string, string | number>
  readonly permission: Permission
  readonly shareImgs: ShareImages
  readonly shareId: string
  readonly level: number
}

type MemberChange<Name extends string, Held> = Held extends readonly unknown[]
  ? never
  : Held extends object
    ? { [Member in keyof Held & string]: { key: `${Name}/${Member}`; val: Held[Member] } }[keyof Held &
        string]
    : never

export type StateChange = {
  [Name in keyof RootState]: { key: Name; val: RootState[Name] } | MemberChange<Name, RootState[Name]>
}[Exclude<keyof RootState, 'emmit' | 'memories'>]

export interface RootMutations {
  /** A key of the form "a/b" sets member `b` of the state record `a`. */
  setVal(change: StateChange): void
  setUserInfoPhone(phone: string): void
  removeCartList(ids: (number | string)[]): void
  setCartList(list: CartList): void
  /** Hands the lines to the checkout that is opened next. */
  setNowList(list: CheckoutLine[]): void
  changLogin(on: boolean): void
  setSession(session: unknown): void
  changUserInfo(profile: UserProfile | null): void
  /** Nothing of the user is left, in the store or for the next one to find in storage. */
  forgetUser(): void
  setLoginStatus(status: 0 | 1 | 2): void
}

/** Where a picture goes unless said otherwise. */
export type PicturePath = '/api/cgi/file/upload'

export interface UploadImageOptions<T = string, Path extends UploadPath = PicturePath> {
  param?: Partial<ImagePickerOptions>
  url?: Path
  /** Turns one answer into that picture's result; else it is the answer's `url`. */
  fn?: (answer: ResponseEnvelope<Answered<Path, 'post'>>) => T
  uploadFormdata?: UploadForm<Path>
}

export interface RootActions {
  /** Takes over the launch parameters of a link that has opened the app or brought it to the front. */
  followLink(query: PageQuery, scene?: string): void
  /** From now on the requests name this company. */
  enterCompany(header: string): void
  /** Forgets the link that has led here, and goes back to the build's own company. */
  leaveLink(): void
  getToken(force?: boolean): Promise<string>
  getQwLoginState(options?: { name?: string; errorType?: boolean }): Promise<void>
  getHomeConfig(params?: ConfigQuery): Promise<HomeConfig>
  getProfile(force?: boolean): Promise<UserProfile>
  getUnReadMsg(force?: boolean): Promise<number>
  getShop(options?: {
    flag?: boolean
    shop_id?: number | string
    company_id?: number | string
    toMyShop?: boolean
    /** The server has picked `shop_id`, and nobody has chosen it. */
    isPicked?: boolean
  }): Promise<ShopRecord>
  /** Loads the shop that is shown anew. With `flag` alone, `getShop` lets the server lead the user to another. */
  reloadShop(): Promise<ShopRecord>
  /** With `id`, a spec's, its line comes ticked. */
  getCartList(change?: boolean | { id?: Id; unit_id?: Id; cache?: boolean }): Promise<CartList>
  getRecommend(options?: { flag?: boolean; shop_id?: number | string }): Promise<RecommendGroup[]>
  setCompanyConfig(): Promise<void>
  /** With `shop_id`, the user comes to that shop of the company by a link. */
  loginByToken(options: { company_id: Id; shop_id?: Id }): Promise<void>
  /** Never settles when the user leaves the picker. */
  upload<T = string, Path extends UploadPath = PicturePath>(
    options?: UploadImageOptions<T, Path>,
  ): Promise<T[]>
  getGeo<T extends { city: string; county: string; detail: string }>(
    address: T,
  ): Promise<T & { longitude: string; latitude: string }>
  getAddrByLoc(position: { longitude: number | string; latitude: number | string }): Promise<LocationRecord>
  /** Until the next login or start, an applicant isn't led back to the membership audit. */
  lookAround(): void
  allInHome(options?: { path?: string; ref?: { initPopupRecommender(): void } }): Promise<void>
}

/** Where parcels go. The record is `store.address`. */
export interface DeliveryAddress {
  /** The user has chosen it, for the next order. */
  setAddress(address: AddressRecord | null): void
  /** The choice has served: the next order begins with the default address. */
  releaseAddress(): void
  /** The chosen address, else the default one. */
  getAddress(force?: boolean): Promise<AddressRecord | null>
}

/** The central store. Pages read it freely and may assign fields of its records. */
export interface RootStore extends RootState, RootGetters, RootMutations, RootActions, DeliveryAddress {}

export interface TokenStore {
  token: string | null
  openid: string | null
  unionid: string | null
  /** In the live-only build, the company whose login the token is. */
  isDv: number | string | null
  /** The company of a login that has lapsed: the next one goes on there. */
  lapsedDv: number | string | null
  set(token: string): void
  remove(): void
  setDv(login: { token: string; companyId: number | string }): void
  setOpenid(openid: string | null): void
  setUnionid(unionid: string | null): void
  /**
   * With `isSamePerson`, who goes on with another account, the link and the way that led here still count.
   * `isForced`: the page shows nothing without a login, which leads back to it.
   */
  logout(options?: { isSamePerson?: boolean; isForced?: boolean }): void
}

/** One caller's share in the loading layer. */
export interface LoadingLayer {
  title?: string
  mask?: boolean
  /** Something is being changed: the phone's back action waits for the outcome too. */
  holdsBack?: boolean
}

/** The app's loading layer. It stays until each `show` has met its `hide`, or its page has closed. */
export interface LoadingStore {
  readonly visible: boolean
  readonly title: string
  readonly mask: boolean
  readonly holdsBack: boolean
  show(options?: LoadingLayer): LoadingLayer
  /** Takes what `show` returned. */
  hide(layer: LoadingLayer): void
}

export type PolicyList = SellingPolicy[] & { amtAvailable?: number; amtTotal?: number }

/** The dealer channel of the signed-in user. */
export interface WarehouseState {
  agent: AgentRecord | null
  shiftMember: ShiftMember | null
  shiftGoods: AgentStockGoods[] | null
  hasEnterPick: boolean
  dhType: StockMode
  allPolicyList: PolicyList | null
  policyList: SellingPolicy[] | null
  accountPolicyList: SellingPolicy[] | null
  policy: SellingPolicy | null
  accountPolicy: SellingPolicy | null
}

export interface WarehouseStore extends WarehouseState {
  /** The company offers cloud stock to the dealer's level. */
  readonly isCloudShown: boolean
  readonly dhTypeGetter: StockMode
  setAgent(agent: AgentRecord | null): void
  setMember(member: ShiftMember | null): void
  setGoods(goods: AgentStockGoods[] | null): void
  setHasEnterPick(on: boolean): void
  setDHType(mode: StockMode): void
  /** The stock of a goods that the dealer buys. Once they pick another pool, their own choice holds again. */
  bringDHType(mode: StockMode): void
  setPolicy(policy: SellingPolicy | null): void
  setAccountPolicy(policy: SellingPolicy | null): void
  setPolicyList(list: PolicyList | null): void
  /** Drops everything that belongs to the signed-in user. */
  forget(): void
  /** Takes up what storage keeps of the user's choices. */
  readChoices(): void
  getAgent(force?: boolean): Promise<AgentRecord>
  getPolicyList(force?: boolean): Promise<PolicyList | undefined>
  getPolicy(): Promise<SellingPolicy | null>
  /**
   * For buying and moving goods: it rejects where the company has pools and they can't be had, as "none" would
   * mean another cart and the stock of all pools. `tells`: the user learns why, for a tap.
   */
  requirePolicy(how?: { force?: boolean; tells?: boolean }): Promise<SellingPolicy | null>
  getAccountPolicyList(force?: boolean): Promise<SellingPolicy[] | null>
}

export interface GoodsStore {
  createGoods: GoodsDraft
  setGoods(goods?: GoodsDraft): void
  setCombinedGoods(change: Partial<GoodsDraft>): void
}

/** The amounts of a freight rule, as they are typed: pieces or kilograms, and yuan. */
export type FreightAmounts = Record<'num' | 'carriage' | 'num_added' | 'carriage_added', string>
