/*
 * Lists which project file takes which other, for rules about their dependencies. readImports
 * parses each file and visits every node; namedBy picks out the names a node asks for, and resolve
 * turns them into paths, by way of locate and, for patterns, toExpression. Packages have no path
 * in the project and are left out.
 */
import { posix } from 'node:path'
import ts from 'typescript'

export interface Import {
  from: string
  to: string
  /** Nothing of it is left at run time. */
  isType: boolean
}

/** The project's files by their paths, with the text of those that hold code. */
export type Files = Map<string, string>

interface Named {
  names: string[]
  isType?: boolean
  isPattern?: boolean
}

const SCRIPT = /<script(?:[^>"]|"[^"]*")*>(.*?)<\/script>/gs

function textsOf(node: ts.Node | undefined): string[] {
  if (!node) return []
  if (ts.isStringLiteralLike(node)) return [node.text]
  if (ts.isLiteralTypeNode(node)) return textsOf(node.literal)
  if (ts.isArrayLiteralExpression(node)) return node.elements.flatMap(textsOf)
  if (!ts.isTemplateExpression(node)) return []
  return [[node.head, ...node.templateSpans.map(({ literal }) => literal)].map(({ text }) => text).join('*')]
}

function namedBy(node: ts.Node): Named | undefined {
  if (ts.isImportDeclaration(node)) {
    const isType = node.importClause?.phaseModifier === ts.SyntaxKind.TypeKeyword
    return { names: textsOf(node.moduleSpecifier), isType }
  }
  if (ts.isExportDeclaration(node)) return { names: textsOf(node.moduleSpecifier), isType: node.isTypeOnly }
  if (ts.isImportTypeNode(node)) return { names: textsOf(node.argument), isType: true }
  if (!ts.isCallExpression(node)) return undefined
  const { expression: called, arguments: given } = node
  const names = textsOf(given[0])
  // A dynamic import of a plain string names one file; with a star in it, it stands for every file
  // that fits.
  if (called.kind === ts.SyntaxKind.ImportKeyword) return { names, isPattern: names[0]?.includes('*') }
  const isGlob =
    ts.isPropertyAccessExpression(called) &&
    ts.isMetaProperty(called.expression) &&
    called.name.text === 'glob'
  return isGlob ? { names, isPattern: true } : undefined
}

/** The path from the project's root; nothing for a package. */
function locate(name: string, from: string): string | undefined {
  if (name.startsWith('@/')) return posix.join('src', name.slice(2))
  if (name.startsWith('.')) return posix.join(posix.dirname(from), name)
  return /^(\/|\*\*)/.test(name) ? name.replace(/^\//, '') : undefined
}

const WILDCARDS: Record<string, string> = {
  '**/': '(?:.*/)?',
  '**': '.*',
  '*': '[^/]*',
  '{': '(?:',
  ',': '|',
  '}': ')',
}

function toExpression(patterns: string[], from: string): RegExp {
  const sources = patterns.map((pattern) =>
    locate(pattern, from)?.replace(/\*\*\/?|[*{,}.+$()]/g, (sign) => WILDCARDS[sign] ?? `\\${sign}`),
  )
  return new RegExp(`^(?:${sources.join('|')})$`)
}

function resolve({ names, isPattern }: Named, from: string, files: Files): string[] {
  if (isPattern) {
    const taken = toExpression(
      names.filter((name) => !name.startsWith('!')),
      from,
    )
    // Without a "!" pattern this expression fits only an empty path, so it leaves no file out.
    const left = toExpression(
      names.filter((name) => name.startsWith('!')).map((name) => name.slice(1)),
      from,
    )
    return [...files.keys()].filter((file) => file !== from && taken.test(file) && !left.test(file))
  }
  return names.flatMap((name) => {
    // A query such as "?raw" isn't part of the file's path.
    const path = locate(name.replace(/\?.*/, ''), from)
    if (!path) return []
    // "@/method" is tried as src/method, src/method.ts and src/method/index.ts. If the project has
    // none of them, the plain path is kept, so the import is still listed.
    return [path, `${path}.ts`, posix.join(path, 'index.ts')].find((file) => files.has(file)) ?? path
  })
}

/** The code of a file; of a component, that of its scripts. */
export function parse(file: string, text: string): ts.SourceFile {
  const code = file.endsWith('.vue') ? Array.from(text.matchAll(SCRIPT), ([, body]) => body).join('\n') : text
  // The nodes get no links to their parents, so getText has to be given the source file, as
  // checkAwaited does.
  return ts.createSourceFile('module.ts', code, ts.ScriptTarget.Latest)
}

/** Every way in which one file of the project takes another: static, dynamic, or by a pattern. */
export function readImports(files: Files): Import[] {
  const imports: Import[] = []
  for (const [from, text] of files) {
    const visit = (node: ts.Node) => {
      const named = namedBy(node)
      for (const to of named ? resolve(named, from, files) : [])
        imports.push({ from, to, isType: !!named?.isType })
      ts.forEachChild(node, visit)
    }
    visit(parse(from, text))
  }
  return imports
}
