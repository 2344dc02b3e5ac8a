export interface SocketOptions {
  url: string
  /** A browser can't send them; a native container does. */
  headers?: Record<string, string>
  onOpen(): void
  onMessage(text: string): void
  onError(): void
}

/** Once it is closed, none of its handlers runs. */
export interface Socket {
  /** It is closing or closed, by either side. */
  readonly isClosed: boolean
  /** Tells whether the text has gone out. */
  send(text: string): Promise<boolean>
  close(): void
}

export interface Sockets {
  open(options: SocketOptions): Socket
}

const DEAD: Socket = { isClosed: true, send: async () => false, close() {} }

function connect(url: string): WebSocket | undefined {
  try {
    // An address without a host means the app's own server.
    return new WebSocket(new URL(url, location.href).href.replace(/^http/, 'ws'))
  } catch {
    // The error names the address, which may hold a login: it goes no further.
    return undefined
  }
}

export const sockets: Sockets = {
  open({ url, onOpen, onMessage, onError }) {
    const socket = connect(url)
    if (!socket) return DEAD
    socket.onopen = () => onOpen()
    socket.onmessage = ({ data }) => typeof data === 'string' && onMessage(data)
    socket.onerror = () => onError()
    return {
      get isClosed() {
        return socket.readyState >= WebSocket.CLOSING
      },
      async send(text) {
        if (socket.readyState !== WebSocket.OPEN) return false
        socket.send(text)
        return true
      },
      close() {
        socket.onmessage = socket.onerror = null
        // Closing one that still connects makes the browser log its address.
        if (socket.readyState === WebSocket.CONNECTING) socket.onopen = () => socket.close()
        else socket.close()
      },
    }
  },
}
