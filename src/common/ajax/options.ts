/** What most actions send with: a JSON body, behind the loading layer. */
export const POST_JSON = { type: 'post', isJson: true, loading: true } as const
