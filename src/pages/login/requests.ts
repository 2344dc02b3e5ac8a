/*
 * Sends the requests of the login page and works out when a code may be asked for again. Depending
 * on WXLogined, phoneLogin takes its body, rules and deferred request from bindRequest or
 * loginRequest, and it checks before it sends. Both logins end in loginSuccess with the token of
 * the answer, if there is one. The countdown that getCode starts feeds time, and time feeds the
 * text of the button.
 */
import { computed, type Ref, ref } from 'vue'
import { phoneRules } from '@/areas/account/phoneCountry'
import { POST } from '@/common/ajax/options'
import { md5 } from '@/common/md5'
import { useApp } from '@/common/services'
import { signFields } from '@/common/sign'
import { useAction } from '@/components/action/action'
import { useCountdown } from '@/components/time/countdown'
import { platform } from '@/platform'
import type { ListedBrand } from './brands'
import type { FormRules, LoginForm } from './form'

/** What the page sends: the request for a code, the login or the binding of a phone, and WeChat's grant. */
export function useLoginRequests(
  { form, enteredPhone, login, WXLogined, isPassWord, hasCheck, isRight, checkAgree }: LoginForm,
  company: Ref<ListedBrand | undefined>,
  loginSuccess: (token?: string) => Promise<void>,
) {
  const { store, token, CONFIG, $ajax, sendRecord } = useApp()
  const { toast } = platform.feedback

  const countryCode = computed(() => store.loginCodeItem?.countryCode ?? '')
  const invite_code = computed(() => store.queryVal?.invite_code ?? '')

  const countdown = useCountdown()
  // Stays true after the first request, so that a countdown without a value reads -1 and the
  // button says 重新获取 rather than 获取验证码.
  const hasAsked = ref(false)
  /** -2: never asked for a code; -1: may ask again; else the seconds until then. */
  const time = computed(() => countdown.left.value ?? (hasAsked.value ? -1 : -2))
  const codeButton = computed(() => {
    if (time.value >= 0) return `${time.value}s`
    return time.value === -1 ? '重新获取' : '获取验证码'
  })

  const getCode = useAction(async () => {
    const phone = enteredPhone()
    const isFit = await isRight({ phone }, [{ key: 'phone', val: phoneRules(store.loginCodeItem) }])
    // The time is looked at after the await, since a countdown may have begun while the phone was
    // being checked. With 0 seconds left it still refuses; only the negative values let a request
    // through.
    if (!isFit || time.value >= 0) return
    hasAsked.value = true
    // Starts before the request goes out, because the request is not awaited: a second tap must
    // find the countdown running while the answer is pending. A failure stops it again.
    countdown.start(59)
    const invitation = !WXLogined.value &&
      invite_code.value && { inviteWay: 2, inviteCode: invite_code.value }
    $ajax(
      WXLogined.value ? '/api/wechat/send/captcha' : '/api/wx_app/login/send/captcha',
      { phone, companyId: company.value?.company_id, countryCode: countryCode.value, ...invitation },
      { type: 'post', noToken: !WXLogined.value, header: signFields({ phone }, CONFIG.messSalt) },
    )
      .done(() => toast('获取验证码成功', { icon: 'success' }))
      .fail(countdown.stop)
  })

  /** The seller whose link has brought the user sees who that was. */
  function recordBinding() {
    // The binding does not wait for this, and the empty handler swallows a failed getShop, so a
    // missing record cannot disturb the login.
    store.getShop().then(
      () => sendRecord({ type: 'auth', times: 0 }),
      () => {},
    )
  }

  function bindRequest() {
    const { valid_code } = form
    const phone = enteredPhone()
    // The keys name fields of the body, validCode here but valid_code in loginRequest, because
    // isRight is given the two together.
    const rules: FormRules = [
      { key: 'phone', val: phoneRules(store.loginCodeItem) },
      { key: 'validCode', val: [{ required: true, msg: '请输入验证码' }] },
    ]
    const body = { phone, validCode: valid_code, countryCode: countryCode.value }
    const send = () => $ajax('/api/wx_app/bind/userphone', body, POST).done(recordBinding)
    return { body, rules, send }
  }

  function loginRequest() {
    const { valid_code, password } = form
    const phone = enteredPhone()
    const { openid, unionid } = token
    // An empty password stays empty instead of being hashed: the digest of nothing is a full
    // string, which would satisfy the required rule below.
    const secret = isPassWord.value ? { password: password && md5(password) } : { valid_code }
    const body = {
      type: isPassWord.value ? ('password' as const) : ('captcha' as const),
      phone,
      country_code: countryCode.value,
      ...(openid && unionid && { openid, unionid }),
      ...secret,
      ...(login.value.multiBrand && { company_id: company.value?.company_id }),
      ...(invite_code.value && { invite_way: 2, invite_code: invite_code.value }),
    }
    const rules: FormRules = [
      {
        key: 'phone',
        val: isPassWord.value ? [{ required: true, msg: '请输入手机号码' }] : phoneRules(store.loginCodeItem),
      },
      isPassWord.value
        ? { key: 'password', val: [{ required: true, msg: '请输入密码' }] }
        : { key: 'valid_code', val: [{ required: true, msg: '请输入验证码' }] },
    ]
    if (login.value.multiBrand)
      rules.push({ key: 'company_id', val: [{ required: true, msg: '请选择品牌' }] })
    const send = () => $ajax('/api/wx_app/login', body, { type: 'post', noToken: true, loading: true })
    return { body, rules, send }
  }

  const phoneLogin = useAction(async () => {
    const { body, rules, send } = WXLogined.value ? bindRequest() : loginRequest()
    // The agreement is looked at only once the fields fit. The body exists by then, but send is a
    // function, so nothing goes out until both checks pass.
    if (!(await isRight(body, rules)) || !checkAgree()) return
    platform.device.hideKeyboard()
    const { data } = await send().promise()
    await loginSuccess(data?.token)
  })

  const wxLogin = useAction(
    async ({ ask }) => {
      if (!checkAgree()) return
      const granted = await ask(platform.sharing.authorize()).catch(() => toast('登录失败'))
      if (!granted) return
      const { data } = await $ajax(
        '/api/wx_app/auth',
        { ...granted },
        { type: 'post', noToken: true, loading: '登录中' },
      ).promise()
      // Reached only when the request succeeds. A rejection leaves at the await, with hasCheck as
      // it was and loginSuccess not called.
      hasCheck.value = false
      await loginSuccess(data?.token)
    },
    { excludes: phoneLogin },
  )

  return { time, codeButton, getCode, phoneLogin, wxLogin }
}
