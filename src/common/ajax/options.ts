/** What most actions send with: a JSON body, behind the loading layer. */
export const POST_JSON = { type: 'post', isJson: true, loading: true } as const

/** The same without the layer: the page stays in the user's hands meanwhile. */
export const POST_JSON_UNMASKED = { type: 'post', isJson: true } as const

/** A form's body behind the layer, for the calls that take no JSON. */
export const POST = { type: 'post', loading: true } as const

/** The same without the layer. */
export const POST_UNMASKED = { type: 'post' } as const

/** The page tells of a failure itself, or nobody needs to hear of it. */
export const QUIET = { noAlert: true } as const

/** Quiet, and for visitors too. */
export const QUIET_PUBLIC = { noAlert: true, canNoToken: true } as const

/** Quiet, behind the loading layer. */
export const QUIET_MASKED = { noAlert: true, loading: true } as const
