import { existsSync, readdirSync, readFileSync } from 'node:fs'
import ts from 'typescript'

const options = {
  lib: ['lib.es2022.d.ts', 'lib.dom.d.ts', 'lib.dom.iterable.d.ts'],
  types: [],
  strict: true,
  target: ts.ScriptTarget.ES2022,
  module: ts.ModuleKind.ESNext,
  moduleResolution: ts.ModuleResolutionKind.Bundler,
  paths: { '@/*': ['./src/*'] },
}

/** Of a component the program sees the script, at its place in the file. */
function scriptOf(component) {
  const text = readFileSync(component, 'utf8')
  const blank = part => part.replace(/\S/g, ' ')
  let script = ''
  let end = 0
  for (const { index, 0: found, 1: open } of text.matchAll(
    /(<script[^>]*>)[\s\S]*?(?=<\/script>)/g,
  )) {
    script += blank(text.slice(end, index)) + blank(open) + found.slice(open.length)
    end = index + found.length
  }
  return `${script}\nexport default {} as any`
}

const host = ts.createCompilerHost(options)
const { fileExists, readFile } = host
const componentOf = file => /(.+\.vue)\.ts$/.exec(file)?.[1]
// Of the packages only Vue's types say what a call sends.
const isSeen = file => !/node_modules\/(?!@?vue\/|typescript\/)/.test(file)
host.fileExists = file =>
  componentOf(file) ? existsSync(componentOf(file)) : isSeen(file) && fileExists(file)
host.readFile = file => (componentOf(file) ? scriptOf(componentOf(file)) : readFile(file))
host.getSourceFile = (file, target) => {
  const text = host.readFile(file)
  return text === undefined ? undefined : ts.createSourceFile(file, text, target, true)
}

const below = folder =>
  readdirSync(folder, { recursive: true })
    .filter(file => /(?<!\.test)\.(ts|vue)$/.test(file))
    .map(file => `${folder}/${file}`.replace(/\.vue$/, '.vue.ts'))

/** The app's scripts and the stand-ins with their types, for checks that have to know what a value holds. */
const program = ts.createProgram([...below('src'), ...below('backend')], options, host)
export const checker = program.getTypeChecker()
export const filesIn = folder =>
  program
    .getSourceFiles()
    .filter(({ fileName }) => fileName.includes(`${folder}/`) && !fileName.includes('node_modules'))

export const placeOf = node => {
  const { fileName, text } = node.getSourceFile()
  const file = fileName.replace(/^.*?(?=(src|backend)\/)/, '').replace('.vue.ts', '.vue')
  return `${file}:${text.slice(0, node.getStart()).split('\n').length}`
}

/** The function that a call runs. Most are found by their names, which takes no look at any type. */
export function calledBy(call) {
  const name = call.expression.name ?? call.expression
  let symbol = ts.isIdentifier(name) ? checker.getSymbolAtLocation(name) : undefined
  if (symbol && symbol.flags & ts.SymbolFlags.Alias) symbol = checker.getAliasedSymbol(symbol)
  const written = symbol?.valueDeclaration
  const one = written?.initializer ?? written
  if (one && ts.isFunctionLike(one)) return one
  // A parameter, or what a package offers, has no body to look at.
  if (!symbol || !written || ts.isParameter(written)) return undefined
  return checker.getResolvedSignature(call)?.declaration
}
