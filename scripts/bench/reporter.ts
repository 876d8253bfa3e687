import type { Reporter, TestCase, TestResult } from '@playwright/test/reporter'

/** Prints what the measures print, and why one failed. */
export default class MeasureReporter implements Reporter {
  onStdOut(text: string | Buffer) {
    process.stdout.write(text)
  }
  onTestEnd(_: TestCase, { errors }: TestResult) {
    for (const { message } of errors) console.error(message)
  }
  onError(error: { message?: string }) {
    console.error(error.message)
  }
}
