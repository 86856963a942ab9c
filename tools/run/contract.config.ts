import { defineConfig } from 'vitest/config';

/** Runs the backend's contract tests against the hosted project that the settings name. */
export default defineConfig({
  test: {
    include: ['src/backend/hosted/contract.project.ts'],
    testTimeout: 120_000,
    setupFiles: 'tools/run/testTimeouts.ts',
  },
});
