/*
 * Turns an HTTP upgrade into a live-room socket. The cookie gives the world, the token and app
 * code give the company and user, and welcome then supplies what to do when the socket speaks or
 * leaves. Frames go out through the server's toText, so their paths become full addresses as in
 * API answers.
 */
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import type { LiveFrame, LiveMessage } from '@/common/api/live/socket'
import { welcome } from './areas/live/room/visit'
import { catchUp } from './model/opening'
import { tenantOfSocket, userOfToken } from './sessions'
import type { World } from './world'

export type Upgrade = (request: IncomingMessage, connection: Duplex, head: Buffer) => void

interface Surroundings {
  worldOf(request: IncomingMessage): World
  toText(request: IncomingMessage, frame: LiveFrame): string
}

function readMessage(text: string): LiveMessage | undefined {
  try {
    const message = JSON.parse(text)
    // Anything without a numeric eventType is dropped silently, null and broken JSON included.
    return typeof message?.eventType === 'number' ? message : undefined
  } catch {
    return undefined
  }
}

/** The sockets of the live rooms. Only a signed-in user gets one. */
export function createSockets({ worldOf, toText }: Surroundings): Upgrade {
  let server: WebSocketServer | undefined

  return (request, connection, head) => {
    const query = new URL(request.url ?? '', 'http://server').searchParams
    const [world, token] = [worldOf(request), query.get('token') ?? '']
    const tenant = tenantOfSocket(world, token, query.get('appCode'))
    const place = tenant && { world, tenant }
    if (place) catchUp(place)
    const userId = place && userOfToken(place, token)
    // No WebSocket exists yet, so the refusal is written to the raw connection as plain HTTP.
    if (!place || !userId) return void connection.end('HTTP/1.1 401 Unauthorized\r\n\r\n')

    // Made at the first accepted upgrade and shared by later ones. It opens no port of its own and
    // takes messages of up to 16384 bytes.
    server ??= new WebSocketServer({ noServer: true, maxPayload: 16 * 1024 })
    server.handleUpgrade(request, connection, head, (socket) => {
      const send = (receive: LiveMessage) => socket.send(toText(request, { receive }))
      const { hear, leave } = welcome({ ...place, userId, send })
      socket.on('message', (data) => {
        const message = readMessage(String(data))
        try {
          if (message) hear(message)
        } catch (error) {
          console.error(error)
        }
      })
      // Errors need a listener, as an unheard error event is thrown. A close follows an error, so
      // leave can be called twice.
      socket.on('close', leave).on('error', leave)
    })
  }
}
