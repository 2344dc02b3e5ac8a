/**
 * Builds whole HTML pages from a title, which is escaped, and a body, which goes in as it stands.
 */
export interface Media {
  type: string
  content: string | Buffer
}

/**
 * One pass over the text, so the & of a new entity isn't escaped again: & has code 38 and becomes
 * &#38;.
 */
export const escapeText = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** A plain web page; `body` is markup. */
export function webPage(title: string, body: string): Media {
  const name = escapeText(title)
  const content =
    `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">` +
    `<title>${name}</title><body style="margin:20px;font:15px/1.8 sans-serif"><h1 style="font-size:20px">${name}</h1>` +
    body
  return { type: 'text/html', content }
}
