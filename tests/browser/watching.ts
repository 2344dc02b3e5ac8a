import type { App } from './phone'

/** Resolves when the server has let the user into the room. */
export function joining({ page }: App) {
  return new Promise<void>((resolve) =>
    page.on('websocket', (socket) =>
      socket.on('framereceived', ({ payload }) => String(payload).includes('"eventType":17') && resolve()),
    ),
  )
}
