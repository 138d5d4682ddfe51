import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.e2e.ts'],
    globals: true,
    environment: 'node',
    testTimeout: 180_000,
    hookTimeout: 60_000,
    // Each file has back ends, a port and browser profiles of its own.
    maxWorkers: '50%',
  },
});
