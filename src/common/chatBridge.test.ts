/*
 * Runs the chat bridge against a stubbed `wx` whose calls succeed unless a test overrides them
 * once. `enterClient` builds new services for each test, so no signing carries over from the one
 * before. The recorded requests, agent configurations, modals and messages then show which attempt
 * a caller got.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { replacePlatform } from '@/platform'
import { connect } from '@/platform/chatClient'
import { freshServices } from '../../tests/support/services'

afterEach(() => void vi.unstubAllGlobals())

function enterClient() {
  const data = { corpId: 'ww1', agentId: 2, timestamp: 3, nonceStr: 'n', signature: 's' }
  const fresh = freshServices({
    config: { isWxwork: true, isWeChat: true },
    answers: { '/api/wechat/jsapi': { data } },
  })
  const client = {
    agentConfig: vi.fn(({ success }) => success()),
    invoke: vi.fn((name, _args, answer) => answer({ err_msg: `${name}:ok` })),
  }
  vi.stubGlobal('wx', client)
  replacePlatform({ loadChatClient: connect })
  return {
    ...fresh,
    client,
    send: () => fresh.services.wechat.invoke('sendChatMessage', { msgtype: 'text' }),
  }
}

test('the page is signed once, and only "ok" is a success', async () => {
  const { client, sent, send } = enterClient()
  await send()
  client.invoke.mockImplementationOnce((name, _args, answer) => answer({ err_msg: `${name}:fail` }))
  await expect(send()).rejects.toEqual({ err_msg: 'sendChatMessage:fail' })
  // Two sends, yet one request and one `agentConfig` call: a failed reply doesn't undo the
  // signing.
  expect(sent).toMatchObject([{ params: { type: 'direct' } }])
  expect(client.agentConfig.mock.calls).toMatchObject([[{ corpid: 'ww1', agentid: 2, signature: 's' }]])
})

test('a refused agent is told once something is sent, which it is not, and is tried again', async () => {
  const { client, feedback, send, services } = enterClient()
  const refuse = ({ fail }: { fail(reply: object): void }) => fail({ errMsg: 'invalid signature' })
  // The first refusal meets the quiet `initJssdk`, the second the first `send`; the last `send`
  // falls back to the success that `enterClient` set.
  client.agentConfig.mockImplementationOnce(refuse).mockImplementationOnce(refuse)
  await expect(services.wechat.initJssdk()).rejects.toBeDefined()
  expect(feedback.modal).not.toHaveBeenCalled()
  await expect(send()).rejects.toBeDefined()
  expect(feedback.modal).toHaveBeenCalledWith(expect.objectContaining({ content: 'err:invalid signature' }))
  expect(client.invoke).not.toHaveBeenCalled()
  await expect(send()).resolves.toBeDefined()
})

test('what is sent while the page is being signed outlasts the failure of that, or tells its own', async () => {
  const { client, feedback, send, services } = enterClient()
  const refuse = ({ fail }: { fail(reply: object): void }) => fail({ errMsg: 'invalid signature' })
  client.agentConfig.mockImplementationOnce(refuse).mockImplementationOnce(refuse)
  services.wechat.initJssdk().catch(() => {})
  // Both sends wait for the quiet attempt. Once it is refused, the first starts a new one and the
  // second waits for that. Its refusal shows the modal and rejects the first, while the second
  // starts a third attempt, which succeeds and invokes once.
  const [first, second] = await Promise.allSettled([send(), send()])
  expect([first.status, second.status]).toEqual(['rejected', 'fulfilled'])
  expect([feedback.modal.mock.calls.length, client.invoke.mock.calls.length]).toEqual([1, 1])
})
