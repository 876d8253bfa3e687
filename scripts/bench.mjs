// Measures how fast the app is and prints a line for each figure. The measures are in scripts/bench/.

import process from 'node:process'
import { installChromium, installPackages, run } from './setup.mjs'

installPackages()
installChromium()
const options = ['--config', 'scripts/bench/playwright.config.ts', ...process.argv.slice(2)]
process.exitCode = run('npx', 'playwright', 'test', ...options) ? 0 : 1
