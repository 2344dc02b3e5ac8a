import type { IncomingHttpHeaders } from 'node:http'

/** The address under which a request has found this server. Over HTTP/2, the browser names it in headers of their own. */
export const originOf = (headers: IncomingHttpHeaders) =>
  `${headers[':scheme'] ?? 'http'}://${headers[':authority'] ?? headers.host}`
