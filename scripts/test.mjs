// Runs all unit tests and journeys, or those whose file name holds one of the given words.

import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import process from 'node:process'
import { installChromium, installPackages, readJson, run } from './setup.mjs'

installPackages()
installChromium()

const words = process.argv.slice(2)
const folder = mkdtempSync(join(tmpdir(), 'wenlo-reports-'))
const total = { passed: 0, failed: 0 }

/** Runs a test runner and counts its results from the report that it leaves. */
function runTests(count, command, ...options) {
  const succeeded = run('npx', command, ...options, ...words)
  const report = join(folder, `${command}.json`)
  const [passed, failed] = existsSync(report) ? count(readJson(report)) : [0, 0]
  total.passed += passed
  // A run can also fail outside of any test.
  total.failed += succeeded ? 0 : Math.max(failed, 1)
}

process.env.PLAYWRIGHT_JSON_OUTPUT_FILE = join(folder, 'playwright.json')
runTests(
  (report) => [report.numPassedTests, report.numFailedTests],
  'vitest',
  ...['run', '--passWithNoTests', '--reporter=dot', '--reporter=json'],
  `--outputFile.json=${join(folder, 'vitest.json')}`,
)
runTests(
  ({ stats }) => [stats.expected + stats.flaky, stats.unexpected],
  'playwright',
  ...['test', '--pass-with-no-tests', '--reporter=list,json'],
)
rmSync(folder, { recursive: true })

console.log(`\n${total.passed} passed, ${total.failed} failed`)
process.exitCode = total.failed ? 1 : 0
