import { showModal } from './sheets/dialogs'
import { showSettings } from './sheets/settings'
import { phoneStorage } from './storage'

export type PermissionKind = 'album' | 'notifications'

const KEY = 'phone-permissions'

type Answers = Partial<Record<PermissionKind, boolean>>

const answers = () => phoneStorage.get<Answers>(KEY) ?? {}

/** What the user lets the app do. A browser has no such settings for these kinds; they are kept beside the app's data. */
export const permissions = {
  /** Asks the user the first time only, as a phone does. */
  async ask(kind: PermissionKind): Promise<boolean> {
    const known = answers()[kind]
    if (known !== undefined) return known
    const content = kind === 'album' ? '想访问您的相册' : '想给您发送通知'
    const buttons = { confirmText: '允许', cancelText: '不允许' }
    const allowed = !!(await showModal({ title: '权限申请', content, ...buttons }))
    permissions.set(kind, allowed)
    return allowed
  },
  isAllowed: async (kind: PermissionKind) => answers()[kind] ?? true,
  set(kind: PermissionKind, allowed: boolean) {
    phoneStorage.set(KEY, { ...answers(), [kind]: allowed })
  },
  openSettings: () => showSettings(permissions),
}
