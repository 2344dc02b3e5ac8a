/*
 * Drives the mounted address editor through its DOM and checks what it posts, whether it navigates
 * back and which address the store then holds. A test opens an editor with openEditor, waits until
 * the loaded or pasted values stand in the fields, types or clicks, and submits the form. Answers
 * given as functions read variables of the test, so the server's state can change between two
 * requests. A remount on the same services plays a reload, since what the editor has kept there
 * outlives its elements.
 */
import { describe, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { regionTree } from '../../../server/regions'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import AddressEdit from './address_edit.vue'

/**
 * It holds the same name, phone, region and street as the pasted text, so a new address made from
 * that text can be recognised in this row.
 */
const saved = {
  addr_id: 7,
  name: '林晓晴',
  phone: '13800138001',
  province: '浙江省',
  province_id: 330000,
  city: '杭州市',
  city_id: 330100,
  county: '西湖区',
  county_id: 330106,
  detail: '文三路478号',
  default: 1,
}
const pasted = '林晓晴 13800138001 浙江省杭州市西湖区文三路478号'

/**
 * The answers passed in are spread last and so replace the defaults for their paths; the clipboard
 * is empty unless a test fills it.
 */
function openEditor(query = '', answers: FreshOptions['answers'] = {}, clipboard = '') {
  const fresh = freshServices({
    token: 'test',
    answers: {
      '/api/regions': { data: regionTree },
      '/api/user/address/detail': { data: saved },
      '/api/user/address/create': { data: { addr_id: 9 } },
      '/api/user/address/modify': {},
      '/api/user/address/set_default': {},
      '/api/user/address/default/cancel': {},
      ...answers,
    },
  })
  // Set before mounting, so that a read during the mount already gets this text.
  fresh.device.copied.mockResolvedValue(clipboard)
  const { element, page } = mountComponent(AddressEdit, fresh.services, {
    url: `/pages/me/address_edit?${query}`,
  })
  // Read from the DOM at each call. The first value is undefined before the fields are drawn and
  // empty before they are filled, so waiting for values()[0] covers both. The street is a textarea
  // and isn't among them.
  const values = () =>
    [...element.querySelectorAll<HTMLInputElement>('.field input')].map(({ value }) => value)
  // Setting a value from a script fires no event, so the input event is sent by hand. A selector
  // that finds nothing throws, or the test would go on without having typed.
  const type = (selector: string, text: string) => {
    const field = element.querySelector<HTMLInputElement>(selector)
    if (!field) throw new Error(`No field ${selector}`)
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  // Dispatching the event skips the browser's own validation of the form, so the checks that run
  // are the editor's.
  const save = () => element.querySelector('form')?.dispatchEvent(new Event('submit'))
  // Keeps the order of sending and drops the reads: "/api/user/address/set_default" becomes
  // "set_default".
  const posts = () =>
    fresh.sent
      .filter(({ method }) => method === 'POST')
      .map(({ path }) => path.replace('/api/user/address/', ''))
  return { ...fresh, element, page, values, type, save, posts }
}

// The first save makes address 9 and then fails at set_default with code 5. The second must modify
// 9, as another create would leave two addresses.
it('changes the address that it has made when only the default step failed', async () => {
  let isBusy = true
  const { element, values, save, posts, sent, pages } = openEditor(
    '',
    {
      '/api/user/address/detail': { data: { ...saved, default: 0 } },
      '/api/user/address/set_default': () => (isBusy ? { code: 5, msg: '系统繁忙' } : {}),
    },
    pasted,
  )
  await vi.waitUntil(() => values()[0])
  element.querySelector<HTMLElement>('[role=switch]')?.click()
  save()
  await vi.waitUntil(() => posts().includes('set_default'))
  await vi.waitUntil(() => element.textContent?.includes('删除收货地址'))
  expect(pages.navigateBack).not.toHaveBeenCalled()
  isBusy = false
  // A submit can come while the first save is still ending, so it is repeated until a third post
  // is out. The exact list of posts below proves that the repeats send nothing twice.
  await vi.waitUntil(() => {
    save()
    return posts().length > 2
  })
  await vi.waitUntil(() => pages.navigateBack.mock.calls.length)
  expect(posts()).toEqual(['create', 'set_default', 'modify', 'set_default'])
  expect(sent.find(({ path }) => path.endsWith('modify'))?.params.addr_id).toBe('9')
})

// The create times out after the server has stored the row. The editor has to find it in the list
// by its contents, as row 6 of another name is there too, and hand over id 7.
it('finds the address that it has made when the answer is lost', async () => {
  const rows = [{ ...saved, addr_id: 6, name: '李雷' }]
  const answers = {
    '/api/user/address/create'() {
      rows.unshift(saved)
      return new HttpFailure('timeout')
    },
    '/api/user/address/list': () => ({ data: [...rows] }),
  }
  const { values, save, pages, services } = openEditor('c=1', answers, pasted)
  await vi.waitUntil(() => values()[0])
  save()
  await vi.waitUntil(() => pages.navigateBack.mock.calls.length)
  expect(services.store.address).toMatchObject({ addr_id: 7, name: '林晓晴' })
})

// The server's 1 for the default arrives in the store as true.
it('hands the chosen address back with its id', async () => {
  const { values, save, pages, services } = openEditor('m=7&c=1')
  await vi.waitUntil(() => values()[0])
  save()
  await vi.waitUntil(() => pages.navigateBack.mock.calls.length)
  expect(services.store.address).toMatchObject({ addr_id: 7, name: '林晓晴', default: true })
})

// The new address is saved under 李雷, so the name in the store tells it from the usual default,
// 林晓晴.
it.each([
  ['new one where there is no default', null, '李雷'],
  ['default one elsewhere', saved, '林晓晴'],
])('after one was added outside an order, parcels go to the %s', async (_, usual, name) => {
  const info = { '/api/user/address/default/info': { data: usual } }
  const { values, save, pages, services } = openEditor('', info, pasted.replace('林晓晴', '李雷'))
  await vi.waitUntil(() => values()[0])
  save()
  await vi.waitUntil(() => pages.navigateBack.mock.calls.length)
  await vi.waitFor(() => expect(services.store.address?.name).toBe(name))
})

// The saved address is the default, so one click turns the switch off. That takes a request of its
// own after modify.
it('ends the default when its switch is turned off', async () => {
  const { element, values, save, posts, pages } = openEditor('m=7')
  await vi.waitUntil(() => values()[0])
  element.querySelector<HTMLElement>('[role=switch]')?.click()
  save()
  await vi.waitUntil(() => pages.navigateBack.mock.calls.length)
  expect(posts()).toEqual(['modify', 'default/cancel'])
})

it('leaves the page alone that the user has gone to while it saved', async () => {
  const { values, save, posts, pages } = openEditor('m=7')
  await vi.waitUntil(() => values()[0])
  save()
  // The save is under way but unanswered here; from now on the editor's page is no longer the
  // current one, and going back would close another.
  pages.current.mockReturnValue(undefined)
  await vi.waitUntil(() => posts().includes('modify'))
  // One turn of the timers lets the rest of the save run; without it the check would pass too
  // early.
  await new Promise((resolve) => setTimeout(resolve))
  expect(pages.navigateBack).not.toHaveBeenCalled()
})

// The county still has its name but no id, so the form looks complete and the save must stop by
// itself.
it('has a region chosen anew that the server no longer knows', async () => {
  const unknown = { data: { ...saved, county_id: undefined } }
  const { element, values, save, posts } = openEditor('m=7', { '/api/user/address/detail': unknown })
  await vi.waitUntil(() => values()[0])
  save()
  await vi.waitUntil(() => element.textContent?.includes('请选择区'))
  expect(posts()).toEqual([])
})

// The first text lacks a region, so nothing of it is used, not even the phone. In the second half
// a whole address arrives after a name was typed, and the phone stays empty as well.
it('takes from the clipboard a whole address only, and never over what was typed', async () => {
  const partial = openEditor('', {}, '13800138001 文三路478号')
  await vi.waitUntil(() => partial.sent.length)
  await new Promise((resolve) => setTimeout(resolve))
  expect(partial.values()).toEqual(['', ''])

  // Replaced by the promise's resolve below, so that the test decides when the clipboard answers.
  let answer = (_text: string) => {}
  const late = openEditor()
  late.device.copied.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve
    }),
  )
  // The slow clipboard is set only after mounting, so the page is shown once more to have it read.
  emit(late.page, 'onShow')
  await vi.waitUntil(() => late.values().length)
  late.type('.field input', '陈志远')
  answer(pasted)
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect(late.values()).toEqual(['陈志远', ''])
})

it('after the phone has dropped it, shows what is saved by now, unless something was typed', async () => {
  let name = '林晓晴'
  const { services, type, values } = openEditor('m=7', {
    '/api/user/address/detail': () => ({ data: { ...saved, name } }),
  })
  await vi.waitUntil(() => values()[0])
  async function comeBack() {
    document.body.replaceChildren()
    const { element } = mountComponent(AddressEdit, services, { url: '/pages/me/address_edit?m=7' })
    await vi.waitUntil(() => element.querySelector('.field input'))
    return element.querySelector<HTMLInputElement>('.field input')
  }
  name = '李雷'
  expect((await comeBack())?.value).toBe('李雷')
  // This types into the first editor, whose element has left the document; the next mount must
  // take the draft over.
  type('.field input', '陈志远')
  await new Promise((resolve) => setTimeout(resolve))
  expect((await comeBack())?.value).toBe('陈志远')
})

describe('an address that is changed elsewhere while it is edited', () => {
  const place = { longitude: '120.12', latitude: '30.27' }
  // Street, default and coordinates all differ from the saved ones, so each shows whose value was
  // sent.
  const moved = { detail: '解放北路1号', default: 0, longitude: '120.58', latitude: '30.01' }

  // The answer is copied at each request, so change and remove take effect from the next read on,
  // not in what the editor has loaded.
  function edit() {
    const answer: { data?: typeof saved; code?: number; msg?: string } = { data: { ...saved, ...place } }
    const editor = openEditor('m=7', { '/api/user/address/detail': () => ({ ...answer }) })
    const change = (to: object) => Object.assign(answer, { data: { ...saved, ...to } })
    const remove = () => Object.assign(answer, { code: 404, msg: '地址不存在', data: undefined })
    const modified = () => editor.sent.find(({ path }) => path.endsWith('modify'))?.params
    return { ...editor, change, remove, modified }
  }

  // Only the phone was entered here, so the rest must come from a fresh read at saving. The
  // default went from 1 to 0 elsewhere; as the switch wasn't touched, no default/cancel follows.
  it.each(['at once', 'after a reload'])('keeps that, but for what was entered here, %s', async (when) => {
    const { services, type, values, save, change, modified, pages, posts } = edit()
    await vi.waitUntil(() => values()[0])
    type('[autocomplete=tel-national]', '13900000009')
    // save is bound to the first form, so after a remount the new form has to be submitted
    // instead.
    let submit = save
    if (when === 'after a reload') {
      await new Promise((resolve) => setTimeout(resolve))
      document.body.replaceChildren()
      const { element } = mountComponent(AddressEdit, services, { url: '/pages/me/address_edit?m=7' })
      await vi.waitUntil(() => element.querySelector('form'))
      submit = () => element.querySelector('form')?.dispatchEvent(new Event('submit'))
    }
    change(moved)
    submit()
    await vi.waitUntil(() => pages.navigateBack.mock.calls.length)
    expect(modified()).toMatchObject({ ...moved, default: '0', phone: '13900000009' })
    expect(posts()).toEqual(['modify'])
  })

  // Region, street and coordinates count as one: the county stays 西湖区 although 滨江区 was saved
  // elsewhere, and the coordinates are emptied, since neither pair belongs to the new street.
  it('goes nowhere half: who has changed the street has said where it is', async () => {
    const { type, values, save, change, modified, pages } = edit()
    await vi.waitUntil(() => values()[0])
    type('textarea', '文三路500号')
    change({ county: '滨江区', county_id: 330108, ...moved })
    save()
    await vi.waitUntil(() => pages.navigateBack.mock.calls.length)
    expect(modified()).toMatchObject({ county: '西湖区', detail: '文三路500号', longitude: '', latitude: '' })
  })

  // The fresh read fails at saving, so nothing is posted, and the typed phone stays for another
  // try.
  it('is not saved when nobody knows how it is now', async () => {
    const { element, type, values, save, remove, posts } = edit()
    await vi.waitUntil(() => values()[0])
    type('[autocomplete=tel-national]', '13900000009')
    remove()
    save()
    await vi.waitUntil(() => element.textContent?.includes('地址不存在'))
    expect(posts()).toEqual([])
    expect(values()).toContain('13900000009')
  })

  // The server holds 13900000009 although the editor got a timeout. Typing 13800138001 again
  // equals what was first loaded, yet it must be sent, or the server would keep the other number.
  it.each(['at once', 'after a reload'])('is saved as put back after a lost answer, %s', async (when) => {
    const server = { phone: saved.phone, isCutOff: false }
    const { type, values, save, pages, services } = openEditor('m=7', {
      '/api/user/address/detail': () =>
        server.isCutOff
          ? new HttpFailure('network')
          : { data: { ...saved, default: 0, phone: server.phone } },
      '/api/user/address/modify': ({ params }) => {
        // Only a changed phone cuts the server off: it is stored, but its answer and the reads
        // after it fail. The old phone put back is answered normally.
        server.isCutOff = params.phone !== saved.phone
        server.phone = String(params.phone)
        return server.isCutOff ? new HttpFailure('timeout') : {}
      },
    })
    await vi.waitUntil(() => values()[0])
    type('[autocomplete=tel-national]', '13900000009')
    save()
    await vi.waitUntil(() => server.isCutOff)
    type('[autocomplete=tel-national]', saved.phone)
    let submit = save
    if (when === 'after a reload') {
      await new Promise((resolve) => setTimeout(resolve))
      document.body.replaceChildren()
      const { element } = mountComponent(AddressEdit, services, { url: '/pages/me/address_edit?m=7' })
      submit = () => element.querySelector('form')?.dispatchEvent(new Event('submit'))
    }
    server.isCutOff = false
    await vi.waitUntil(() => {
      submit()
      return pages.navigateBack.mock.calls.length
    })
    expect(server.phone).toBe(saved.phone)
  })
})
