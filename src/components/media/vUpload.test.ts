/*
 * Uploads one picked picture through the component's exposed method and checks the shape of what
 * it reports: an address, a list or the page's own choice.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VUpload from './vUpload.vue'

const data = { url: 'https://files/1.png', encryUrl: 'secret' }

// The allowed count decides on a list, not the number picked: one picture with a count of 3 still
// gives an array.
it.each([
  ['the address', {}, data.url],
  ['a list when several were allowed', { param: { count: 3 } }, [data.url]],
  ['what the page makes of the answer', { fn: (answer: { data: unknown }) => answer.data }, data],
])('reports %s', async (_, props, expected) => {
  const { services, pickers } = freshServices({
    token: 'test',
    answers: { '/api/cgi/file/upload': { data } },
  })
  pickers.images.mockResolvedValue([{ path: 'local:1.png', size: 1, name: '1.png' }])
  const onUpload = vi.fn()
  const { exposed } = mountComponent<{ upload(): Promise<void> }>(VUpload, services, {
    props: { ...props, onUpload },
  })
  await exposed.upload()
  expect(onUpload).toHaveBeenCalledExactlyOnceWith(expected)
})
