export interface MiniProgramLaunch {
  id: string
  path: string
  /** 0 the released edition, 2 the preview edition. */
  type: 0 | 2
  webUrl: string
}

export interface MiniProgramCard extends MiniProgramLaunch {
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
export interface ShareService {
  id: string
  launchMiniProgram(launch: MiniProgramLaunch): void
}

export interface Sharing {
  services(): Promise<ShareService[]>
  /** Rejects when the user leaves or the other app refuses. */
  share(content: ShareContent): Promise<void>
  /** Signs in with WeChat and resolves with the authorisation code. */
  authorize(): Promise<{ code: string }>
  /** Shares the page on top, as its share hook says. */
  sharePage(): void
  /** Asks for message templates to be subscribed. */
  subscribe(templateIds: string[]): Promise<Record<string, string>>
}
