import { BANGPHLAT_NPCS } from '../../../shared/districts/expansion-bangphlat-layout.ts';
import { EXPANSION_SCENE_ART } from './expansion-scene-art.ts';

interface Portrait {
  path: string;
  sha256: string;
}

/** Portraits of the people in Bang Phlat by NPC id, for panels. */
export const EXPANSION_CITY_NPC_ART: Readonly<Record<string, Portrait>> = Object.freeze(
  Object.fromEntries(
    BANGPHLAT_NPCS.map(({ id }) => {
      const { path, sha256 } = EXPANSION_SCENE_ART[`expansion.npc.${id}`]!;
      return [id, Object.freeze({ path, sha256 })];
    }),
  ),
);
