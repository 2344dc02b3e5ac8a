/** What most actions send with: a JSON body, behind the loading layer. */
export const POST_JSON = { type: 'post', isJson: true, loading: true } as const

/** The same without the layer: the page stays in the user's hands meanwhile. */
export const POST_JSON_UNMASKED = { type: 'post', isJson: true } as const
