/*
 * Signs the page for the chat client and sends calls through it. `invoke` waits for `connect`,
 * which keeps one attempt per `Services` and shares it among callers, while `configure` fetches
 * the signature and hands it to the client.
 */
import { platform } from '@/platform'
import type { ChatClient } from '@/platform/chatClient'
import type { Services } from './services'

const INTERFACES = [
  'selectExternalContact',
  'getCurExternalContact',
  'sendChatMessage',
  'selectEnterpriseContact',
  'openUserProfile',
]

const configured = new WeakMap<Services, Promise<ChatClient>>()

async function configure({ $ajax, CONFIG }: Services, isQuiet: boolean) {
  const client = await platform.loadChatClient()
  const page = { url: client.pageUrl(), type: CONFIG.isWxwork ? 'direct' : undefined } as const
  const { data } = await $ajax('/api/wechat/jsapi', page, { canNoToken: true, noAlert: isQuiet }).promise()
  if (!data) throw undefined
  const { corpId: corpid, agentId: agentid, timestamp, nonceStr, signature } = data
  try {
    await client.configureAgent({ corpid, agentid, timestamp, nonceStr, signature, jsApiList: INTERFACES })
  } catch (reason) {
    if (!isQuiet) void platform.feedback.modal({ content: `err:${reason}`, cancelText: '' })
    throw reason
  }
  return client
}

/** The page is signed and the agent configured once; after a failure, whoever waits for it tries again. */
export function connect(services: Services, isQuiet = false): Promise<ChatClient> {
  const attempt = configured.get(services)
  // Waiters retry with their own `isQuiet`, so after a quiet attempt fails, a sender's retry can
  // still show the modal.
  if (attempt) return attempt.catch(() => connect(services, isQuiet))
  const ready = configure(services, isQuiet)
  configured.set(services, ready)
  // Registered before any waiter's handler, so the failed attempt has left the map when they call
  // `connect` again.
  ready.catch(() => configured.delete(services))
  return ready
}

export async function invoke(services: Services, name: string, args?: object) {
  const client = await connect(services)
  const reply = await client.invoke(name, args)
  if (reply.err_msg !== `${name}:ok`) throw reply
  return reply
}
