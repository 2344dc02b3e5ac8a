/*
 * Mounts the goods list, taps its plus button and checks what a new quantity does to the line's
 * remark.
 */
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { LIST_MODE, type StockLine } from './lines'
import StockGoodsList from './stockGoodsList.vue'

test.each([
  ['packaging that was chosen goes', ['整箱'], ''],
  ['what was typed stays', undefined, '整箱*2'],
])('with another quantity, %s', (_, arr, remark) => {
  const { services } = freshServices()
  services.store.homeConfig = { mine: { order: { assemblyMethods: { arr } } } }
  // Reactive, so that the component's change shows and can be read back here. A stock of 9 leaves
  // room above the 2 chosen.
  const list = reactive<StockLine[]>([{ goods_id: 1, spec_id: 1, num: 9, _num: 2, remark: '整箱*2' }])
  const { element } = mountComponent(StockGoodsList, services, { props: { list, type: LIST_MODE.shift } })
  element.querySelector<HTMLElement>('[aria-label="增加"]')?.click()
  expect(list[0]).toMatchObject({ _num: 3, remark })
})
