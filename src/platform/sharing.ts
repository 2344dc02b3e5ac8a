import { emit, type Pages } from './pages'
import { Cancelled } from './pickers'
import { chooseOutcome } from './sheets/dialogs'
import { playMiniProgram } from './sheets/providers'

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

async function share(title: string, card: string | undefined) {
  if (!(await chooseOutcome(title, { 分享成功: true, 取消分享: false }, card))) {
    throw new Cancelled('share:fail cancel')
  }
}

export function createSharing(pages: Pages): Sharing {
  return {
    services: async () => [
      {
        id: 'weixin',
        launchMiniProgram: ({ path }) => void playMiniProgram(path),
      },
    ],
    share: ({ scene, title, summary, miniProgram }) =>
      share(scene === 'timeline' ? '分享到朋友圈' : '分享给微信好友', miniProgram?.title ?? title ?? summary),
    async authorize() {
      if (!(await chooseOutcome('微信登录', { 同意授权: true, 拒绝授权: false }))) {
        throw new Cancelled('login:fail auth deny')
      }
      return { code: `browser${Date.now().toString(36)}` }
    },
    returnToApp: () => pages.navigateBack(1),
    async sharePage() {
      const page = pages.current()
      const card = emit(page, 'onShareAppMessage', { from: 'menu' })
      await share('分享给微信好友', card?.title ?? page?.window.title).catch(() => {})
    },
    async subscribe(templateIds) {
      const answer = await chooseOutcome('订阅消息', { 允许: 'accept', 拒绝: 'reject' })
      return Object.fromEntries(templateIds.map((id) => [id, answer ?? 'reject']))
    },
  }
}
