// What the other scripts need before they can work. Plain JavaScript, because nothing may be installed yet.

import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import process from 'node:process'

const onWindows = process.platform === 'win32'

/** Runs a command and answers whether it succeeded. */
export function run(command, ...args) {
  return spawnSync(command, args, { stdio: 'inherit', shell: onWindows }).status === 0
}

function giveUp(message) {
  console.error(message)
  process.exit(1)
}

export const readJson = (file) => JSON.parse(readFileSync(file, 'utf8'))

/** What npm has installed. */
const installed = 'node_modules/.package-lock.json'

/** Installs the packages that package-lock.json names, unless they are there. */
export function installPackages() {
  if (Number.parseInt(process.versions.node) < 20)
    giveUp(`Node.js 20 or later is needed; this is ${process.version}.`)

  const there = existsSync(installed) ? readJson(installed).packages : {}
  const wanted = Object.entries(readJson('package-lock.json').packages)
  const isThere = ([path, { version, optional }]) => !path || optional || there[path]?.version === version
  if (wanted.every(isThere)) return

  console.log('Installing packages …')
  if (!run('npm', 'ci', '--loglevel=error'))
    giveUp('The packages could not be installed; npm says why above.')
}

const filesIn = (path) =>
  statSync(path).isDirectory() ? readdirSync(path).flatMap((name) => filesIn(join(path, name))) : [path]

/** A short text that changes with what a build is made of: the files, the packages, and the settings around it. */
export function fingerprint(...sources) {
  const hash = createHash('sha256')
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  hash.update(JSON.stringify([process.cwd(), settings.sort()]))
  const dotenv = readdirSync('.').filter((name) => name.startsWith('.env'))
  const shared = ['app', 'contract', 'desk', 'vite.config.ts', 'tsconfig.json', installed, ...dotenv]
  for (const file of [...shared, ...sources].flatMap(filesIn).sort())
    hash.update(`\0${file}\0`).update(readFileSync(file))
  return hash.digest('hex')
}

/** Running apps go on asking for files of the build they began with: these stay until the next one, and for a week. */
function removeOldFiles(lastBuild) {
  for (const name of readdirSync('dist/build')) {
    const file = join('dist/build', name)
    if (statSync(file).mtimeMs < lastBuild - 7 * 86_400_000) rmSync(file)
  }
}

/** Builds the app and the desk into `dist/`, unless the last build still holds. */
export function buildApp() {
  const stamp = fingerprint()
  const stampFile = 'dist/stamp'
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return

  console.log('Building the app …')
  if (!run('npx', 'vite', 'build', '--logLevel=warn')) giveUp('The app could not be built; see above.')
  if (existsSync(stampFile)) removeOldFiles(statSync(stampFile).mtimeMs)
  writeFileSync(stampFile, stamp)
}

// The shell alone does without the windows, tabs and start pages of the whole browser.
const browsers = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
]

/** The Chromium that tests drive: the setting `CHROMIUM`, or the first one on the PATH. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const folders = (process.env.PATH ?? '').split(delimiter)
  return browsers.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync)
}

/** Installs Chromium where there is none, if this system has it as a package. */
export function installChromium() {
  if (findChromium()) return
  console.log('Installing Chromium …')
  const installed =
    run('apt-get', 'update', '--quiet') &&
    ['chromium-headless-shell', 'chromium'].some((name) =>
      run('apt-get', 'install', '--yes', '--quiet', name),
    )
  if (!installed)
    giveUp(
      'The journeys need Chromium or Chrome, and it could not be installed here. ' +
        'Install it, or set CHROMIUM to the full path of its program.',
    )
}
