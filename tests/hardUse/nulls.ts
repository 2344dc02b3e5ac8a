import type { Page } from 'playwright-core'
import ts from 'typescript'
import { matchName } from '../../server/paths'

/** "all" that may be null, or only the "plain" values, so that what lies in optional records and lists is reached too. */
type Reach = 'all' | 'plain'

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && !!value
const membersOf = (type: ts.Type) => (type.isUnion() ? type.types : [type])
const mayLack = (type: ts.Type) =>
  membersOf(type).some(({ flags }) => flags & (ts.TypeFlags.Null | ts.TypeFlags.Undefined))

/** Asks the compiler what the declared calls answer. */
function readContract() {
  const { config } = ts.readConfigFile('tsconfig.json', ts.sys.readFile)
  const { options, fileNames } = ts.parseJsonConfigFileContent(
    { ...config, include: ['src/common/api'] },
    ts.sys,
    '.',
  )
  const program = ts.createProgram(fileNames, { ...options, types: [] })
  const checker = program.getTypeChecker()
  const index = program.getSourceFile('src/common/api/index.ts')
  const declared = index?.statements
    .filter(ts.isInterfaceDeclaration)
    .find(({ name }) => name.text === 'Calls')
  if (!declared) throw new Error('The contract has no calls')

  const fieldsOf = (type: ts.Type) =>
    new Map(type.getProperties().map((field) => [field.name, checker.getTypeOfSymbol(field)]))
  const calls = Object.fromEntries(fieldsOf(checker.getTypeAtLocation(declared)))

  /** A value may be of several `types`, as in a union: a field is null only where all that have it allow that. */
  function withNulls(value: unknown, types: ts.Type[], reach: Reach): unknown {
    if (!isRecord(value)) return value
    const shapes = types
      .flatMap(membersOf)
      .filter(({ flags }) => flags & (ts.TypeFlags.Object | ts.TypeFlags.Intersection))
    if (Array.isArray(value)) {
      const rows = shapes.flatMap((shape) => shape.getNumberIndexType() ?? [])
      return value.map((row) => withNulls(row, rows, reach))
    }
    const records = shapes.filter((shape) => !checker.isArrayLikeType(shape))
    const fields = records.map(fieldsOf)
    const entries = records.flatMap((shape) => shape.getStringIndexType() ?? shape.getNumberIndexType() ?? [])
    const result = { ...value }
    for (const name of new Set([...Object.keys(value), ...fields.flatMap((known) => [...known.keys()])])) {
      const named = fields.flatMap((known) => known.get(name) ?? [])
      const allowed = named.length ? named : entries
      const isKept = reach === 'plain' && isRecord(value[name])
      if (allowed.length && allowed.every(mayLack) && !isKept) result[name] = null
      else result[name] = withNulls(value[name], allowed, reach)
    }
    return result
  }

  return (asked: string, data: unknown, reach: Reach) => {
    const call = calls[matchName(calls, asked).name]
    if (!call) throw new Error(`${asked} is not declared`)
    const type = fieldsOf(call).get('data')
    return type ? withNulls(data, [type], reach) : data
  }
}

let contract: ReturnType<typeof readContract> | undefined

/** The data of a call, such as "GET /api/shop/info", with null for each field that is declared optional or nullable. */
function nullFields(asked: string, data: unknown, reach: Reach) {
  contract ??= readContract()
  return contract(asked, data, reach)
}

/** In the page and not by a route, which would turn the browser's cache off. */
const passAnswersOn = `{
  const ask = fetch
  globalThis.fetch = async (url, options) => {
    const answer = await ask(url, options)
    const { pathname } = new URL(answer.url || location.href)
    if (!answer.ok || !pathname.startsWith('/api/')) return answer
    return new Response(await changeAnswer(options?.method ?? 'GET', pathname, await answer.text()))
  }
}`

/** Puts these nulls into all answers that a page gets, but those of the `spared` paths. */
export async function answerWithNulls(page: Page, reach: Reach, spared: string[] = []) {
  await page.exposeFunction('changeAnswer', (method: string, path: string, body: string) => {
    const answer = JSON.parse(body)
    if (answer.code !== 0 || spared.includes(path)) return body
    return JSON.stringify({
      ...answer,
      data: nullFields(`${method.toUpperCase()} ${path}`, answer.data, reach),
    })
  })
  await page.addInitScript(passAnswersOn)
}
