declare module './home' {
  interface MineConfig {
    share?: { shareId?: string; imgs?: Partial<ShareImages> }
  }
}

/** The icons of the share sheet. */
export interface ShareImages {
  wx: string
  post: string
  peng: string
  save: string
  download: string
}
