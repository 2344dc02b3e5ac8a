import { computed, reactive, ref } from 'vue'
import { phoneDigits } from '@/areas/account/phoneCountry'
import type { ValidationRule } from '@/common/method'
import { plainPhone } from '@/common/method/text'
import { useApp } from '@/common/services'
import { useKept } from '@/components/page/kept'
import { platform } from '@/platform'

export type FormRules = { key: string; val: ValidationRule[] }[]
export type LoginForm = ReturnType<typeof useLoginForm>

/** What the user has typed, the way of logging in that is shown, and the checks before anything is sent. */
export function useLoginForm() {
  const { store, METHOD } = useApp()
  const { toast } = platform.feedback

  const form = reactive({
    phone: platform.phoneStorage.get<string>('login_phone') ?? '',
    password: '',
    valid_code: '',
  })
  const phoneLogined = ref(false)
  const isPassWord = ref(false)
  // The code is looked up in another app.
  const { held } = useKept('loginForm', () => ({
    phone: form.phone,
    phoneLogined: phoneLogined.value,
    isPassWord: isPassWord.value,
  }))
  if (held) {
    form.phone = held.phone
    phoneLogined.value = held.phoneLogined
    isPassWord.value = held.isPassWord
  }
  const enteredPhone = () => plainPhone(form.phone)
  /** The field that has to be put right. */
  const wrong = ref('')
  /** Signed in with WeChat, but without a phone: the form binds one. */
  const WXLogined = ref(false)
  const hasCheck = ref(false)

  const login = computed(() => store.mine.login ?? {})
  const accountName = computed(() => {
    if (!isPassWord.value) return '手机号'
    return login.value.onlyPass ? '帐号' : '手机号/帐号'
  })
  const canPassLogin = computed(
    () => !WXLogined.value && !store.mine.account?.hidePass && !login.value.onlyPass,
  )
  const phoneLen = computed(() => (isPassWord.value ? 32 : phoneDigits(store.loginCodeItem)))
  const needsCheck = computed(() => !!login.value.agree?.length && !hasCheck.value)
  const login_disabled = computed(() => {
    const secret = isPassWord.value ? form.password : form.valid_code
    return !form.phone || !secret || needsCheck.value
  })

  function changeLoginWay() {
    isPassWord.value = !isPassWord.value
    wrong.value = ''
    platform.phoneStorage.set('login_passway', isPassWord.value ? 1 : 2)
  }

  /** Tells of the first field that isn't right. */
  async function isRight(values: object, rules: FormRules): Promise<boolean> {
    wrong.value = ''
    for (const rule of rules) {
      try {
        await METHOD.validate(values, [rule])
      } catch (message) {
        wrong.value = rule.key
        toast(String(message))
        return false
      }
    }
    return true
  }

  function checkAgree(): boolean {
    if (needsCheck.value) toast('请先阅读并同意协议')
    return !needsCheck.value
  }

  return {
    form,
    enteredPhone,
    wrong,
    phoneLogined,
    WXLogined,
    isPassWord,
    hasCheck,
    login,
    accountName,
    canPassLogin,
    phoneLen,
    login_disabled,
    changeLoginWay,
    isRight,
    checkAgree,
  }
}
