import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['src/{core,data,platform,sync,services,background}/**/*.spec.ts', 'backend/**/*.spec.ts'],
    setupFiles: ['src/test-setup.ts'],
    globals: true,
    environment: 'node',
    silent: 'passed-only',
  },
});
