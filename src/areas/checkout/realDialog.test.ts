/*
 * Drives the identity dialog as a user would: `getReal(true)` asks for a record, the form is
 * filled and submitted, and the tests look at what is handed back, told or posted. Server answers,
 * picked photos and the home config are set up anew for each test through `freshServices`. Several
 * tests hold back or change the answer of the record list, because the dialog asks for it again
 * after the form is submitted.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { MineConfig } from '@/common/api/home'
import { Deferred } from '@/common/deferred'
import { HttpFailure } from '@/platform/http'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import RealDialog from './realDialog.vue'

/**
 * The order of the keys matters: `submit` and the later checks match them to the form's inputs by
 * position, the name first and the number second.
 */
const person = { username: '林晓晴', id_card: '330106199305201227' }

/**
 * Fills only inputs that are empty, so values from a loaded record stay. Setting `value` from a
 * script fires no event, so the input event is sent by hand for Vue to take the text over.
 */
async function submit(element: Element) {
  const form = await vi.waitUntil(() => element.querySelector('form'))
  for (const [at, input] of [...form.querySelectorAll('input')].entries()) {
    input.value ||= Object.values(person)[at] ?? ''
    input.dispatchEvent(new Event('input'))
  }
  form.dispatchEvent(new Event('submit'))
}

/**
 * Runs one request from opening to its end under the given `real` settings and server records. It
 * ends at whichever comes first, a record handed over or a toast, so a refused form doesn't leave
 * the test hanging.
 */
async function save(real: MineConfig['real'], list: object[]) {
  const { services, sentTo, feedback } = freshServices({
    token: 'test',
    answers: { '/api/user/realname/list': { data: list }, '/api/user/realname/create': {} },
  })
  services.store.homeConfig = { mine: { real } }
  const { element, exposed } = mountComponent<InstanceType<typeof RealDialog>>(RealDialog, services)
  const got = vi.fn()
  exposed.getReal(true).done(got)
  await submit(element)
  await vi.waitUntil(() => got.mock.calls.length || feedback.toast.mock.calls.length)
  // Whatever didn't happen stays undefined here, and `toEqual` passes over undefined keys. An
  // expected object with `told` alone therefore also says that no record was handed over and
  // nothing was posted to create one.
  return {
    record: got.mock.calls[0]?.[0],
    told: feedback.toast.mock.calls[0]?.[0],
    posted: sentTo('/api/user/realname/create')[0],
  }
}

test('a new record is saved, and goes with the order without an id', async () => {
  const record = { ...person, realname_id: '', image_front: '', image_behind: '' }
  expect(await save({}, [])).toEqual({ record, posted: person })
})

test('nobody can close or change the record that is being saved', async () => {
  const list = vi.fn().mockReturnValueOnce({ data: [] })
  // The first answer, an empty list, opens an empty form. The second never comes, which freezes
  // the dialog in the midst of saving, so that the loading state can be looked at.
  list.mockReturnValue(new Promise(() => {}))
  const { services } = freshServices({ token: 'test', answers: { '/api/user/realname/list': list } })
  const { element, exposed } = mountComponent<InstanceType<typeof RealDialog>>(RealDialog, services)
  exposed.getReal(true)
  await submit(element)
  await vi.waitUntil(() => list.mock.calls.length === 2)
  expect(services.loading).toMatchObject({ mask: true, holdsBack: true })
})

test('without a network nobody is asked for an identity that the server may hold', async () => {
  const { services, feedback } = freshServices({
    token: 'test',
    answers: { '/api/user/realname/list': new HttpFailure('network') },
  })
  const { element, exposed } = mountComponent<InstanceType<typeof RealDialog>>(RealDialog, services)
  // The caller gets a rejection and not an endless wait; besides, no form may appear, since an
  // unanswered list doesn't mean that there is no record.
  await expect(exposed.getReal(true).promise()).rejects.toBeDefined()
  expect([element.querySelector('form'), feedback.toast.mock.calls[0]?.[0]]).toEqual([null, '网络异常'])
})

// In the first case the record has a name but the store was given no matching consignee. In the
// second the front photo is there and the back one isn't, so the message must name the back.
test.each([
  ['收货人与证件信息不一致', { nameRequieAddress: 1 }],
  ['请上传身份证反面', { idRequiredCard: 1 }],
] as const)('a record that the company would refuse is not taken: %s', async (told, real) => {
  expect(await save(real, [{ ...person, realname_id: 1, image_front: '/a' }])).toEqual({ told })
})

test('what was entered is there after a reload, in place of the record that it completes', async () => {
  const { services } = freshServices({
    token: 'test',
    answers: { '/api/user/realname/list': { data: [{ ...person, realname_id: 1 }] } },
  })
  services.store.homeConfig = { mine: { real: { idRequiredCard: 1 } } }
  // Each call mounts a new component on the same services, which stands for the reload: what the
  // second one shows can't come from the first one's own state.
  async function open() {
    const { element, exposed } = mountComponent<InstanceType<typeof RealDialog>>(RealDialog, services)
    exposed.getReal(true)
    return vi.waitUntil(() => element.querySelector('input'))
  }
  const name = await open()
  name.value = '林晓'
  name.dispatchEvent(new Event('input'))
  // Gives Vue's watchers their turn before the second mount. The list still answers with the full
  // name, so the shortened one can only be what was entered.
  await nextTick()
  expect((await open()).value).toBe('林晓')
})

test.each(['before the sheet opens', 'while it is open', 'after a refusal'])(
  'a number that is corrected %s stays when photos are added',
  async (when) => {
    // The number as the server has it at the moment. The list reads it at each request, and an
    // update is refused until it has been corrected.
    let id_card = '330106199305201234'
    const correct = () => {
      id_card = person.id_card
    }
    const { services, sentTo, pickers } = freshServices({
      token: 'test',
      answers: {
        '/api/user/realname/list': () => ({ data: [{ ...person, id_card, realname_id: 1 }] }),
        '/api/user/realname/update': () => (id_card === person.id_card ? {} : { code: 1, msg: '照片不清晰' }),
        '/api/cgi/file/upload': { data: { url: '/card', encryUrl: '/seen' } },
      },
    })
    pickers.images.mockResolvedValue([{ path: 'local:1.png', size: 1, name: '1.png' }])
    services.store.homeConfig = { mine: { real: { idRequiredCard: 1 } } }
    const { element, exposed } = mountComponent<InstanceType<typeof RealDialog>>(RealDialog, services)
    const shows = (number: string) =>
      vi.waitFor(() => expect(element.querySelectorAll('input')[1]?.value).toBe(number))
    exposed.getReal(true)
    await shows(id_card)
    // Asking again loads the corrected number into the sheet. In the other two cases the sheet
    // goes on with the old one, and only the update that is sent at the end can show the new one.
    if (when === 'before the sheet opens') {
      correct()
      exposed.getReal(true)
      await shows(id_card)
    }
    // The photos are added one by one, each awaited, since the next tap must find the first upload
    // done.
    for (const count of [1, 2]) {
      tapIn(element, '添加')
      await vi.waitFor(() => expect(element.querySelectorAll('form img')).toHaveLength(count))
    }
    // Counts the updates sent so far, so that index `length` is the first new one: 0 at first, 1
    // after a refusal. The confirm button is tapped again at each poll until that request has gone
    // out.
    async function submitted() {
      const { length } = sentTo('/api/user/realname/update')
      element.querySelector('form')?.dispatchEvent(new Event('submit'))
      await vi.waitUntil(() => element.textContent?.includes('重新上传'))
      return vi.waitUntil(() => {
        tapIn(element, '确认')
        return sentTo('/api/user/realname/update')[length]
      })
    }
    if (when === 'after a refusal') {
      await submitted()
      // The refused attempt must be over before the form is submitted again.
      await vi.waitUntil(() => !element.querySelector('[aria-busy="true"]'))
    }
    // Changes nothing in the first case, where the number was corrected before the photos.
    correct()
    expect(await submitted()).toMatchObject({ id_card, image_behind: '/card' })
  },
)

test('who goes back while the record is looked up has nothing sent', async () => {
  const record = { ...person, realname_id: 1, image_front: '/a', image_behind: '/b' }
  const late = new Deferred<{ data: object[] }>()
  const list = vi.fn().mockReturnValueOnce({ data: [{ ...record, image_behind: '' }] })
  const { services, sentTo, pickers } = freshServices({
    token: 'test',
    answers: {
      '/api/user/realname/list': list.mockReturnValue(late.promise()),
      '/api/cgi/file/upload': { data: { url: '/card', encryUrl: '/seen' } },
    },
  })
  pickers.images.mockResolvedValue([{ path: 'local:1.png', size: 1, name: '1.png' }])
  services.store.homeConfig = { mine: { real: { idRequiredCard: 1 } } }
  const { element, exposed } = mountComponent<InstanceType<typeof RealDialog>>(RealDialog, services)
  exposed.getReal(true)
  await vi.waitUntil(() => element.querySelector('form'))
  tapIn(element, '添加')
  // Two images after one tap: the front came with the record, the back was just uploaded.
  await vi.waitFor(() => expect(element.querySelectorAll('form img')).toHaveLength(2))
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await vi.waitUntil(() => element.textContent?.includes('重新上传'))
  tapIn(element, '确认')
  await vi.waitUntil(() => list.mock.calls.length === 2)
  // While the record is merely looked up, the mask is on but doesn't hold the user back, unlike
  // during the saving tested above.
  expect(services.loading).toMatchObject({ mask: true, holdsBack: false })
  element.querySelector<HTMLElement>('[aria-label="关闭"]')?.click()
  // The answer arrives after the dialog was closed. Waiting for the mask to go lets the dialog
  // finish with it, so the empty list of updates isn't just a matter of looking too early.
  late.resolve({ data: [record] })
  await vi.waitUntil(() => !services.loading.mask)
  expect(sentTo('/api/user/realname/update')).toEqual([])
})

test('whoever has no record yet gets one of their own, and not that of the last consignee', async () => {
  const { services, sent, pickers } = freshServices({
    token: 'test',
    answers: {
      '/api/user/realname/list': { data: [{ ...person, realname_id: 1 }] },
      '/api/user/realname/create': {},
      '/api/cgi/file/upload': { data: { url: '/card', encryUrl: '/seen' } },
    },
  })
  pickers.images.mockResolvedValue([{ path: 'local:1.png', size: 1, name: '1.png' }])
  services.store.homeConfig = { mine: { real: { idRequiredCard: 1, nameRequieAddress: 1 } } }
  const { element, exposed } = mountComponent<InstanceType<typeof RealDialog>>(RealDialog, services)
  const inputs = () => [...element.querySelectorAll<HTMLInputElement>('form input')]
  // Changes the consignee in the store before asking, as `nameRequieAddress` ties the record to
  // that name. The server has a record for the first name only.
  function askFor(name: string) {
    Object.assign(services.store, { address: { name } })
    return exposed.getReal(true)
  }
  const shows = (...texts: string[]) =>
    vi.waitFor(() => expect(inputs().map(({ value }) => value)).toEqual(texts))
  function enter(...texts: string[]) {
    for (const [at, input] of inputs().entries()) {
      input.value = texts[at] ?? ''
      input.dispatchEvent(new Event('input'))
    }
  }

  askFor(person.username)
  await shows(...Object.values(person))
  const saved = vi.fn()
  askFor('王强').done(saved)
  await shows('', '')
  enter('王强', '11010519491231002X')
  askFor('李静')
  // The third name must get neither the server's record nor what was just typed for the second.
  await shows('', '')

  askFor(person.username)
  await shows(...Object.values(person))
  // Here the second name is typed over the loaded record of the first. Asking for that name then
  // has to keep the typed text, through both uploads too.
  enter('王强', '11010519491231002X')
  askFor('王强').done(saved)
  for (const count of [1, 2]) {
    tapIn(element, '添加')
    await vi.waitFor(() => expect(element.querySelectorAll('form img')).toHaveLength(count))
  }
  await shows('王强', '11010519491231002X')
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await vi.waitUntil(() => element.textContent?.includes('重新上传'))
  tapIn(element, '确认')
  await vi.waitUntil(() => saved.mock.calls.length)
  // `toMatchObject` also compares the length of an array, so exactly one request went out: a
  // create. An update would have overwritten the first consignee's record.
  expect(sent.filter(({ path }) => /create|update/.test(path))).toMatchObject([
    { path: '/api/user/realname/create', params: { username: '王强', image_behind: '/card' } },
  ])
  // Once saved, the entry must not turn up for the next name.
  askFor('李静')
  await shows('', '')
})
