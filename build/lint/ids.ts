import type { Files } from './imports'

/** To compare one with 0 harms nothing. */
const NUMBERED = /\bNumber\((?:\w+(?:\([^()]*\))?\??\.)*(?:id|[csp]id|\w+Id|\w+_id)\)(?! [<>])/

/** An id may be longer than a number holds. */
export const checkIds = (files: Files): string[] =>
  [...files].flatMap(([file, code]) => {
    const [found] = (/^src\/.*(?<!\.test\.ts)$/.test(file) && NUMBERED.exec(code)) || []
    return found ? [`an id stays as it came (isSameId, sentId):\n  ${file} has "${found}"`] : []
  })
