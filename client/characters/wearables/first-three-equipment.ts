/*
 * Turns a wearer's equipment and appearance into part choices and looks them up in the catalogue,
 * one animation frame at a time. `selectionsFor`, `rigIdentity` and `rigPose` derive the choices,
 * the skin and the pose; `resolveRigFrame` combines them with an action, a direction and a frame
 * number into sorted layers, or into a list of reasons why the frame can't be shown. `rigPlayback`
 * supplies the frame number from the clock. `auditLoadout` runs the same resolver over whole clips
 * in advance, so both must keep agreeing on the key `pose/action/direction`. No state is kept
 * between calls.
 */
import { entriesOf } from '../../../shared/kit/entries.ts';
import { RIG_DIRECTIONS } from '../../renderer/facing.ts';
import { own } from '../../../shared/kit/own.ts';
import { attackFrameIndex } from '../weapon-attack-motion.ts';
import type {
  Dot,
  LoadoutAudit,
  MissingFrame,
  PartSelection,
  ResolvedLayer,
  RigFrameRequest,
  RigFrameResult,
  Selections,
  WearableClip,
  WearableFrame,
  WearablePart,
  WearablesCatalog,
  Wearer,
} from './catalog.ts';

/** Finds the frame to show and its layers. A look is shown only if no frame lacks any of them. */

export { RIG_DIRECTIONS };

const UNARMED = 'unarmed';
const GRIP_REACH = 1;
/**
 * Keeps the phase below 1, so that a finished action stays on its last frame: with 8 frames,
 * 0.999999 * 8 rounds down to 7, where 1 would give 8, past the end.
 */
const LAST_PHASE = 0.999999;

export function selectionsFor({ equipmentVisuals, appearance = {} }: Wearer): Selections {
  const chosen: Selections = {};
  for (const [slot, worn] of entriesOf(equipmentVisuals ?? {})) {
    if (!worn) continue;
    const { artId = '', color, variant, materialId } = worn;
    chosen[slot] = { id: artId, color, variant: variant as string | undefined, materialId };
  }
  const { hair = '', hairColor, pants, parts } = appearance;
  if (hair === 'short' || hair === 'long') chosen.hair = { id: `appearance-hair-${hair}`, color: hairColor };
  const colors = { pants, hair: hairColor, face: undefined };
  // Runs after the equipment, so a body part chosen here replaces a worn item in the same slot.
  // `parts.hair` likewise replaces the short or long hair set just above.
  for (const [slot, color] of entriesOf(colors)) {
    const id = parts?.[slot];
    if (id) chosen[slot] = { id: String(id), color };
  }
  return chosen;
}

/**
 * The avatar's skin wins over the one in the appearance. Without either the result is undefined.
 */
export const rigIdentity = ({ avatar, appearance }: Wearer): string | undefined =>
  (avatar?.skin as string | undefined) ?? appearance?.skinId;

export const rigPose = ({ equipmentVisuals }: Wearer): string => equipmentVisuals?.weapon?.type ?? UNARMED;

const isDot = (point: unknown): point is Dot =>
  Array.isArray(point) && point.length === 2 && point.every((value) => Number.isFinite(value));

/** Checks that a weapon is held in the hand, with the fingers in front of it. */
function faultsOfHold({ grip, hand = 'rightHand', layers }: WearablePart, { sockets }: WearableFrame): string[] {
  const socket = own(sockets, hand);
  // The distance is measured in a straight line: a grip at [40, 60] fits a socket at [41, 60], but
  // not one at [41, 61], which is about 1.41 away. A missing or malformed point counts as not
  // held.
  const held = isDot(grip) && isDot(socket) && Math.hypot(grip[0] - socket[0], grip[1] - socket[1]) <= GRIP_REACH;
  const fingers = layers.filter(({ role }) => role === 'fingers');
  // For a weapon made of finger layers alone this is -Infinity, so its fingers pass. The
  // comparison below is strict, because layers with an equal `z` would be ordered by their
  // position in the list instead.
  const highest = Math.max(...layers.filter(({ role }) => role !== 'fingers').map(({ z }) => z));
  return [held ? '' : 'grip', fingers.length && fingers.every(({ z }) => z > highest) ? '' : 'fingers'].filter(Boolean);
}

function resolvePart(
  frame: WearableFrame,
  slot: string,
  choice: PartSelection,
  allowUnreviewed: boolean,
): { missing: string[]; layers: ResolvedLayer[] } {
  const { id, color, variant, materialId } = choice;
  const part = own(frame.parts, id);
  // An unknown id ends here too, as the slot of undefined never equals `slot`. Comparing `frameId`
  // keeps out a part that was made for another frame.
  if (part?.slot !== slot || part.frameId !== frame.id) return { missing: [`${slot}:${id}`], layers: [] };
  if (!part.layers?.length) return { missing: [`empty:${id}`], layers: [] };
  // A replacing layer needs a mask, with which the picture below it is cleared. A chosen colour is
  // a fault only if it differs from the part's own and the layer is dyeable without having a dye
  // mask. Several bad layers repeat the same entry.
  const faults = [
    ...(allowUnreviewed || part.reviewed ? [] : ['review']),
    ...(slot === 'weapon' ? faultsOfHold(part, frame) : []),
    ...part.layers.flatMap(({ path, z, mode, mask, dyeable, dyeMask }) => [
      ...(path && Number.isFinite(z) && (mode !== 'replace' || mask) ? [] : ['layer']),
      ...(color && color !== part.baseColor && dyeable && !dyeMask ? ['dye'] : []),
    ]),
  ];
  // Layers are returned in spite of faults; the caller must look at `missing` before it relies on
  // them.
  return {
    missing: faults.map((fault) => `${fault}:${id}`),
    layers: part.layers.map((layer) => ({
      ...layer,
      partId: id,
      slot,
      baseColor: part.baseColor,
      color,
      variant,
      materialId,
    })),
  };
}

/**
 * Early refusals carry a single reason and nothing else. Later failures are collected and come
 * with the rig, clip, frame and layers, so test `ready` before using those.
 */
export function resolveRigFrame(catalog: WearablesCatalog, request: RigFrameRequest): RigFrameResult {
  const { skin, pose = UNARMED, action = 'idle', direction = 'south', frame = 0, parts = {} } = request;
  const { allowUnreviewed = false } = request;
  const refused = (reason: string): MissingFrame => ({ ready: false, missing: [reason] });

  const key = `${pose}/${action}/${direction}`;
  const rig = own(catalog.skins, skin);
  const clip = rig && own(rig.clips, key);
  if (!clip || !(RIG_DIRECTIONS as readonly string[]).includes(direction)) return refused(`${skin}/${key}`);
  const source = clip.frames[frame];
  if (!source) return refused(`frame:${frame}`);
  if (rig.blockedFrameIds?.includes(source.id)) return refused('รอแก้ท่าหรือทิศของเฟรมนี้จาก PixelLab');
  const { requiredStyleRevision: revision } = rig;
  if (revision && source.styleRevision !== revision) return refused(`รอปรับใบหน้าให้ตรงรุ่น ${revision}`);

  const missing: string[] = [];
  if (!source.id || !source.body || !isDot(source.pivot)) missing.push('base-frame');
  // `allowUnreviewed` waives the approval of the catalogue and the review of the clip here, and
  // the review of the parts in `resolvePart`.
  if (!allowUnreviewed && !(catalog.productionApproved && clip.reviewed)) missing.push('review');
  const worn = Object.entries(parts).map(([slot, choice]) => resolvePart(source, slot, choice, allowUnreviewed));
  missing.push(...worn.flatMap((part) => part.missing));
  // Sorting is stable, so layers with the same `z` keep the order of `parts`. The drawing code
  // relies on this array running from back to front.
  const layers = worn.flatMap((part) => part.layers).sort((a, b) => a.z - b.z);
  const found = { missing, rig, clip, source, layers };
  return missing.length ? { ready: false, ...found } : { ready: true, ...found };
}

/** The frame of a clip to show now. Attacks and reloading play once, everything else repeats. */
export function rigPlayback(
  entity: Wearer,
  clip: WearableClip,
  time: number,
  now: number,
  direction: string = clip.direction ?? 'south',
): number {
  const { action } = entity;
  const { length } = clip.frames;
  const running = action && (action.until ?? 0) > now ? action : undefined;
  // `time` must be in the unit of `clip.duration`: at time 2.5 with duration 1 and 8 frames, the
  // remainder 0.5 gives frame 4.
  if (running?.type !== 'attack' && running?.type !== 'reload')
    return Math.min(length - 1, Math.floor(((Math.max(0, time) % clip.duration) / clip.duration) * length));
  const elapsed = Math.max(0, now - running.at);
  // A reload from 1000 to 1400 has phase 0.75 at 1300, which is frame 6 of 8. The lower limit of 1
  // prevents a division by zero.
  const phase = Math.min(LAST_PHASE, elapsed / Math.max(1, running.until! - running.at));
  if (running.type === 'attack') return attackFrameIndex(rigPose(entity), direction, phase, length);
  return Math.min(length - 1, Math.floor(phase * length));
}

/** Checks all frames that a look can need, so that no item disappears in the middle of a movement. */
export function auditLoadout(
  catalog: WearablesCatalog,
  entity: Wearer,
  { allowUnreviewed = false }: { allowUnreviewed?: boolean } = {},
): LoadoutAudit {
  const [skin, pose, parts] = [rigIdentity(entity), rigPose(entity), selectionsFor(entity)];
  const actions = ['idle', 'walk', 'attack', ...(entity.equipmentVisuals?.weapon?.pose === 'pistol' ? ['reload'] : [])];
  const clips = own(catalog.skins, skin)?.clips ?? {};
  const missing: string[] = [];
  // Idle clips may have any length above zero, the other actions need 4 or 8 frames. The duration
  // must be positive because `rigPlayback` divides by it.
  for (const action of actions)
    for (const direction of RIG_DIRECTIONS) {
      const clip = own(clips, `${pose}/${action}/${direction}`);
      const length = clip?.frames?.length;
      if (!clip || !length) missing.push(`${action}/${direction}`);
      else if (!(clip.duration > 0) || (action !== 'idle' && length !== 4 && length !== 8))
        missing.push(`timing:${action}/${direction}`);
      else
        for (let frame = 0; frame < length; frame++) {
          const found = resolveRigFrame(catalog, { skin, pose, action, direction, frame, parts, allowUnreviewed });
          if (!found.ready) missing.push(`${action}/${direction}/${frame}: ${found.missing.join()}`);
        }
    }
  return { ready: !missing.length, missing, skin, pose, parts };
}
