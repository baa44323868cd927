/*
 * Draws a portrait and a walking skin for each townsperson, then writes the collected skin records
 * under two catalogue names.
 */
import type { SkinRecord } from '../../../client/renderer/art-formats.ts';
import { family } from '../../kit/output.ts';
import { SOURCE } from '../../kit/record.ts';
import { SWORD_MASTER, TOWNSPEOPLE } from '../../people/cast/cast-town.ts';
import { dressed, type Dress } from '../../people/worn/dress.ts';
import { chat } from '../../people/pose.ts';
import { personSkin, portrait } from '../../people/cast/townsfolk.ts';

/**
 * Ids not listed here pass undefined as their age.
 */
const AGES: Record<string, number> = { 'npc-6': 15, 'npc-13': 16, 'npc-44': 14 };

/** Portraits that differ from the walking figure: in conversations, the sword master uses the sergeant's number. */
const SPEAKERS: Record<string, Dress> = { 'npc-27': SWORD_MASTER };

/** The fifty townspeople. */
export default family<SkinRecord>({
  parts: Object.keys(TOWNSPEOPLE),
  draw(id, out) {
    const dress = TOWNSPEOPLE[id]!;
    // SPEAKERS changes the portrait alone. The skin below gets the plain dress, so npc-27 walks in
    // its own clothes.
    out.picture(`full-skins-v4/${id}/source.png`, portrait(dressed(SPEAKERS[id] ?? dress)));
    return personSkin(out, `full-skins-v4/${id}.png`, id, dress, {
      age: AGES[id],
      gesture: { south: [8, chat], 'south-east': [8, chat] },
    });
  },
  bind(skins, out) {
    // Both files get the same content, so readers of either name see the same skins.
    for (const name of ['npc-catalog', 'game-npcs'])
      out.json(`full-skins-v4/${name}.json`, { productionApproved: true, source: SOURCE, skins });
  },
});
