/*
 * Maps a withdraw type to the way its bank card is bound. bindRoadOf picks the road, requestCode
 * asks for the code, and bind sends the typed values. It resolves to undefined when nothing is
 * left to do, or to the page that goes on. Failed requests reject, so a caller must handle that
 * apart from an outcome with a failure text.
 */
import { bindCardPage, signingPage, webPage } from '@/areas/withdraw/addresses'
import { sendSmsCode } from '@/areas/withdraw/cardCode'
import { POST, POST_JSON_UNMASKED } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import { WITHDRAW_TYPE as W } from '@/common/fundsConstants'
import type { Services } from '@/common/services'
import type { BindForm } from './form'

export interface Binding {
  form: BindForm
  accountType: Id
  isShop: boolean
  /** Of the card that is replaced. */
  id?: Id
  /**
   * confirmAtChannel sends it with the code, so the caller has to fill it in before bind on the
   * roads that use that function.
   */
  transId: string
}

/** Nothing: the card is bound. Else the page that goes on, and what to tell before it. */
type Outcome = { to: string; failure?: string } | undefined

export interface BindRoad {
  title?: string
  replaceTitle?: string
  hint?: string
  /** It starts from the bound card; a replacement is typed over that one's values, or into an empty form. */
  bound?: 'filled' | 'empty'
  /** The bank is looked up by the number. */
  looksUp?: boolean
  /** A request for the code that takes the whole form. Without one, the phone gets a plain message. */
  askCode?(services: Services, binding: Binding): Promise<string | boolean | null>
  bind(services: Services, binding: Binding): Promise<Outcome>
}

const JSON_BODY = { ...POST, isJson: true } as const
const CAMEL = { ...JSON_BODY, transferParam: 'camel' } as const
const FIRST_CARD = '首次提现需绑定银行卡哦~'
export const FIRST_SIGNING = '首次提现需要进行电签，完成实名认证'

/**
 * Spread into a body, this adds account_type for a shop and no key at all otherwise.
 */
const whose = ({ isShop }: Binding) => (isShop ? { account_type: 'shop' as const } : {})
const bodyOf = (binding: Binding) => ({ ...binding.form, ...whose(binding) })
/**
 * The code is what is being asked for, so the request for it leaves the field out.
 */
const lessCode = ({ form: { valid_code: _, ...rest } }: Binding) => rest
/**
 * Drops the answer's data: a fulfilled request is enough to count as bound.
 */
const bound = (): Outcome => undefined

function binder({ $ajax }: Services, binding: Binding) {
  const body = { ...bodyOf(binding), bank_account_type: binding.accountType, id: binding.id }
  return $ajax('/api/bank/card/binder', body, POST).promise().then(bound)
}

/**
 * The typed code goes out as code as well as under valid_code, which bodyOf brings from the form.
 * The id in more names the card that is replaced.
 */
function update({ $ajax }: Services, binding: Binding, more: { id: Id; sign_type?: 1; type?: 6 }) {
  const body = { ...bodyOf(binding), ...more, code: binding.form.valid_code }
  return $ajax('/api/bank/card/update', body, CAMEL).promise().then(bound)
}

/**
 * Sends only the transaction and the code, not the card's fields.
 */
function confirmAtChannel({ $ajax }: Services, binding: Binding) {
  const params = { transId: binding.transId, smsCode: binding.form.valid_code, ...whose(binding) }
  return $ajax('/api/pay/confirm_bind_bankCard', params, { loading: true }).promise().then(bound)
}

/**
 * Without an address there is no page to go on to, and the card counts as bound.
 */
const signingAt = ({ trust }: Services, url?: string | null): Outcome =>
  url ? { to: webPage(trust(url)) } : undefined

const ROADS: Record<number, BindRoad> = {
  [W.BANK]: { hint: FIRST_CARD, bound: 'filled', bind: binder },
  [W.GONGMAIL]: {
    title: '签约',
    replaceTitle: '换绑银行卡',
    hint: FIRST_SIGNING,
    bound: 'empty',
    async bind(services, binding) {
      // A replacement goes through binder and needs no signing page; the signing request below is
      // for a first card.
      if (binding.id) return binder(services, binding)
      const { data } = await services
        .$ajax('/api/gongmall/electric_sign', bodyOf(binding), JSON_BODY)
        .promise()
      return signingAt(services, data)
    },
  },
  [W.BANKCARD_COMPANY_AUDIT]: {
    looksUp: true,
    askCode: async ({ $ajax }, { form }) =>
      (await $ajax('/api/pay/bind/quick/bankcard', form, { type: 'post' }).promise()).data,
    bind: confirmAtChannel,
  },
  [W.PAY_ZHONGJIN]: {
    hint: FIRST_CARD,
    looksUp: true,
    async askCode({ $ajax }, binding) {
      // Only the empty string is left out; an account type of 0 would still be sent.
      const accountType = binding.accountType === '' ? undefined : binding.accountType
      const params = { ...lessCode(binding), accountType }
      return (await $ajax('/api/pay/open_account', params).promise()).data
    },
    bind: confirmAtChannel,
  },
  [W.PAY_YQH]: {
    title: '电签',
    hint: FIRST_SIGNING,
    bound: 'filled',
    async askCode({ $ajax }, binding) {
      return (
        await $ajax('/api/user/electric_sign/verify_code', lessCode(binding), POST_JSON_UNMASKED).promise()
      ).data
    },
    async bind(services, binding) {
      const { id, isShop, accountType } = binding
      // A replacement is done with the update alone, so the state of the signing below matters for
      // a first card only.
      if (id) return update(services, binding, { id, sign_type: 1 })
      const body = { ...bodyOf(binding), sign_type: 1 }
      const { data } = await services.$ajax('/api/user/electric_sign', body, JSON_BODY).promise()
      // A missing state counts as 0. A state of 2 leads on to signing, while 0 or 1 leads to the
      // form's page with the failure text.
      if ((data?.state ?? 0) > 1) return { to: signingPage(isShop) }
      // Shop and account type are carried along only where they are set, so the form opens again
      // for the same kind of binding.
      const to = bindCardPage({
        t: W.PAY_YQH,
        ...(isShop && { shop: 1 }),
        ...(accountType !== '' && { ac: accountType }),
      })
      return { to, failure: '证书申请失败，请重新提交' }
    },
  },
  [W.PAY_LHX]: {
    title: '电签',
    hint: FIRST_SIGNING,
    bound: 'filled',
    async bind(services, binding) {
      if (binding.id) return update(services, binding, { id: binding.id, type: 6 })
      // The address is asked for only after the bind has succeeded; a failed bind rejects here and
      // no signing page is opened.
      await services.$ajax('/api/bank/card/bind', { ...bodyOf(binding), type: 6 }, CAMEL).promise()
      const { data } = await services.$ajax('/api/salary/electric_sign/url', {}, { loading: true }).promise()
      return signingAt(services, data?.url)
    },
  },
}

/**
 * Serves the types without an entry in ROADS. Unlike binder, it sends neither bank_account_type
 * nor the id of a replaced card.
 */
const OTHER: BindRoad = {
  hint: FIRST_CARD,
  bind: ({ $ajax }, binding) => $ajax('/api/bank/card/binder', bodyOf(binding), POST).promise().then(bound),
}

export const bindRoadOf = (withdrawType: number) => ROADS[withdrawType] ?? OTHER

/**
 * The plain message is sent only when the road has no askCode. A promise is not nullish, so an
 * askCode that resolves to null does not cause a second message.
 */
export const requestCode = (services: Services, road: BindRoad, binding: Binding) =>
  road.askCode?.(services, binding) ?? sendSmsCode(services, binding.form.phone)
