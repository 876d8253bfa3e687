// Finds what the app uses and the oldest phones lack: the compiler knows to which interface of the browser a name belongs,
// and Mozilla's tables since when there is such a thing. What the language itself has gained is up to `lib` in
// tsconfig.json. Whatever app/kit/olderPhones.ts mentions is replaced there; what `?.` follows may be missing.

import tables, { type CompatStatement, type Identifier } from '@mdn/browser-compat-data'
import { createRequire } from 'node:module'
import { relative, resolve } from 'node:path'
import process from 'node:process'
import ts from 'typescript'

// vue-tsc brings these, in the versions that it works with.
const require = createRequire(createRequire(import.meta.url).resolve('vue-tsc'))
const { proxyCreateProgram }: typeof import('@volar/typescript') = require('@volar/typescript')
const {
  createParsedCommandLine,
  createVueLanguagePlugin,
}: typeof import('@vue/language-core') = require('@vue/language-core')

/** As `build.target` in vite.config.ts. */
const oldest = { safari_ios: 15, chrome_android: 105 }
const replacements = 'app/kit/olderPhones.ts'

const isOld = ({ support }: CompatStatement) =>
  Object.entries(oldest).every(([browser, version]) =>
    [support[browser as keyof typeof oldest]!]
      .flat()
      .some(
        ({ version_added, prefix, flags }) =>
          !prefix && !flags && Number.parseFloat(String(version_added).replace('≤', '')) <= version,
      ),
  )

const member = (place: Identifier, name: string) =>
  (place[name] ?? place[`${name}_static`] ?? place[name.replace(/^on(.+)/, '$1_event')])?.__compat

const places = [tables.api, ...(Object.values(tables.api) as Identifier[])]
const statements = (places: Identifier[], name: string) =>
  places.flatMap((place) => member(place, name) ?? [])

/** What anything new in browsers is called. Asking the compiler takes time, and few names need that. */
const youngNames = new Set(
  places
    .flatMap((place) => Object.entries(place) as [string, Identifier][])
    .filter(([, { __compat }]) => __compat && !isOld(__compat))
    .flatMap(([name]) => [name.replace(/_static$/, ''), name.replace(/(.+)_event$/, 'on$1')]),
)

/** TypeScript puts some interfaces together from parts that the tables don't know: then any with such a name will do. */
function isEverywhere(owner: string, name: string) {
  const place = tables.api[owner]
  const known = statements(place ? [place] : places, name)
  return !known.length || known.some(isOld)
}

function readProject() {
  const { options, fileNames } = ts.getParsedCommandLineOfConfigFile(
    'tsconfig.json',
    { incremental: false, tsBuildInfoFile: undefined },
    { ...ts.sys, onUnRecoverableConfigFileDiagnostic: ({ messageText }) => console.error(messageText) },
    undefined,
    undefined,
    [{ extension: 'vue', isMixedContent: true, scriptKind: ts.ScriptKind.Deferred }],
  )!
  const { vueOptions } = createParsedCommandLine(ts, ts.sys, resolve('tsconfig.json'))
  const createProgram = proxyCreateProgram(ts, ts.createProgram, () => [
    createVueLanguagePlugin(ts, options, vueOptions),
  ])
  const rootNames = fileNames.filter((file) => /^(app|contract)\/(?!.*\.test\.ts$)/.test(relative('', file)))
  return createProgram({ rootNames, options, host: ts.createCompilerHost(options) })
}

const program = readProject()
const types = program.getTypeChecker()

/** The interface of the browser that a name belongs to; "" for what stands alone, and nothing for names of our own. */
function ownerOf(name: ts.Identifier) {
  const declared = types
    .getSymbolAtLocation(name)
    ?.declarations?.find((place) => /\/lib\.dom\.[\w.]*ts$/.test(place.getSourceFile().fileName))
  if (!declared) return
  const owner = ts.findAncestor(
    declared.parent,
    (place) => ts.isInterfaceDeclaration(place) || ts.isVariableDeclaration(place),
  )
  return owner?.name?.getText() ?? ''
}

/** What a file can't do without, such as "URLSearchParams.size", although some phones have to. */
function lackingFor(file: string) {
  const lacking = new Set<string>()
  function look(node: ts.Node) {
    ts.forEachChild(node, look)
    if (!ts.isIdentifier(node) || !youngNames.has(node.text) || ts.isOptionalChain(node.parent.parent)) return
    const owner = ownerOf(node)
    if (owner !== undefined && !isEverywhere(owner, node.text)) lacking.add(`${owner}.${node.text}`)
  }
  look(program.getSourceFile(file)!)
  return lacking
}

const replaced = lackingFor(resolve(replacements))
for (const file of program.getRootFileNames())
  for (const name of lackingFor(file)) {
    const [owner] = name.split('.')
    if (replaced.has(name) || replaced.has(`.${owner}`)) continue
    console.log(`${relative('', file)}: older phones lack ${name}`)
    process.exitCode = 1
  }
