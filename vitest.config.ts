import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['src/**/*.spec.ts', 'backend/**/*.spec.ts'],
    // These are drawn, which `ng test` does.
    exclude: ['src/**/*.{component,directive,page,modal,popup,popover}.spec.ts'],
    setupFiles: ['src/test-setup.ts'],
    globals: true,
    environment: 'node',
    silent: 'passed-only',
    testTimeout: 20_000,
    hookTimeout: 20_000,
  },
});
