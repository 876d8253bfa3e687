// Starts everything on a machine that has only Node.js and npm. With `--dev`, changes show at once.

import { spawn, spawnSync } from 'node:child_process'
import { constants } from 'node:os'
import process from 'node:process'
import { buildApp, installPackages } from './setup.mjs'

const changing = process.argv.includes('--dev')

installPackages()
if (!changing) buildApp()

const watched = ['node_modules/tsx/dist/cli.mjs', 'watch', '--clear-screen=false', 'server/main.ts', '--dev']
const server = spawn(process.execPath, changing ? watched : ['--import', 'tsx', 'server/main.ts'], {
  stdio: 'inherit',
})
// This process ends with the server, never before it.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => server.kill(signal))
server.on('exit', (code, signal) => process.exit(code ?? 128 + constants.signals[signal]))

// A signal to npm ends neither the shell between the two nor this process, which nobody tells.
if (process.env.npm_lifecycle_event && process.platform !== 'win32') {
  const npm = findNpm()
  setInterval(() => {
    try {
      process.kill(npm, 0)
    } catch ({ code }) {
      // Whoever may not signal it still learns that it is there.
      if (code === 'ESRCH') server.kill()
    }
  }, 1000)
}

/** Some shells stay between npm and this process, others make way for it. */
function findNpm() {
  const { ppid } = process
  const { stdout } = spawnSync('ps', ['-o', 'ppid=', '-o', 'args=', '-p', String(ppid)])
  const [, aboveShell] = /^ *(\d+) \S+ -c /.exec(stdout) ?? []
  return Number(aboveShell ?? ppid)
}
