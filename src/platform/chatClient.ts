interface ClientReply {
  /** The interface's name, a colon, and "ok" or what went wrong. */
  err_msg?: string
}

interface AgentConfig {
  corpid: string
  agentid: string | number
  timestamp: string | number
  nonceStr: string
  signature: string
  jsApiList: string[]
}

/** The enterprise-chat client around the app. */
export interface ChatClient {
  /** The address that the client expects to be signed. */
  pageUrl(): string
  /** Rejects with the client's words. */
  configureAgent(config: AgentConfig): Promise<void>
  invoke(name: string, args?: object): Promise<ClientReply>
}

interface ClientScript {
  agentConfig(config: AgentConfig & { success(): void; fail(reply: { errMsg?: string }): void }): void
  invoke(name: string, args: object, answer: (reply: ClientReply) => void): void
}

const loaded = () => (window as { wx?: ClientScript }).wx

function loadScript(src: string) {
  return new Promise((onload, onerror) => {
    document.head.append(Object.assign(document.createElement('script'), { src, onload, onerror }))
  })
}

export async function connect(): Promise<ChatClient> {
  const source = import.meta.env.VITE_CHAT_CLIENT_SCRIPT
  if (!loaded() && source) await loadScript(source)
  const script = loaded()
  if (!script) throw new Error('The chat client offers no script')
  return {
    pageUrl: () => location.href.replace(/#.*/, ''),
    configureAgent: (config) =>
      new Promise((success, refuse) =>
        script.agentConfig({ ...config, success, fail: ({ errMsg }) => refuse(errMsg) }),
      ),
    invoke: (name, args = {}) => new Promise((answer) => script.invoke(name, args, answer)),
  }
}
