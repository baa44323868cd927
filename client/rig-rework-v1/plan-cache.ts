/*
 * Keeps one record per actor: the look it was judged by, the resulting selection, and a plan for
 * each direction asked for so far. Every request first compares the record with the character as
 * it is now and rebuilds it on any difference. While nothing differs, callers get the same plan
 * object again.
 */
import type { Appearance } from '../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../shared/types/item.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import type { Direction } from '../renderer/directions.ts';
import type { CharacterView } from '../renderer/surface.ts';
import { rigAppearanceKey } from './appearance.ts';
import { type Registry, type RigPlan, rigSelection, slotsOf } from './policy.ts';

/**
 * A field that starts to influence the selection or the colour key has to be added here, or old
 * plans outlive its change.
 */
const WATCHED = ['gender', 'skinId', 'hairColor', 'shirt', 'pants', 'skin', 'rigHairId'] as const;

interface Known {
  registry: Registry;
  parts: boolean;
  appearance: unknown[];
  /** Six values per slot: its name, whether something is worn, and that item's type, cosmetic flag, art and colour. */
  gear: unknown[];
  selection: ReturnType<typeof rigSelection>;
  colour: string;
  directions: Partial<Record<Direction, RigPlan>>;
}

const hasParts = ({ parts }: Appearance): boolean => Boolean(parts && Object.keys(parts).length);

/**
 * Caches what the rig draws of each actor, as it is needed in every frame but only changes with the look. Records are
 * compared field by field, because previews edit them in place.
 */
export class RigPlanCache {
  builds = 0;
  private readonly actors = new Map<unknown, Known>();
  private readonly select: typeof rigSelection;
  private readonly appearanceKey: typeof rigAppearanceKey;
  private readonly limit: number;

  constructor(select = rigSelection, appearanceKey = rigAppearanceKey, limit = 128) {
    this.select = select;
    this.appearanceKey = appearanceKey;
    this.limit = limit;
  }

  key(character: CharacterView, direction: Direction, registry: Registry): RigPlan {
    // A character without an id is known by its object, so a new object means a new record.
    const actor = character.id ?? character;
    let known = this.actors.get(actor);
    if (!known || !stillHolds(known, character, registry)) {
      known = this.build(character, registry);
      // Setting an existing key would leave it at its old place in the map. Deleting it first
      // moves a rebuilt record to the end; a mere hit doesn't move it.
      this.actors.delete(actor);
      this.actors.set(actor, known);
      trimOldest(this.actors, this.limit);
    }
    return planOf(known, direction);
  }

  keys(character: CharacterView, directions: readonly Direction[], registry: Registry): RigPlan[] {
    return directions.map((direction) => this.key(character, direction, registry));
  }

  private build(character: CharacterView, registry: Registry): Known {
    const appearance = character.appearance ?? {};
    const selection = this.select(character, registry);
    this.builds++;
    return {
      registry,
      parts: hasParts(appearance),
      appearance: WATCHED.map((field) => appearance[field]),
      gear: Object.entries(slotsOf(character)).flatMap(([slot, worn]) => [
        slot,
        Boolean(worn),
        worn?.type,
        worn?.cosmetic,
        worn?.artId,
        worn?.color,
      ]),
      selection,
      colour: selection.supported ? this.appearanceKey(character.appearance) : '',
      directions: {},
    };
  }
}

function stillHolds(
  { registry, parts, appearance, gear }: Known,
  character: CharacterView,
  current: Registry,
): boolean {
  const look = character.appearance ?? {};
  if (registry !== current || parts !== hasParts(look)) return false;
  if (WATCHED.some((field, i) => look[field] !== appearance[i])) return false;
  const slots = slotsOf(character);
  // Steps through the flat list six values at a time, in the order in which `build` wrote them. An
  // added slot is compared with undefined and fails, and a changed order of slots counts as a
  // change too.
  let i = 0;
  for (const slot in slots) {
    const worn = slots[slot as EquipmentKind];
    if (gear[i] !== slot || gear[i + 1] !== Boolean(worn)) return false;
    if (gear[i + 2] !== worn?.type || gear[i + 3] !== worn?.cosmetic || gear[i + 4] !== worn?.artId) return false;
    if (gear[i + 5] !== worn?.color) return false;
    i += 6;
  }
  // Catches removed slots: a record of two slots has 12 values, but one remaining slot only gets
  // to 6.
  return i === gear.length;
}

function planOf({ selection, colour, directions }: Known, direction: Direction): RigPlan {
  // Without a supported look there is no key to make, so all directions share the selection
  // itself.
  if (!selection.supported) return selection;
  const { skinId, choices, dyes } = selection;
  // Made once per direction. Dyes are appended only if there are some, so an undyed look has a key
  // of four parts.
  return (directions[direction] ??= {
    ...selection,
    key: JSON.stringify([skinId, direction, choices, colour, ...(dyes ? [dyes] : [])]),
  });
}
