import { defineConfig } from 'vitest/config';

/** The trial of the Windows program under Wine, which `npm test -- windows` prepares. */
export default defineConfig({
  test: {
    include: ['journeys/windows/*.trial.ts'],
    testTimeout: 600_000,
    // Wine sometimes loses a program as it starts. A fault of ours would show again.
    retry: 1,
  },
});
