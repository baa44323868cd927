import type { Direction } from '../../renderer/directions.ts';
import type { WearableClip, WearableFrame, WearableSkin, WearablesCatalog } from './catalog.ts';

/**
 * The Khom club is swung like a crowbar: its art adds only the club and the fingers around it to the crowbar's frames.
 * Attacks to the left are mirrored ones to the right, so that club, hand and sleeve fit together.
 */

export const KHOM = 'khomFaek';

type HoldFrame = Pick<WearableFrame, 'id' | 'body' | 'sockets' | 'parts'>;

export interface KhomHoldCatalog {
  reviewed: boolean;
  fileHashes: Record<string, string>;
  skins: Record<string, { clips: Record<string, HoldFrame[]> }>;
}

const MIRRORED: readonly (readonly [left: Direction, right: Direction])[] = [
  ['north-west', 'north-east'],
  ['west', 'east'],
  ['south-west', 'south-east'],
];

export const crowbarKey = (key: string): string => key.replace(`${KHOM}/`, 'crowbar/');

function mergeClip(crowbar: WearableClip | undefined, held: readonly HoldFrame[]): WearableClip | undefined {
  const fits = (frame: WearableFrame, i: number): boolean => frame.id === held[i]!.id && frame.body === held[i]!.body;
  if (crowbar?.frames.length !== held.length || !crowbar.frames.every(fits)) return undefined;
  const frames = crowbar.frames.map((frame, i) => {
    const { crowbar: replaced, ...parts } = frame.parts;
    return { ...frame, sockets: held[i]!.sockets, parts: { ...parts, ...held[i]!.parts } };
  });
  return { ...crowbar, frames };
}

function mirror(frame: WearableFrame, left: Direction, width: number): WearableFrame {
  const id = `${frame.id}/khom-mirror-${left}`;
  const parts = Object.entries(frame.parts).map(([name, part]) => [name, { ...part, frameId: id }]);
  const [x, y] = frame.pivot;
  return { ...frame, id, parts: Object.fromEntries(parts), pivot: [width - x, y], mirrorX: true };
}

function mergeSkin(skin: WearableSkin, clips: Record<string, HoldFrame[]>): void {
  const merged: Record<string, WearableClip> = {};
  for (const [key, held] of Object.entries(clips)) {
    const clip = mergeClip(skin.clips[crowbarKey(key)], held);
    if (!clip) return;
    merged[key] = clip;
  }
  for (const [left, right] of MIRRORED) {
    const clip = merged[`${KHOM}/attack/${right}`];
    if (!clip) throw new Error(`Khom strike missing: ${right}`);
    const frames = clip.frames.map((frame) => mirror(frame, left, skin.canvas[0]));
    merged[`${KHOM}/attack/${left}`] = { ...clip, frames };
  }
  Object.assign(skin.clips, merged);
}

/** Adds the club to the skins whose crowbar frames it was drawn on; others stay as they are. */
export function mergeKhomHold(catalog: WearablesCatalog, { skins, fileHashes }: KhomHoldCatalog): void {
  for (const [id, { clips }] of Object.entries(skins)) {
    const skin = catalog.skins[id];
    if (!skin) throw new Error(`Khom body missing: ${id}`);
    mergeSkin(skin, clips);
  }
  Object.assign(catalog.fileHashes, fileHashes);
}
