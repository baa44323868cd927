import type { PetActor } from '../../../shared/types/actors.ts';
import type { Position } from '../../../shared/types/world.ts';

/** A called pet beside its owner. */
export interface Companion {
  body: PetActor & Position;
  /** When it may use its skill again. */
  readyAt: number;
  /** How much lay within reach when a collector found nothing in it, and until when it looks only at more. */
  left?: { count: number; until: number };
}
