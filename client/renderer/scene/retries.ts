/** Up to three attempts with growing pauses; the last error is thrown. */
export const ATTEMPTS = 3;

const REST_MS = 1000;

export const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

export async function withRetries<T>(
  attempt: () => Promise<T>,
  onRetry: (detail: string) => void,
  rest: (ms: number) => Promise<void> = pause,
): Promise<T> {
  // `done` counts the running attempt: the first failure waits 1000 ms, the second 2000, and the
  // third is thrown without a pause.
  for (let done = 1; ; done++) {
    try {
      return await attempt();
    } catch (error) {
      if (done === ATTEMPTS) throw error;
      // Names the attempt to come, so the first message says 2 / 3.
      onRetry(`ครั้งที่ ${done + 1} / ${ATTEMPTS} · ${messageOf(error).slice(0, 200)}`);
      await rest(REST_MS * done);
    }
  }
}
