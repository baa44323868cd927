import { defineConfig } from 'vitest/config';

/** The trial of the Windows program under Wine, which `npm test -- windows` prepares. */
export default defineConfig({
  test: {
    include: ['journeys/windows/*.trial.ts'],
    testTimeout: 600_000,
    // Now and then Wine loses a program as it starts. A fault of ours shows again.
    retry: 1,
  },
});
