import type { PetActor } from '../../../shared/types/actors.ts';
import type { Position } from '../../../shared/types/world.ts';

/** A called pet at its owner's side. */
export interface Companion {
  body: PetActor & Position;
  /** When it may do again what it is good at. */
  readyAt: number;
}
