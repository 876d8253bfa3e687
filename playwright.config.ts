import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/setup.mjs'

// Two runs at the same time must not clean up after each other. The workers inherit the name.
process.env.TEST_RUN ??= `wenlo-results-${process.pid}`

export default defineConfig({
  testDir: 'tests',
  testMatch: '*.test.ts',
  globalSetup: './tests/build.ts',
  outputDir: join(tmpdir(), process.env.TEST_RUN),
  fullyParallel: true,
  workers: '100%',
  forbidOnly: Boolean(process.env.CI),
  // One hiccup among a hundred journeys must not hold a release back. The report names it as flaky.
  retries: process.env.CI ? 1 : 0,
  reporter: 'list',
  // Only a failing test ever waits this long, and a busy machine is slow.
  timeout: 180_000,
  expect: { timeout: 15_000 },
  use: {
    actionTimeout: 15_000,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    permissions: ['camera', 'microphone', 'clipboard-read', 'clipboard-write', 'geolocation'],
    geolocation: { latitude: 30.2741, longitude: 120.1551 },
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: findChromium(),
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', '--disable-quic'],
    },
  },
})
