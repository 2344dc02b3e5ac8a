import { parseAddress } from '@/platform/pages/address'
import { testNo } from './tests'

const CODE_PAGE = '/pages_sub/fake/index'

/** Links that carry a code, with the parameter that holds it. */
const CODE_LINKS = [
  ['security-code?sn=', 'sn'],
  ['app/s?c=', 'c'],
  ['C.aspx?Code=', 'Code'],
] as const

/** A parameter of a link or of a bare query; nothing where its percent-encoding is broken. */
function readParameter(link: string, name: string): string | undefined {
  const value = parseAddress(link.includes('?') ? link : `?${link}`).query[name]
  try {
    return value && decodeURIComponent(value)
  } catch {
    return undefined
  }
}

/** The anti-counterfeit code held in a scanned text. `shortLinkHost` is that of the codes' issuer. */
export function readScanSn(text: string | null | undefined, shortLinkHost: string): string | undefined {
  if (!text) return
  const page = text.indexOf(CODE_PAGE)
  if (page >= 0) return readParameter(text.slice(page), 'sn')
  const link = CODE_LINKS.find(([mark]) => text.includes(mark))
  if (link) return readParameter(text, link[1])
  if (shortLinkHost && text.includes(shortLinkHost)) return text.slice(text.lastIndexOf('/') + 1)
  if (testNo(text)) return text
}
