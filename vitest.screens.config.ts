import { defineConfig } from 'vitest/config';

/** Of drawn tests, which `ng test` compiles and runs. */
export default defineConfig({ test: { silent: 'passed-only' } });
