// Starts everything on a machine that has only Node.js and npm. With `--dev`, changes show at once.

import { spawn } from 'node:child_process'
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

// A signal to npm ends the shell between the two, and nobody tells this process.
const shell = process.ppid
if (process.env.npm_lifecycle_event)
  setInterval(() => {
    if (process.ppid !== shell) server.kill()
  }, 1000)
