import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const onMac = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

/** The browser named by CHROMIUM, else the one that npm brought, else, where that doesn't run, an installed one. */
export async function findChromium(folder: string): Promise<string> {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  if (process.platform === 'linux' && process.arch === 'x64') return unpack(folder)
  const paths = (process.env.PATH ?? '').split(delimiter)
  const installed = paths.flatMap((path) => names.map((name) => join(path, name)))
  const found = [...installed, onMac].find(existsSync)
  if (!found) throw new Error('Neither Chromium nor Chrome was found. Name one in CHROMIUM.')
  return found
}

/** The packaged browser needs libraries that a bare machine lacks; it brings them along for Amazon's. */
async function unpack(folder: string): Promise<string> {
  process.env.AWS_EXECUTION_ENV ??= 'AWS_Lambda_nodejs20.x'
  // Its own fonts have no Chinese, so the machine's are taken where it has some.
  if (existsSync('/etc/fonts/fonts.conf')) process.env.FONTCONFIG_PATH ??= '/etc/fonts'
  // In the common folder it would take what another run has left there, even half of it.
  const { TMPDIR } = process.env
  process.env.TMPDIR = folder
  try {
    const { default: packaged } = await import('@sparticuz/chromium')
    return await packaged.executablePath()
  } finally {
    if (TMPDIR === undefined) delete process.env.TMPDIR
    else process.env.TMPDIR = TMPDIR
  }
}
