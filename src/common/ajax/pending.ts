import type { HttpRequest } from '@/platform/http'

/** The requests in flight that must not be sent twice at the same time. */
export function createPendingRequests() {
  const pending = new Set<string>()
  const identity = ({ method, url, body }: HttpRequest) => JSON.stringify([method, url, body])

  return {
    /** Refuses a request that is identical to a pending one. */
    addPendingRequest(request: HttpRequest): boolean {
      if (pending.has(identity(request))) return false
      pending.add(identity(request))
      return true
    },
    removePendingRequest(request: HttpRequest) {
      pending.delete(identity(request))
    },
  }
}
