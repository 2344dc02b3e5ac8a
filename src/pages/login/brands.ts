import { shallowRef } from 'vue'
import type { Recased } from '@/common/ajax/keyCase'
import type { Brand } from '@/common/api/account'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useKept } from '@/components/page/kept'
import type { Placed } from '@/components/page/placed'
import type VPicker from '@/components/picker/vPicker.vue'
import { platform } from '@/platform'

export type ListedBrand = Recased<Brand, 'lower'>

/** The brand to log in to, where an app serves several. */
export function useBrands(picker: Placed<typeof VPicker>) {
  const { $ajax, token } = useApp()
  const company = shallowRef<ListedBrand>()
  const companyList = shallowRef<ListedBrand[]>([])
  // The texted code is looked up in another app.
  const { held } = useKept('loginBrand', () => company.value?.company_id)
  /** That of the login that has lapsed, also after a pick or a reload. */
  const { held: lapsed = token.lapsedDv } = useKept('lapsedBrand', () => token.lapsedDv ?? undefined, {
    immediate: true,
  })
  /** The way back leads into a brand that wasn't chosen. */
  const isElsewhere = () => !!lapsed && !!company.value && !isSameId(company.value.company_id, lapsed)

  function getBrand() {
    $ajax('/api/user/company_list', {}, { noToken: true, transfer: 'lower' }).done(({ data }) => {
      const list = data ?? []
      companyList.value = list
      // After a lapsed login, the next one goes on in its brand.
      const known = [company.value?.company_id, held, token.lapsedDv]
        .map((id) => list.find(({ company_id }) => isSameId(company_id, id)))
        .find(Boolean)
      company.value = known ?? list.find(({ is_recent }) => is_recent) ?? list[0]
    })
  }

  function pickBrand() {
    if (!companyList.value.length) {
      // Loading them may have failed.
      getBrand()
      return platform.feedback.toast('暂无品牌')
    }
    const list = companyList.value.map((brand) => ({ name: brand.name, value: brand.company_id, brand }))
    picker.value?.show({ title: '选择品牌', list, activeItems: company.value?.company_id }).done((chosen) => {
      company.value = [chosen].flat()[0]?.brand
      token.lapsedDv = null
    })
  }

  return { company, getBrand, pickBrand, isElsewhere }
}
