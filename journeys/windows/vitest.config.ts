import { defineConfig } from 'vitest/config';

/** The trial of the Windows program under Wine, which `npm test -- windows` prepares. */
export default defineConfig({
  test: {
    include: ['journeys/windows/*.trial.ts'],
    testTimeout: 1_200_000,
  },
});
