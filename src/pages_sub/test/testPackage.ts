import type { Config } from '@/common/config'
import { platform } from '@/platform'

const DIGEST_TIMEOUT = 60_000

/** No cached copy is served for it. */
const fresh = (url: string) => `${url}${url.includes('?') ? '&' : '?'}t=${Date.now()}`

async function digestOf(path: string): Promise<string> {
  const content = await (await platform.readFile(path)).arrayBuffer()
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', content))
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('')
}

/** The digest that was published with the package. */
async function publishedDigest(url: string): Promise<string | undefined> {
  const request = { url: fresh(url), method: 'GET', headers: {}, timeout: DIGEST_TIMEOUT }
  const { status, body } = await platform.http.request(request)
  return status === 200 ? /\b[\da-f]{64}\b/i.exec(body)?.[0].toLowerCase() : undefined
}

/** Downloads the test package, installs it when it is the published one, and starts it. */
export async function installTestPackage({ settings }: Config) {
  const { feedback, http, runtime } = platform
  try {
    feedback.showLoading('下载中...')
    const { status, path } = await http.download(fresh(settings.updateUrl))
    if (status !== 200) return
    feedback.showLoading('更新中...')
    if ((await digestOf(path)) !== (await publishedDigest(settings.updateDigestUrl))) return
    await runtime.install(path)
    runtime.restart()
  } finally {
    feedback.hideLoading()
  }
}
