/*
 * Paints a character's look by laying sheets over each other: the bare body, then the hair, then
 * the gear in the order of the registry's slots. All sheets are loaded before the first is
 * painted, so the order of their arrival doesn't matter. Each row of a sheet goes to the body part
 * that its list of rows names at the same index.
 */
import type { Appearance } from '../../shared/types/appearance.ts';
import { RIG_HAIR_STYLES, validRigHair } from '../../shared/town/rig-appearance.ts';
import { type CellName, wearSheet } from './cells.ts';
import { bodyDye, type Dye, hairDye, layOver, type Sheet, type Strip, stripOf } from './dress.ts';
import type { ActiveEquipment, RigItem } from './equipment-art.ts';
import type { Side } from './facing.ts';
import type { SkinId } from './policy.ts';

/** A whole look from all sides: each part of the body with everything that is worn there. */
export interface Outfit {
  trunk: Strip;
  head: Strip;
  back?: Strip;
  arm: Record<Side, Strip>;
  hand: Record<Side, Strip>;
  leg: Strip;
  foot: Strip;
}

export interface SheetSource {
  sheet(path: string): Promise<Sheet>;
}

const BODY: readonly CellName[] = ['trunk', 'head', 'arm', 'hand', 'leg', 'foot'];
/** Free hair, and hair under a hat. */
const HAIR: readonly CellName[] = ['head', 'head'];
/** Worn on one wrist only. */
const ONE_SIDED: Readonly<Record<string, Side>> = { sacredCord: 'r' };

export const hairStyle = (skinId: SkinId, { rigHairId }: Appearance): string => {
  const gender = skinId === 'female-01' ? 'female' : 'male';
  // An id that is not valid for this gender falls back to the first style listed for it.
  return validRigHair(gender, rigHairId) ? rigHairId! : RIG_HAIR_STYLES[gender][0]![0];
};

/** Dresses a body. What is worn later lies on top; a slot that the registry does not draw is left out. */
export async function dressOutfit(
  skinId: SkinId,
  choices: Readonly<Record<string, string>>,
  appearance: Appearance,
  registry: Pick<ActiveEquipment, 'items' | 'slots'>,
  source: SheetSource,
): Promise<Outfit> {
  const items = new Map(registry.items.map((item) => [item.id, item]));
  // Walks the registry's slots, not `choices`, so the order of the choices has no effect on what
  // lies on top.
  const worn = Object.keys(registry.slots)
    .map((slot) => items.get(choices[slot] ?? ''))
    .filter((item): item is RigItem & { parts: CellName[] } => Boolean(item?.parts));
  // `sheets` keeps the order of `worn`, which lets the painting below pair them by index. One
  // failed sheet fails the whole outfit.
  const [body, hair, ...sheets] = await Promise.all([
    source.sheet(`body/${skinId}.png`),
    source.sheet(`hair/${skinId}/${hairStyle(skinId, appearance)}.png`),
    ...worn.map(({ id }) => source.sheet(wearSheet(skinId, id))),
  ]);

  const both = (name: CellName): Record<Side, Strip> => ({ l: stripOf(name), r: stripOf(name) });
  const outfit: Outfit = {
    trunk: stripOf('trunk'),
    head: stripOf('head'),
    arm: both('arm'),
    hand: both('hand'),
    leg: stripOf('leg'),
    foot: stripOf('foot'),
  };
  const lay = (sheet: Sheet, rows: readonly CellName[], row: number, colors?: Dye, only?: Side): void => {
    const name = rows[row]!;
    // Created on first use, so `back` stays undefined if nothing is worn there.
    if (name === 'back') outfit.back ??= stripOf('back');
    const strips = outfit[name]!;
    // A plain array is one strip, anything else a pair. Both sides get the same picture unless
    // `only` picks one.
    const targets = strips instanceof Uint32Array ? [strips] : only ? [strips[only]] : [strips.l, strips.r];
    for (const strip of targets) layOver(strip, name, sheet, rows, row, colors);
  };

  const dyes = bodyDye(appearance);
  BODY.forEach((_, row) => lay(body, BODY, row, dyes));
  // One worn item with `hat` is enough to choose the second row.
  lay(hair, HAIR, worn.some(({ hat }) => hat) ? 1 : 0, hairDye(appearance));
  worn.forEach(({ id, parts }, i) => parts.forEach((_, row) => lay(sheets[i]!, parts, row, undefined, ONE_SIDED[id])));
  return outfit;
}
