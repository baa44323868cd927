import { defineConfig } from 'vitest/config';

/** Tests that drive a real browser against the built game. */
export default defineConfig({
  test: {
    include: ['journeys/**/*.journey.ts'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    maxWorkers: 3,
    expect: { poll: { timeout: 20_000 } },
  },
});
