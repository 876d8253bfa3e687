import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Icons from 'unplugin-icons/vite'
import Components from 'unplugin-vue-components/vite'
import { defineConfig, type Plugin } from 'vite'

const folder = (name: string) => fileURLToPath(new URL(name, import.meta.url))

/** 750rpx are the window's width. */
const rpxToVw = {
  postcssPlugin: 'rpx-to-vw',
  Declaration(declaration: { value: string }) {
    if (declaration.value.includes('rpx'))
      declaration.value = declaration.value.replace(
        /(-?\d*\.?\d+)rpx/g,
        (_, length: string) => `${+(+length / 7.5).toFixed(4)}vw`,
      )
  },
}

/** Vant's icons are a font inside the styles of every popup. In a file of its own it loads once an icon shows. */
const iconsApart: Plugin = {
  name: 'icons-apart',
  generateBundle(_, files) {
    for (const file of Object.values(files)) {
      if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue
      file.source = String(file.source).replace(
        /url\(data:font\/woff2;[^,]*,([^)]+)\)/,
        (_, font: string) => {
          const id = this.emitFile({
            type: 'asset',
            name: 'icons.woff2',
            source: Buffer.from(font, 'base64'),
          })
          return `url(${basename(this.getFileName(id))})`
        },
      )
    }
  },
}

/** Widgets come from their own files: one list of all would hide which of them a page uses. */
const vant = VantResolver()
const widget = (tag: string) => {
  const found = vant.resolve(tag)
  return found?.sideEffects && { ...found, from: found.sideEffects.replace('/style/index', '') }
}

/** Widgets that the app has changed, by their tags. */
const changed: Record<string, string> = {
  VanPopup: folder('app/components/Popup.ts'),
  VanSwipe: folder('app/components/Swipe.ts'),
}

const components = readdirSync(folder('app'), { recursive: true, encoding: 'utf8' }).filter((file) =>
  file.endsWith('.vue'),
)

/** All widgets that the app uses. Found one by one, each of them would reload the phones of a developer. */
function usedWidgets() {
  const sources = components.map((file) => readFileSync(join(folder('app'), file), 'utf8')).join('')
  const tags = new Set(sources.match(/(?<=<)van-[a-z-]+/g))
  return [...tags].flatMap((tag) => {
    const found = widget(tag.replace(/(?:^|-)(\w)/g, (_, letter: string) => letter.toUpperCase()))
    return found ? [found.from, `${found.from}/style/index`] : []
  })
}

/** All that the first page needs, which a phone then loads at once. */
const first = new Set<string>()
/** All that the desk needs. */
const onDesk = new Set<string>()
const findNeeds: Plugin = {
  name: 'find-needs',
  buildEnd() {
    for (const [needed, entry] of [
      [first, 'app/main.ts'],
      [onDesk, 'desk/main.ts'],
    ] as const) {
      needed.add(folder(entry))
      for (const file of needed)
        for (const used of this.getModuleInfo(file)?.importedIds ?? []) needed.add(used)
    }
  },
}

/** The desk uses parts of the app. In one file with others they would start the app there, and bring its styles. */
const deskApart: Plugin = {
  name: 'desk-apart',
  apply: 'build',
  generateBundle(_, files) {
    const chunks = Object.values(files).filter((file) => file.type === 'chunk')
    const [app, desk] = ['app', 'desk'].map((name) =>
      chunks.find(({ facadeModuleId }) => facadeModuleId === folder(`${name}/index.html`)),
    )
    const loaded = new Set([desk!.fileName])
    for (const name of loaded)
      for (const used of chunks.find(({ fileName }) => fileName === name)?.imports ?? []) loaded.add(used)
    if (loaded.has(app!.fileName))
      this.error(`The desk would start the app: it loads ${[...loaded].join(', ')}`)
  },
}

/** Servers check what they are sent, and phones needn't carry what that takes: it is replaced by something inert. */
const uncheckedCalls: Plugin = {
  name: 'unchecked-calls',
  apply: 'build',
  enforce: 'pre',
  resolveId: (source, importer = '') =>
    source === 'zod' && /[\\/]contract[\\/]/.test(importer) ? '\0unchecked' : null,
  load: (id) => (id === '\0unchecked' ? 'export const z = new Proxy(() => z, { get: () => z })' : null),
}

/** What Vite itself puts around each `import()` can't load a page that once failed to. */
const patientImports: Plugin = {
  name: 'patient-imports',
  apply: 'build',
  enforce: 'pre',
  resolveId: (id) => (id === '\0vite/preload-helper.js' ? folder('app/kit/imports.ts') : null),
}

const pageCount = components.filter((file) => file.startsWith('pages')).length

/** What shows something. The rest of the first load is built upon by all others. */
const visible = /[\\/]app[\\/](main|launch|features|pages|.*\.(vue|css))/

/** What nobody needs to talk, in chats and rooms. */
const later =
  /[\\/]app[\\/](pages|features[\\/](shop|rewardTasks|taskMarket|posts|comments|works|video))[\\/]/

/** A phone waits longer for many small files than for a larger one. A part belongs to the first of these that takes it. */
const chunks = [
  // The desk uses it too, but must not start the app. All of it: what is left, the next ones would take along, and the
  // first page would wait for them.
  { name: 'first', test: (file: string) => first.has(file) && !visible.test(file) },
  // What every eighth page uses. Since imports point down, it needs none of the others.
  {
    name: 'shared',
    test: (file: string) => !/[\\/]app[\\/](pages|features)[\\/]/.test(file),
    minShareCount: pageCount / 8,
  },
  { name: 'icons', test: /^~icons/, minShareCount: 6 },
  // What chats, voice rooms and the first pages after signing in are made of: one of them would ask for 80 small files.
  {
    name: 'common',
    test: (file: string) => !first.has(file) && !onDesk.has(file) && !later.test(file),
    minShareCount: 3,
    includeDependenciesRecursively: false,
  },
  // What the pages of all shops are made of; they bring what else they need.
  {
    name: 'goods',
    test: /[\\/]features[\\/]shop[\\/][^\\/]+$/,
    minShareCount: 4,
    includeDependenciesRecursively: false,
  },
]

export default defineConfig({
  plugins: [
    vue(),
    Components({
      dirs: [],
      dts: false,
      resolvers: [(tag) => (changed[tag] ? { ...widget(tag), from: changed[tag] } : widget(tag))],
    }),
    Icons({ scale: 1 }),
    iconsApart,
    findNeeds,
    deskApart,
    uncheckedCalls,
    patientImports,
  ],
  resolve: { alias: { '@': folder('app'), '#contract': folder('contract') } },
  css: { postcss: { plugins: [rpxToVw] } },
  publicDir: false,
  cacheDir: 'node_modules/.cache/vite',
  optimizeDeps: { include: usedWidgets() },
  build: {
    assetsDir: 'build',
    // scripts/setup.mjs removes what nobody asks for any more.
    emptyOutDir: false,
    // What the libraries in it ask for, to be passed on with a build.
    license: { fileName: 'licences.md' },
    // Phones that end at iOS 15, for scripts and styles. What else they lack stands in app/kit/olderPhones.ts.
    target: ['safari15', 'chrome105'],
    // Old browsers only lose the head start, and the others a file to wait for.
    modulePreload: {
      polyfill: false,
      // By default a module without other files is not loaded ahead, and `app/kit/imports.ts` wouldn't know its name.
      resolveDependencies: (file, files, { hostType }) =>
        hostType === 'js' && !files.length ? [file] : files,
    },
    rolldownOptions: {
      input: ['app/index.html', 'desk/index.html'],
      // Whoever starts the app need not hear that its plugins take most of the time.
      checks: { bundlerTimings: false },
      output: { codeSplitting: { groups: chunks } },
    },
  },
})
