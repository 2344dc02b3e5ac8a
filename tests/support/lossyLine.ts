import { vi } from 'vitest'
import { type Http, HttpFailure } from '@/platform/http'
import { createDevServer } from './devServer'

/** The address of an uploaded file. */
export const address = (name: string) => `http://server/media/file/${name}`

/** A line on which the server does what it is asked, but one answer is lost, and all that follows if it `breaks`. */
export function createLossyLine(path: string, breaks: boolean) {
  const server = createDevServer()
  const line = { isCut: false, hasLost: false, uploads: 0, /** The next one doesn't arrive. */ drops: false }
  const http: Http = {
    ...server,
    async request(asked) {
      if (line.isCut) throw new HttpFailure('network')
      const isIt = new URL(asked.url, 'http://server').pathname === path
      if (isIt && line.drops) {
        line.drops = false
        throw new HttpFailure('network')
      }
      const answer = await server.request(asked)
      if (line.hasLost || !isIt) return answer
      Object.assign(line, { hasLost: true, isCut: breaks })
      throw new HttpFailure('timeout')
    },
    upload: async () => ({
      status: 200,
      body: JSON.stringify({ code: 0, data: { url: address(`new${++line.uploads}`) } }),
    }),
  }
  return { line, http }
}

export async function tap(text: string) {
  const find = () =>
    [...document.querySelectorAll('button')].findLast(({ textContent }) => textContent?.includes(text))
  await vi.waitUntil(find)
  find()?.click()
}

export async function type(name: string, text: string) {
  const find = () =>
    document.querySelector<HTMLInputElement>(`[aria-label="${name}"], [placeholder="${name}"]`)
  await vi.waitUntil(find)
  Object.assign(find() ?? {}, { value: text })
  find()?.dispatchEvent(new Event('input'))
}
