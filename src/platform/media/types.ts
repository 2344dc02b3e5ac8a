export interface PlayerTime {
  /** Seconds. */
  currentTime: number
  duration: number
}

/** What a page can ask of its video player. */
export interface Player {
  play(): void
  pause(): void
  /** Pauses and goes back to the start. */
  stop(): void
  seek(seconds: number): void
  /** 90 turns the picture on its side, where the device lets an app do that. */
  requestFullScreen(direction?: 0 | 90): void
  exitFullScreen(): void
}

export type PusherState = 'stopped' | 'connecting' | 'pushing' | 'paused' | 'failed'

export interface PusherSettings {
  mirror?: boolean
  /** Levels from 0 to 9. */
  beauty?: number
  whiteness?: number
  mode?: 'SD' | 'HD' | 'FHD'
  /** Kilobits a second. */
  minBitrate?: number
  maxBitrate?: number
}

/** What a page can ask of its live pusher. */
export interface Pusher {
  start(): Promise<void>
  stop(): void
  pause(): void
  resume(): void
  switchCamera(): Promise<void>
}
