// Checks types, lint, imports, what older phones lack, and formatting side by side; all of them, or those that are named.

import { spawn } from 'node:child_process'
import process from 'node:process'
import { installPackages } from './setup.mjs'

/**
 * The keys are the names that can be given on the command line; `npx` runs the values.
 */
const checks = {
  types: 'vue-tsc',
  lint: 'eslint --max-warnings 0 .',
  imports: 'depcruise app contract desk scripts server tests --output-type err-long',
  phones: 'tsx scripts/phones.ts',
  formatting: 'prettier --check --cache --cache-strategy content --log-level warn .',
}

function check(name) {
  return new Promise((resolve) => {
    // Output goes into a pipe, where many tools drop their colours, so they are asked for unless
    // the environment says otherwise.
    const command = spawn(`npx ${checks[name]}`, { shell: true, env: { FORCE_COLOR: '1', ...process.env } })
    // Held back until the check ends, so that the output of several at once doesn't mix.
    let output = ''
    for (const stream of [command.stdout, command.stderr]) stream.on('data', (text) => (output += text))
    command.on('exit', (code) => {
      console.log(code ? `✗ ${name}\n\n${output}` : `✓ ${name}`)
      // A failed check resolves to `false` instead of rejecting, so `Promise.all` still waits for
      // the others.
      resolve(code === 0)
    })
  })
}

// Comes first, as the checks are themselves installed packages.
installPackages()
const asked = process.argv.slice(2)
/**
 * `types lint` runs these two; without names all five run.
 */
const results = await Promise.all((asked.length ? asked : Object.keys(checks)).map(check))
const failed = results.filter((passed) => !passed).length
if (failed) console.log('`npm run format` mends formatting, `npx eslint --fix FILE` some of the rest.')
console.log(`${results.length - failed} passed, ${failed} failed`)
process.exitCode = failed ? 1 : 0
