import { sourcesByItem } from '../shared/encyclopedia/wiki/sources.ts';
import { ZOMBIES } from '../shared/enemies/zombies.ts';
import { LIVE_SPAWNS } from '../shared/world/world.ts';

const standing = new Set(LIVE_SPAWNS.map(({ kind }) => kind));

/** What has been made, pictures and all, but nobody can ever meet or get. */
export const OUT_OF_REACH: readonly string[] = [
  ...Object.keys(ZOMBIES)
    .filter((kind) => !standing.has(kind))
    .map((kind) => `${kind} stands nowhere: it has no slot in shared/world/assembly.ts`),
  ...Object.keys(sourcesByItem)
    .filter((type) => !sourcesByItem[type]!.length)
    .map((type) => `${type} can't be had anywhere, as far as shared/encyclopedia/wiki/sources.ts knows`),
];
