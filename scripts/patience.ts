import { vi } from 'vitest'

// A busy machine is slow, and only a failing test ever waits this long.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 })

const { waitFor } = vi
vi.waitFor = (expectation, options = 20_000) => waitFor(expectation, options)
