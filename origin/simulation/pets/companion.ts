import type { PetActor } from '../../../shared/types/actors.ts';
import type { Position } from '../../../shared/types/world.ts';

/** A called pet beside its owner. */
export interface Companion {
  body: PetActor & Position;
  /** When it may use its skill again. */
  readyAt: number;
}
