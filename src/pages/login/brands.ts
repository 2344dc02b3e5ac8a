import { shallowRef } from 'vue'
import type { Recased } from '@/common/ajax/keyCase'
import type { Brand } from '@/common/api/account'
import { useApp } from '@/common/services'
import type { Placed } from '@/components/page/placed'
import type VPicker from '@/components/picker/vPicker.vue'
import { platform } from '@/platform'

export type ListedBrand = Recased<Brand, 'lower'>

/** The brand to log in to, where an app serves several. */
export function useBrands(picker: Placed<typeof VPicker>) {
  const { $ajax } = useApp()
  const company = shallowRef<ListedBrand>()
  const companyList = shallowRef<ListedBrand[]>([])

  function getBrand() {
    $ajax('/api/user/company_list', {}, { noToken: true, transfer: 'lower' }).done(({ data }) => {
      companyList.value = data ?? []
      company.value = companyList.value.find(({ is_recent }) => is_recent) ?? companyList.value[0]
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
    })
  }

  return { company, getBrand, pickBrand }
}
