import { vi } from 'vitest'

// A busy machine can take longer than Vitest's one second. Only a failing test waits this long.
const timeout = 10_000
const { waitFor, waitUntil } = vi

vi.waitFor = (check, options = { timeout }) => waitFor(check, options)
vi.waitUntil = (check, options = { timeout }) => waitUntil(check, options)
