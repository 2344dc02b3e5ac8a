import { type Album, album } from './album'
import { type Chat, createChat } from './chat'
import type { ChatClient } from './chatClient'
import { keepAsking } from './code'
import { handOverComposed } from './composing'
import { type Credentials, credentials } from './credentials'
import { platform, replacePlatform } from './current'
import { takeCommaAsPoint } from './decimalComma'
import { type Device, device } from './device'
import { createEvents, type EventBus } from './events'
import { type Feedback, feedback } from './feedback'
import { readFile } from './files'
import { type Http, http } from './http'
import { type Maps, maps } from './maps'
import { createPages, type Pages } from './pages'
import { type Payment, payment } from './payment'
import { type Pickers, pickers } from './pickers'
import { type Push, push } from './push'
import { createRuntime, type Runtime } from './runtime'
import { type Scanner, scanner } from './scanner'
import { createSharing, type Sharing } from './sharing'
import type { Sockets } from './socket'
import {
  type KeyValueStorage,
  phoneStorage,
  type SecretStorage,
  storage,
  type UserStorage,
  windowSecrets,
  windowStorage,
} from './storage'
import { type CreateSurface, createSurface } from './surface'
import { type Viewport, viewport } from './viewport'
import { type Views, views } from './views'

/** What the app expects of the phone. */
export interface Platform {
  album: Album
  chat: Chat
  createSurface: CreateSurface
  credentials: Credentials
  device: Device
  events: EventBus
  feedback: Feedback
  http: Http
  maps: Maps
  pages: Pages
  payment: Payment
  pickers: Pickers
  push: Push
  /** The content of the file at a local path. */
  readFile(path: string): Promise<Blob>
  runtime: Runtime
  scanner: Scanner
  sharing: Sharing
  /** Loaded on demand: the enterprise-chat client in which the app runs. */
  loadChatClient(): Promise<ChatClient>
  /** Loaded on demand: only a live room has one. */
  loadSockets(): Promise<Sockets>
  /** What the phone keeps whoever uses it, such as the answers to its own questions. */
  phoneStorage: KeyValueStorage
  /** What the user has done or chosen. */
  storage: UserStorage
  /** What one page of this window hands to the next. */
  windowStorage: KeyValueStorage
  /** The same for what must not be stored in the clear. */
  windowSecrets: SecretStorage
  viewport: Viewport
  views: Views
}

const pages = createPages()

// In a browser, the phone's services are stand-ins.
replacePlatform({
  album,
  chat: createChat(pages),
  createSurface,
  credentials,
  device,
  events: createEvents(),
  feedback,
  http,
  maps,
  pages,
  payment,
  pickers,
  push,
  readFile,
  runtime: createRuntime(pages),
  scanner,
  sharing: createSharing(pages),
  loadChatClient: async () => (await import('./chatClient')).connect(),
  loadSockets: async () => (await keepAsking(() => import('./socket'))).sockets,
  phoneStorage,
  storage,
  windowStorage,
  windowSecrets,
  viewport,
  views,
} satisfies Platform)

handOverComposed()
takeCommaAsPoint()

export { platform, replacePlatform }
