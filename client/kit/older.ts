import type { StateSnapshot } from '../../shared/types/snapshot.ts';

type Moment = Pick<StateSnapshot, 'time' | 'era'>;

/** Whether a state is older than another. Times can't be compared if the server's clock was set in between. */
export const isOlder = (state: Moment, than: Moment | undefined): boolean =>
  !!than && state.era === than.era && state.time < than.time;
