/*
 * Collects the `.test.ts` files outside `build` and `node_modules`, with twenty seconds per test.
 */
import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['**/*.test.ts'],
    exclude: ['node_modules/**', 'build/**'],
    testTimeout: 20_000,
    silent: 'passed-only',
    expect: { poll: { timeout: 10_000 } },
  },
});
