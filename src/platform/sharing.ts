import { device } from './device'
import { emit, type Pages } from './pages'
import { Cancelled } from './pickers'
import { hasStandIns } from './release'
import { chooseOutcome, showModal } from './sheets/dialogs'
import { playMiniProgram } from './sheets/providers'
import { toast } from './toast'
import { toWebUrl } from './webAddress'

export interface MiniProgramLaunch {
  id: string
  path: string
  /** 0 the released edition, 2 the preview edition. */
  type: 0 | 2
  webUrl: string
}

interface MiniProgramCard extends MiniProgramLaunch {
  title: string
  imageUrl: string
}

export interface ShareContent {
  /** "session" a chat, "timeline" the moments. */
  scene: 'session' | 'timeline'
  type: 'text' | 'image' | 'video' | 'web' | 'miniProgram'
  title?: string
  summary?: string
  href?: string
  imageUrl?: string
  mediaUrl?: string
  miniProgram?: MiniProgramCard
}

/** One of the phone's share services. */
interface ShareService {
  id: string
  launchMiniProgram(launch: MiniProgramLaunch): void
}

export interface Sharing {
  services(): Promise<ShareService[]>
  /** Rejects when the user leaves or the other app refuses. */
  share(content: ShareContent): Promise<void>
  /** Signs in with WeChat and resolves with the authorisation code. */
  authorize(): Promise<{ code: string }>
  /** In the mini program: reopens the app that launched it, and hands it a text. */
  returnToApp(parameter: string): void
  /** Shares the page on top, as its share hook says. */
  sharePage(): void
  /** Asks for message templates to be subscribed. */
  subscribe(templateIds: string[]): Promise<Record<string, string>>
}

async function play({ scene, title, summary, miniProgram }: ShareContent) {
  const name = scene === 'timeline' ? '分享到朋友圈' : '分享给微信好友'
  const card = miniProgram?.title ?? title ?? summary
  return !!(await chooseOutcome(name, { 分享成功: true, 取消分享: false }, card))
}

/** No browser can hand anything to WeChat: the user copies the link, or the text of what has none, and sends it. */
async function offerCopy({ miniProgram, href, mediaUrl, summary = '' }: ShareContent) {
  const address = miniProgram ? `${miniProgram.webUrl}#${miniProgram.path}` : href || mediaUrl
  const [name, text] = address ? ['链接', toWebUrl(address)?.href ?? address] : ['文案', summary]
  if (!(await showModal({ content: `请复制${name}，到微信中发送`, confirmText: `复制${name}` }))) return false
  // An iPhone lets a page copy only right after a tap.
  await device.copy(text).then(
    () => toast('已复制'),
    () => toast('复制失败'),
  )
  return true
}

async function share(content: ShareContent) {
  if (!hasStandIns && content.type === 'image') return toast('请保存图片，到微信中发送')
  if (!(await (hasStandIns ? play : offerCopy)(content))) throw new Cancelled('share:fail cancel')
}

export function createSharing(pages: Pages): Sharing {
  return {
    services: async () => [
      {
        id: 'weixin',
        launchMiniProgram: ({ path }) => void playMiniProgram(path),
      },
    ],
    share,
    async authorize() {
      if (!(await chooseOutcome('微信登录', { 同意授权: true, 拒绝授权: false }))) {
        throw new Cancelled('login:fail auth deny')
      }
      return { code: `browser${Date.now().toString(36)}` }
    },
    returnToApp: () => pages.navigateBack(1),
    async sharePage() {
      const page = pages.current()
      const { title = page?.window.title, path = page?.url } =
        emit(page, 'onShareAppMessage', { from: 'menu' }) ?? {}
      const href = `${import.meta.env.VITE_SHARE_WEB_URL}#${path}`
      await share({ scene: 'session', type: 'web', title, href }).catch(() => {})
    },
    async subscribe(templateIds) {
      const answer = await chooseOutcome('订阅消息', { 允许: 'accept', 拒绝: 'reject' })
      return Object.fromEntries(templateIds.map((id) => [id, answer ?? 'reject']))
    },
  }
}
