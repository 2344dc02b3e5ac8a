import type { Files } from './imports'

/** A reactive value or an empty collection at the top of a module; a filled one is a table. */
const VARIABLE =
  /^(?:export )?(?:let \w+|const \w+(?:: [^=\n]+)? = (?:(?:ref|shallowRef|reactive|shallowReactive)[<(]|new (?:Map|Set)(?:<.*>)?\(\)))/m

const SCREENS = /^src\/(?:areas|pages[^/]*)\/.*(?<!\.test)\.ts$/

/** These hold nothing of a user: the code of the tabs, and whether the app runs for the first time. */
const FREE = ['src/pages/index/panes.ts', 'src/pages/index/firstRun.ts']

/** What outlasts its page may outlast its user too, and the next one would find it. */
export const checkMemory = (files: Files): string[] =>
  [...files]
    .filter(([file, code]) => SCREENS.test(file) && !FREE.includes(file) && VARIABLE.test(code))
    .map(([file]) => `a module keeps nothing of a user but through rememberForUser:\n  ${file}`)
