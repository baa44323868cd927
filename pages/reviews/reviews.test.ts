/*
 * Pins down the helpers behind the review pages: the dojo dialogue player, the monster board, the
 * figure cutter and the clothing try-on. The first four tests call the helpers with real game
 * tables or a fixed address and check what comes back. The last one changes a single look step by
 * step, so its expectations depend on the calls above them and their order matters.
 */
import { expect, test } from 'vitest';
import { SETS } from '../../shared/crafting/crafting.ts';
import { DOJO_QUESTS } from '../../shared/story/dojo-quests.ts';
import type { EquipmentKind } from '../../shared/types/item.ts';
import { CLOTHING_CHOICES, CLOTHING_PRESETS, clothingName } from './clothing/sakura-clothing-review-catalog.ts';
import {
  PIECES,
  startTryingOn,
  togglePiece,
  visualsOf,
  wearOrdinary,
  wearOutfit,
  wearPreset,
} from './clothing/try-on.ts';
import { dialogueReviewPlayer } from './dojo-dialogue/review-player.ts';
import { dropsOf, ENTRIES, percent, strengthOf } from './monsters/enemies.ts';
import { cutOut } from './monsters/figure.ts';

test('a review player stands where the phase says', () => {
  // A quest that starts with collecting is needed because the checks below compare how full the
  // inventory is in each phase.
  const index = DOJO_QUESTS.findIndex(({ objectives }) => objectives[0]!.kind === 'collect');
  const { id, objectives } = DOJO_QUESTS[index]!;
  const player = (phase: Parameters<typeof dialogueReviewPlayer>[1]) => dialogueReviewPlayer(index, phase);
  expect(player('before').quest!.dojoStory![id]).toBeUndefined();
  expect(player('before').interaction).toEqual(player('accepted').interaction);
  // The ready player holds one inventory entry for each unit asked for, so totals of 3 and 2 would
  // give 5 entries.
  expect(player('ready').inventory).toHaveLength(objectives.reduce((sum, { total }) => sum + total, 0));
  expect(player('progress').inventory!.length).toBeLessThan(player('ready').inventory!.length);
  expect(player('completed').quest!.dojoStory![id]).toMatchObject({ completed: true });
});

test('the monster board shows the best chance of each thing', () => {
  const walker = ENTRIES.find(({ key }) => key === 'walker')!;
  const all = dropsOf(walker, walker.spots);
  expect(all.map(({ chance }) => chance)).toEqual(all.map(({ chance }) => chance).sort((a, b) => a - b));
  // The chance over all spots must not fall below the chance at one spot, or the board would
  // understate a drop.
  for (const spot of walker.spots)
    for (const { type, chance } of dropsOf(walker, [spot]))
      expect(all.find((drop) => drop.type === type)!.chance).toBeGreaterThanOrEqual(chance);
  // Equal bounds give a single number, while different ones are joined by an en dash.
  expect(strengthOf(walker, 3, 3)[0]).not.toContain('–');
  expect(strengthOf(walker, 3, 6)[0]).toMatch(/^\d+–\d+$/);
  expect([1, 0.0123456].map(percent)).toEqual(['100%', '1.2346%']);
});

test('a figure may stand between two pixels of its sheet', () => {
  const boss = String(cutOut('/boss.png#xywh=71,0,70,129&foot=106.5,126.25'));
  // The foot lies 106.5 − 71 = 35.5 across and 126.25 down inside the cutout, so this position
  // puts it at exactly 100, 186.
  expect(boss).toContain('x="64.5" y="59.75" width="70" height="129"');
  expect(boss).toContain('href="/boss.png"');
});

test('every set but one can be tried on over the basic clothes', () => {
  const sets = Object.keys(SETS).filter((id) => id !== 'sakura');
  expect(Object.keys(CLOTHING_PRESETS)).toEqual(['basic', ...sets, 'work', 'field']);
  for (const { gear } of Object.values(CLOTHING_PRESETS))
    for (const [slot, id] of Object.entries(gear)) expect(CLOTHING_CHOICES[slot]).toContain(id);
  for (const id of Object.values(CLOTHING_CHOICES).flat()) expect(clothingName(id)).toMatch(/[ก-๛]/);
  // Plain objects inherit a member called constructor, so the lookup has to fall back to the id
  // instead of returning that function.
  expect(clothingName('constructor')).toBe('constructor');
});

test('one thing is tried on in each slot', () => {
  const look = startTryingOn();
  const worn = (slot: EquipmentKind): string | undefined => visualsOf(look, 'crowbar')[slot]?.type;
  togglePiece(look, 'sakuraHead');
  expect([worn('head'), worn('armor'), worn('weapon')]).toEqual(['sakuraHead', 'tapedRaincoat', 'crowbar']);
  wearOrdinary(look, 'head', 'bloodMask');
  expect([worn('head'), look.pieces.size]).toEqual(['bloodMask', 0]);
  wearOutfit(look, 'mixed');
  // The mixed outfit leaves out three pieces, and the ordinary trousers show where the set's own
  // are missing.
  expect([worn('head'), worn('pants'), look.pieces.size]).toEqual(['sakuraHead', 'hunterTrousers', PIECES.length - 3]);

  wearOutfit(look, 'ordinary-helmet');
  wearPreset(look, 'work');
  // A preset changes the clothes underneath but keeps the outfit, so the head still shows the
  // set's piece.
  expect([look.outfit, worn('head'), worn('armor')]).toEqual(['ordinary-helmet', 'sakuraHead', 'restoredArmor']);
  wearOrdinary(look, 'head', '');
  expect([look.outfit, look.preset, worn('head')]).toEqual(['ordinary', 'custom', undefined]);
});
