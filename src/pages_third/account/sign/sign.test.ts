/*
 * Drives the signing form as a user would, under fake timers, with the services replaced by canned
 * answers. `openForm` puts a form and its link into the window's storage before anything is
 * mounted, so each test starts with a code already asked for. The tests then type, submit and look
 * at whether a page was opened.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../../tests/support/hands'
import { type } from '../../../../tests/support/lossyLine'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import Sign from './sign.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Has the shape that `phoneOf` reads: the phone stands between the first "=" and "&code".
 */
const LINK = 'https://sign.example/?phone=13800138002&code='
const AGENT = {
  signedType: 'agent',
  agentName: '周明',
  agentIdNumber: '330106199305201224',
  agentPhoneNumber: '13800138002',
}

/** An agent has asked for a code, and the phone has dropped the page since. */
function openForm() {
  const fresh = freshServices({ token: 'token', answers: { '/api/signing': { data: LINK } } })
  // As an earlier release has kept it.
  fresh.platform.windowSecrets.set('signing_1', { form: AGENT, link: LINK })
  // Each call mounts a new page on the same services, so a second one finds what the first has
  // kept.
  const open = () =>
    mountComponent(Sign, fresh.services, { url: '/sign?typeId=2&merchantId=M1&merchantName=A' })
  return { ...fresh, open }
}
const isOpened = ({ pages }: ReturnType<typeof openForm>) => vi.mocked(pages.navigateTo).mock.calls.length > 0
const submit = async () => {
  document.querySelector('form')?.dispatchEvent(new Event('submit'))
  await pass()
}

// The names are typed one after another into the same row, so only the last one counts at the
// submit.
test.each([
  ['of the one who asked for it', ['周明'], true],
  ['after a slip that was taken back', ['周名', '周明'], true],
  ['not of another one', ['林晓晴'], false],
])('a code signs the contract in the name %s', async (_, names, signs) => {
  const form = openForm()
  form.open()
  await pass()
  await type('验证码', '888888')
  for (const name of names) await type('经办人', name)
  await submit()
  expect(isOpened(form)).toBe(signs)
})

test('another signer gets a code at once, and whoever has gone to sign is asked what came of it, also after a reload', async () => {
  const form = openForm()
  form.open()
  await pass()
  await tapText('获取验证码')
  await type('经办人', '林晓晴')
  await pass()
  await tapText('获取验证码')
  // Also proves that there were just two requests, since the lengths of the arrays must match.
  expect(form.sentTo('/api/signing')).toMatchObject([{ agentName: '周明' }, { agentName: '林晓晴' }])
  await type('验证码', '888888')
  await submit()
  expect(isOpened(form)).toBe(true)
  // Takes the first page's text away, so what is found below comes from the second mount.
  document.body.replaceChildren()
  form.open()
  await pass()
  expect(document.body.textContent).toContain('查询签约结果')
})
