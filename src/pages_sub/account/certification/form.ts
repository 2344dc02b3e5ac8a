/*
 * Holds the fields of a certification, reads texts out of its pictures and sends it for a person
 * or a company. An upload stores the picture's address, and for a card's front or a licence it
 * starts a recognition, which fills in the matching fields or leaves a message in unreadable. Both
 * objects are given to useKept, and what it held is copied back during setup.
 */
import { reactive, watch } from 'vue'
import { POST } from '@/common/ajax/options'
import { useApp } from '@/common/services'
import { useKept } from '@/components/page/kept'

const needed = (msg: string) => [{ required: true, msg }]

export const PERSON_RULES = {
  idcardFace: needed('请上传身份证(正面)'),
  idcardBack: needed('请上传身份证(反面)'),
  idcardPerson: needed('请上传手持身份证照'),
  name: needed('请填写姓名'),
  idcard: needed('请填写身份证号'),
  phone: needed('请填写手机号'),
}

export const COMPANY_RULES = {
  businessLicense: needed('请上传营业执照'),
  companyName: needed('请填写企业名称'),
  companyIdCode: needed('请填写统一社会用代码/工商注册码'),
  legalPerson: needed('请填写法人代表姓名'),
  ...PERSON_RULES,
}

export type Picture = 'businessLicense' | 'bylaws' | 'idcardFace' | 'idcardBack' | 'idcardPerson'

/** The fields of a certification, and what recognition makes of its pictures. */
export function useCertificationForm() {
  const { $ajax } = useApp()
  const form = reactive({
    businessLicense: '',
    bylaws: '',
    companyName: '',
    companyIdCode: '',
    legalPerson: '',
    idcardFace: '',
    idcardBack: '',
    idcardPerson: '',
    name: '',
    idcard: '',
    phone: '',
  })
  const unreadable = reactive<Partial<Record<Picture, string>>>({})
  const { held } = useKept('certification', () => ({ form, unreadable }), { isSecret: true })
  Object.assign(form, held?.form)
  Object.assign(unreadable, held?.unreadable)

  // Writing a trimmed text runs this watcher once more; that run assigns equal values, which
  // trigger nothing. Fields have to stay strings, hence the empty texts for missing data below.
  watch(form, () => {
    for (const field of Object.keys(form) as (keyof typeof form)[]) form[field] = form[field].trim()
  })

  function readCard(url: string) {
    $ajax('/api/e_contract/idcard_face/ocr', { url }, POST).done(({ data }) => {
      // The address identifies the request: once the picture was replaced or removed, its late
      // answer must not fill in the fields.
      if (form.idcardFace !== url) return
      if (data) Object.assign(form, { name: data.name ?? '', idcard: data.num ?? '' })
      else unreadable.idcardFace = '请上传有效身份证照片'
    })
  }

  function readLicence(url: string) {
    $ajax('/api/e_contract/business_license/ocr', { url }, POST).done(({ data }) => {
      if (form.businessLicense !== url) return
      if (!data) unreadable.businessLicense = '请上传有效营业执照'
      else
        for (const field of ['companyName', 'companyIdCode', 'legalPerson'] as const)
          form[field] = data[field] ?? ''
    })
  }

  function upload(address: string, key: Picture) {
    unreadable[key] = undefined
    // Has to precede the recognition, whose answer is compared with it. An empty address removes
    // the picture and starts none.
    form[key] = address
    if (address && key === 'idcardFace') readCard(address)
    if (address && key === 'businessLicense') readLicence(address)
  }

  function send(isCompany: boolean) {
    const { idcardFace, idcardBack, idcardPerson, name, idcard } = form
    // Digits alone go as a number; an empty or mixed text goes as it is.
    const phone = /^\d+$/.test(form.phone) ? Number(form.phone) : form.phone
    const companyIdCode = form.companyIdCode.toUpperCase()
    const options = { ...POST, isJson: true } as const
    return isCompany
      ? $ajax('/api/e_contract/company/auth', { ...form, companyIdCode, phone }, options)
      : $ajax(
          '/api/e_contract/person/auth',
          { idcardFace, idcardBack, idcardPerson, name, idcard, phone },
          options,
        )
  }

  return { form, unreadable, upload, send }
}
