import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build, type Plugin } from 'vite'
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

/**
 * Builds the app and the server once for all journeys, apart from the build that a running server may be using,
 * and fills the sample world from which each journey starts.
 */
export default async function buildAll() {
  const folder = await mkdtemp(join(tmpdir(), 'wenlo-build-'))
  process.env.BUILD_FOLDER = join(folder, 'app')
  process.env.SERVER_FILE = join(folder, 'server/main.mjs')
  process.env.SAMPLE_WORLD = join(folder, 'world')
  await Promise.all([
    build({
      logLevel: 'warn',
      build: { outDir: process.env.BUILD_FOLDER, emptyOutDir: true, reportCompressedSize: false },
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
  const server = await launch(await freePorts(), process.env.SAMPLE_WORLD, [])
  server.kill()
  await once(server, 'exit')
  return () => rm(folder, { recursive: true })
}
