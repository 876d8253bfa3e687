import { defineConfig } from 'vitest/config'

const extending = './vite.config.ts'
/** Only a failing test ever waits this long, and a busy machine is slow. */
const testTimeout = 60_000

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
          testTimeout,
          // Its widgets import their styles, which Node.js can't read.
          server: { deps: { inline: ['vant'] } },
        },
      },
      {
        extends: extending,
        // Each test has a world of its own, so files can share what they have loaded.
        test: { name: 'server', include: ['{server,contract}/**/*.test.ts'], isolate: false, testTimeout },
      },
    ],
  },
})
