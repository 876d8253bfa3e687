import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'

/** Builds the app once for all journeys, apart from the build that a running server may be using. */
export default async function buildApp() {
  const folder = await mkdtemp(join(tmpdir(), 'wenlo-build-'))
  process.env.BUILD_FOLDER = folder
  await build({ logLevel: 'warn', build: { outDir: folder, emptyOutDir: true, reportCompressedSize: false } })
  return () => rm(folder, { recursive: true })
}
