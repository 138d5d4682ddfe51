import { defineConfig } from 'vitest/config';

/**
 * Of drawn tests, which `ng test` compiles and runs. The first of a file also pays for setting up Ionic. Files share their
 * processes, so the time zone that one test sets must not reach the next.
 */
export default defineConfig({
  test: { silent: 'passed-only', testTimeout: 20_000, hookTimeout: 20_000, unstubEnvs: true },
});
