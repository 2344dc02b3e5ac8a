/*
 * Reports requests whose result is dropped, by walking the syntax tree of each file under src that
 * isn't a test.
 */
import ts from 'typescript'
import { type Files, parse } from './imports'

const REQUEST = /(?:\$ajax|\$upload|\.promise|\b(?:post|save|send)Once)$/

/** Neither the compiler nor Biome takes a `Deferred` for a promise. */
export function checkAwaited(files: Files): string[] {
  const broken: string[] = []
  for (const [file, text] of files) {
    if (!/^src\/.*(?<!\.test\.ts)$/.test(file)) continue
    const source = parse(file, text)
    const visit = (node: ts.Node) => {
      // Only a call that is a whole statement counts: in "await sendOnce()" or "void sendOnce()"
      // the statement's expression is the await or the void, not the call.
      const call = ts.isExpressionStatement(node) && node.expression
      if (call && ts.isCallExpression(call) && REQUEST.test(call.expression.getText(source)))
        broken.push(
          `a request is awaited, or marked with void:\n  ${file} has "${call.getText(source).replace(/\s+/g, ' ')}"`,
        )
      ts.forEachChild(node, visit)
    }
    visit(source)
  }
  return broken
}
