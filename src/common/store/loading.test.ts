import { expect, it } from 'vitest'
import { freshServices } from '../../../tests/support/services'

it('lets each caller end its own layer and no other', () => {
  const { loading } = freshServices().services
  const saving = loading.show({ title: '提交中', mask: true, holdsBack: true })
  const reading = loading.show()
  expect(loading).toMatchObject({ visible: true, title: '提交中', mask: true, holdsBack: true })
  loading.hide(saving)
  loading.hide(saving)
  expect(loading).toMatchObject({ visible: true, title: '', mask: false, holdsBack: false })
  loading.hide(reading)
  expect(loading.visible).toBe(false)
})
