import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { jsonOf } from '../../kit/drawing/json.ts';

/** Quests are evaluated only if a relevant field has changed, not after every step or wound. */

const units = new WeakMap<object, string>();

/** The parts of the bag that decide whether items can be handed over. */
function bagOf({ inventory }: SelfState): string {
  if (!inventory) return '[]';
  let text = units.get(inventory);
  if (text === undefined) {
    text = JSON.stringify(inventory.map(({ id, type, locked, boundTo }) => [id, type, locked, boundTo]));
    units.set(inventory, text);
  }
  return text;
}

export const questWorkSignature = (player: SelfState): string =>
  `[${[player.id, player.quest, player.skills, player.combatXpOffset, player.equipment].map(jsonOf).join()},${bagOf(player)}]`;

type Compute<Mark> = (
  id: string,
  quest: SelfState['quest'],
  inventory: SelfState['inventory'] | undefined,
  player: SelfState | undefined,
) => Mark;

/** The quest mark above each character, evaluated once per snapshot. */
export class SnapshotQuestIndicators<Mark> {
  private readonly compute: Compute<Mark>;
  private readonly marks = new Map<string, Mark>();
  private snapshot: StateSnapshot | undefined;

  constructor(compute: Compute<Mark>) {
    this.compute = compute;
  }

  get(id: string, state: StateSnapshot | undefined): Mark | undefined {
    if (state !== this.snapshot) {
      this.snapshot = state;
      this.marks.clear();
    }
    if (!this.marks.has(id)) {
      const self = state?.self;
      this.marks.set(id, this.compute(id, self?.quest, self?.inventory, self));
    }
    return this.marks.get(id);
  }
}
