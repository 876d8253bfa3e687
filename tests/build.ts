import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, rename, rm, stat, utimes } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build, type Plugin } from 'vite'
import { fingerprint } from '../scripts/setup.mjs'
import { freePorts, launch } from './server'

/** Packages that bring a binary, which they find beside their own files. */
const withBinary = ['libsql', 'node-datachannel']

/** The bundle lies elsewhere, yet the server finds its files beside its sources. */
const ownPlaces: Plugin = {
  name: 'own-places',
  enforce: 'pre',
  resolveId: (id) =>
    withBinary.includes(id) ? { id: import.meta.resolve(id), external: 'absolute' } : undefined,
  transform: (code, id) =>
    id.includes('node_modules')
      ? undefined
      : code.replaceAll('import.meta.url', JSON.stringify(pathToFileURL(id).href)),
}

/** Builds the app and the server, apart from the build that a running server may be using. */
const buildInto = (folder: string) =>
  Promise.all([
    build({
      logLevel: 'warn',
      build: { outDir: join(folder, 'app'), emptyOutDir: true, reportCompressedSize: false },
    }),
    build({
      logLevel: 'warn',
      configFile: false,
      plugins: [ownPlaces],
      resolve: { alias: { '#contract': join(process.cwd(), 'contract') } },
      ssr: { noExternal: true, external: ['vite'] },
      build: {
        ssr: 'server/main.ts',
        outDir: join(folder, 'server'),
        emptyOutDir: true,
        minify: false,
        rolldownOptions: { output: { entryFileNames: 'main.mjs' } },
      },
    }),
  ])

const builds = resolve('node_modules/.cache/journeys')
/** Longer than any run needs its build. */
const day = 24 * 3600 * 1000

async function removeOldBuilds() {
  for (const name of await readdir(builds)) {
    const folder = join(builds, name)
    const { mtimeMs } = await stat(folder)
    if (mtimeMs < Date.now() - day) await rm(folder, { recursive: true, force: true })
  }
}

/** The folder of a build of what the files say now: a former one, if nothing has changed since. */
async function findBuild() {
  const stamp = () => fingerprint('server', 'tests/build.ts')
  const kept = join(builds, stamp())
  if (existsSync(kept)) {
    await utimes(kept, new Date(), new Date())
    return kept
  }
  await mkdir(builds, { recursive: true })
  await removeOldBuilds()
  const folder = await mkdtemp(join(builds, 'new-'))
  await buildInto(folder)
  // Somebody may have gone on writing, and another run may have built the same.
  if (join(builds, stamp()) !== kept || existsSync(kept)) return folder
  await rename(folder, kept)
  return kept
}

/** Finds a build for all journeys, and fills the sample world from which each of them starts. */
export default async function prepare() {
  const build = await findBuild()
  const world = await mkdtemp(join(tmpdir(), 'wenlo-world-'))
  process.env.BUILD_FOLDER = join(build, 'app')
  process.env.SERVER_FILE = join(build, 'server/main.mjs')
  process.env.SAMPLE_WORLD = world
  const server = await launch(await freePorts(), world, [])
  server.kill()
  await once(server, 'exit')
  return () => rm(world, { recursive: true })
}
