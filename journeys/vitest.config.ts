import { defineConfig } from 'vitest/config';

/** Tests that drive a real browser against the built game. */
export default defineConfig({
  test: {
    include: ['journeys/**/*.journey.ts'],
    testTimeout: 240_000,
    hookTimeout: 120_000,
    maxWorkers: 3,
    expect: { poll: { timeout: 60_000 } },
  },
});
