import { defineConfig } from '@playwright/test'
import journeys from '../../playwright.config'

// Measures use what journeys use, but run one after the other.
export default defineConfig({
  ...journeys,
  testDir: '.',
  testMatch: '*.bench.ts',
  globalSetup: '../../tests/build.ts',
  workers: 1,
  reporter: './reporter.ts',
})
