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
  // Without `ps` this is 0, which stands for this process and the server: they are there.
  const npm = Number(spawnSync('ps', ['-o', 'ppid=', '-p', String(process.ppid)]).stdout)
  setInterval(() => {
    try {
      process.kill(npm, 0)
    } catch {
      server.kill()
    }
  }, 1000)
}
