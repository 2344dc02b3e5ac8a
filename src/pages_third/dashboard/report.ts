import { type Config, chosenTestLine } from '@/common/config'

/** The share page of the report service, in the build's environment. `access` tells it what to show, and to whom. */
export function reportAddress({ isOnline, settings }: Config, access: Record<string, string | undefined>) {
  const testLine = chosenTestLine() === 0 ? 'test1' : 'test5'
  const { host, shareToken } = settings.reports[isOnline ? 'prd' : testLine]
  const accessConfig = encodeURIComponent(JSON.stringify(access))
  return `${host}/share.html?shareToken=${shareToken}&accessConfig=${accessConfig}#share/dashboard`
}
