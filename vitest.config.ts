import { rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from 'vitest/config'

const extending = './vite.config.ts'
const setupFiles = './scripts/patience.ts'

/** From Node.js 25 on it has a storage of its own, which would hide the browser's. Older ones refuse the option. */
const browserStorage = ['--no-experimental-webstorage'].filter((option) =>
  process.allowedNodeEnvironmentFlags.has(option),
)

/** Where the servers of all tests keep what is uploaded. */
const uploads = join(tmpdir(), `wenlo-uploads-${process.pid}`)
process.once('exit', () => rmSync(uploads, { recursive: true, force: true }))

// Unit tests lie beside the code they test. The journeys in tests/ have a runner of their own.
export default defineConfig({
  test: {
    projects: [
      {
        extends: extending,
        test: {
          name: 'app',
          include: ['{app,desk}/**/*.test.ts'],
          environment: 'happy-dom',
          execArgv: browserStorage,
          setupFiles,
          // Its widgets import their styles, which Node.js can't read.
          server: { deps: { inline: ['vant'] } },
        },
      },
      {
        extends: extending,
        // Each test has a world of its own, so files can share what they have loaded.
        test: {
          name: 'server',
          include: ['{server,contract}/**/*.test.ts'],
          env: { DATA_FOLDER: uploads },
          isolate: false,
          setupFiles,
        },
      },
    ],
  },
})
