import type { StateSnapshot } from '../../shared/types/snapshot.ts';

type Moment = Pick<StateSnapshot, 'time' | 'era'>;

/** Whether a state is out of date beside another. After the server's clock has been set, a lower time is no older one. */
export const isOlder = (state: Moment, than: Moment | undefined): boolean =>
  !!than && state.era === than.era && state.time < than.time;
