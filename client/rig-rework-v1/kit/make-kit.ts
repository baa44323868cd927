import { EXPANSION_RUNTIME_ENABLED } from '../../../shared/districts/expansion-release.ts';
import { breathe } from '../../renderer/pacing/slices.ts';
import { fetchWardrobe } from '../body/wardrobe.ts';
import type { ActiveEquipment } from '../equipment-art.ts';
import { ACTIVE_EQUIPMENT, expansionRegistry, isPreviewed } from '../equipment-registry.ts';
import { generatedRigEnabled } from '../feature.ts';
import { crowbarAuraHead } from '../fitting/weapon-aura-anchor.ts';
import { finished } from '../native/piece.ts';
import { type PaintedMoment, paintStanding, type PosableKit, type PosedParts } from '../posing/paint-kit.ts';
import { isCrowbar } from '../posing/weapon-swing.ts';
import { buildNativeRig } from './native-build.ts';
import { type BuiltParts, buildParts, type KitAssets, type KitRequest } from './part-kit-build.ts';
import type { RigPartKit } from './part-kit.ts';
import { tipOf } from './weapon-prop.ts';

/** Makes a kit that can be posed, from a request and the rig's art. It needs no page, so it also runs in workers. */

export interface MadeKit {
  kit: PosableKit;
  /** The resting pose, drawn here because a page that has just opened would need a whole frame for each. */
  standing: PaintedMoment;
  /** Slots that stay empty, as their art couldn't be loaded. */
  missing: string[];
}

/** Builds a kit, and also returns the parts of which it was made. */
export async function buildKit(
  request: KitRequest,
  assets: KitAssets,
): Promise<{ kit: PosableKit; parts: RigPartKit }> {
  const { direction, choices, tuning = false, artPreview = false } = request;
  const registry = await expansionRegistry(await assets.json<ActiveEquipment>(ACTIVE_EQUIPMENT), assets, {
    enabled: EXPANSION_RUNTIME_ENABLED || artPreview || isPreviewed(),
    allowDraft: artPreview,
  });
  const generated = generatedRigEnabled();
  const [built] = await Promise.all([
    buildParts(request, registry, assets, generated),
    generated && fetchWardrobe(assets, choices, direction),
  ]);
  const figure = await buildNativeRig(request, built, assets, generated);
  await breathe();
  const rig = finished(figure);
  const { kit: parts, weapon, guard } = built;
  const kit: PosableKit = {
    direction,
    rig,
    look: {
      weapon: choices.weapon ?? '',
      grip: weapon.grip,
      guard,
      metadata: weapon.metadata,
      balanced: parts.balancedProportions,
    },
    tuned: tuning,
    ...((tuning || !generated) && { parts: partsOf(request, built) }),
  };
  return { kit, parts };
}

const NO_TIP = [117, 45] as const;

function partsOf({ skinId, choices }: KitRequest, { kit, bag, weapon }: BuiltParts): PosedParts {
  const { prop, grip } = weapon;
  const tip = tipOf(choices.weapon, weapon) ?? NO_TIP;
  return {
    kit,
    bag,
    prop,
    narrow: skinId === 'female-01' && choices.armor === 'sakuraArmor',
    held: finished(prop),
    tip,
    auraHead: isCrowbar(choices.weapon ?? '') ? crowbarAuraHead(prop, grip, tip) : undefined,
  };
}

/** If a build fails, tries each item alone and leaves out those that fail, so that missing art costs only one item. */
export async function makeKit(request: KitRequest, assets: KitAssets, build = buildKit): Promise<MadeKit> {
  const made = async (order: KitRequest, missing: string[]): Promise<MadeKit> => {
    const { kit } = await build(order, assets);
    await breathe();
    return { kit, standing: paintStanding(kit), missing };
  };
  try {
    return await made(request, []);
  } catch (error) {
    const { choices } = request;
    const missing: string[] = [];
    for (const [slot, id] of Object.entries(choices))
      await build({ ...request, choices: { [slot]: id } }, assets).catch(() => missing.push(slot));
    if (!missing.length) throw error;
    const rest = Object.fromEntries(Object.entries(choices).filter(([slot]) => !missing.includes(slot)));
    console.warn('Character rig:', error);
    return made({ ...request, choices: rest }, missing);
  }
}
