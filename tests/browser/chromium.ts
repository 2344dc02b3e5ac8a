import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const onMac = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

/** The browser named by CHROMIUM, else one that is installed here, else the one that npm brought. */
export async function findChromium(): Promise<string> {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const installed = folders.flatMap((folder) => names.map((name) => join(folder, name)))
  const found = process.env.CHROMIUM || [...installed, onMac].find(existsSync)
  return found ?? unpack()
}

/** The packaged browser needs libraries that a bare machine lacks; it brings them along for Amazon's. */
async function unpack(): Promise<string> {
  process.env.AWS_EXECUTION_ENV ??= 'AWS_Lambda_nodejs20.x'
  // Its own fonts have no Chinese, so the machine's are taken where it has some.
  if (existsSync('/etc/fonts/fonts.conf')) process.env.FONTCONFIG_PATH ??= '/etc/fonts'
  const { default: packaged } = await import('@sparticuz/chromium')
  return packaged.executablePath()
}
