// Starts everything on a machine that has only Node.js and npm. With `--dev`, changes show at once.

import { spawn } from 'node:child_process'
import process from 'node:process'
import { buildApp, installPackages } from './setup.mjs'

const changing = process.argv.includes('--dev')

installPackages()
if (!changing) buildApp()

const watched = ['node_modules/tsx/dist/cli.mjs', 'watch', '--clear-screen=false', 'server/main.ts', '--dev']
const server = spawn(process.execPath, changing ? watched : ['--import', 'tsx', 'server/main.ts'], {
  stdio: 'inherit',
})
// Ctrl-C reaches the server by itself; this process only waits for its end.
process.on('SIGINT', () => {})
process.on('SIGTERM', () => server.kill())
server.on('exit', (code) => process.exit(code ?? 0))
