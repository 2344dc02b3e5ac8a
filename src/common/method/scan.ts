import { testNo } from './tests'
import { parse_url } from './url'

const CODE_PAGE = '/pages_sub/fake/index'

/** Links that carry a code, with the parameter that holds it. */
const CODE_LINKS = [
  ['security-code?sn=', 'sn'],
  ['app/s?c=', 'c'],
  ['C.aspx?Code=', 'Code'],
] as const

/** The anti-counterfeit code held in a scanned text. `shortLinkHost` is that of the codes' issuer. */
export function readScanSn(text: string | null | undefined, shortLinkHost: string): string | undefined {
  if (!text) return
  const page = text.indexOf(CODE_PAGE)
  if (page >= 0) return parse_url(text.slice(page)).sn
  const link = CODE_LINKS.find(([mark]) => text.includes(mark))
  if (link) return parse_url(text)[link[1]]
  if (shortLinkHost && text.includes(shortLinkHost)) return text.slice(text.lastIndexOf('/') + 1)
  if (testNo(text)) return text
}
