import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.e2e.ts'],
    globals: true,
    environment: 'node',
    // A loaded machine is slow, not broken: only what never comes is a fault.
    testTimeout: 300_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 90_000 } },
    // Each file has back ends, a port and browser profiles of its own.
    maxWorkers: '50%',
  },
});
