/*
 * Checks the survey journal from visit to completed page, then the phase rules and the public view
 * of the crane campaign. The journal tests share a harness that visits the district first, because
 * kills are credited only once a visit has created the record. The campaign tests change single
 * fields of a new campaign and look at the result, so each case shows what one field contributes.
 */
import { expect, test } from 'vitest';
import { cranePhaseReady, cranePublicView, newCraneCampaign } from './expansion-community.ts';
import { creditExpansionJourney, expansionJourneyQuests, visitExpansionJourney } from './expansion-journey.ts';
import type { JourneyEnemy, Traveller } from './expansion-journey.ts';

/**
 * The clock stands still at 1000 and messages collect in `told`. By default a kill deals 50 damage
 * to an enemy with 100 health at a share of 0.1, well over the 10 that are needed.
 */
function journey(mapId: string) {
  const told: string[] = [];
  const game = { now: () => 1000, tell: (_: unknown, text: string) => told.push(text) };
  const player: Traveller = { mapId };
  visitExpansionJourney(game, player, mapId);
  return {
    told,
    player,
    kill: (times: number, enemy: JourneyEnemy = {}, damage = 50) => {
      for (let i = 0; i < times; i++)
        creditExpansionJourney(game, player, { mapId, maxHp: 100, ...enemy }, damage, 0.1);
    },
    page: () => expansionJourneyQuests(player)[0],
  };
}

test('a page takes ten kills and the boss', () => {
  const { told, player, kill, page } = journey('latkrabang');
  expect(told).toHaveLength(2);
  kill(3, { adminSpawn: true });
  // Nine damage is just under the threshold of 100 * 0.1 = 10, so none of these kills count.
  kill(3, {}, 9);
  kill(3, { mapId: 'bangkhen' });
  expect(page()!.objectives.map(({ current }) => current)).toEqual([0, 0]);
  kill(12);
  expect(page()).toMatchObject({ status: 'active', stepsDone: 1, objectives: [{ current: 10 }, { current: 0 }] });
  // A second visit must not reset the record: with the kills back at 0, the boss kill below could
  // not complete the page.
  visitExpansionJourney({ now: () => 2000, tell: () => undefined }, player, 'latkrabang');
  kill(1, { bossId: 'freightKing' });
  expect(page()).toMatchObject({ status: 'completed', stepsDone: 2 });
  expect(told).toHaveLength(3);
});

test('the last district asks for twenty kills and no boss, the city for nothing', () => {
  const community = journey('bangkoknoi');
  community.kill(20);
  expect(community.page()).toMatchObject({ completed: true, objectives: [{ total: 20 }] });
  expect(journey('bangphlat-haven').player.quest).toBeUndefined();
  expect(expansionJourneyQuests(community.player, false)).toEqual([]);
});

test('a phase of the crane campaign ends with all of its work', () => {
  const campaign = newCraneCampaign();
  const ready = (change: Partial<typeof campaign>) => cranePhaseReady({ ...campaign, ...change });
  const materials = { scrap: 5000, rope: 800, cloth: 1200, alcohol: 350, food: 400 };
  const wave = Array.from({ length: 100 }, (_, i) => `w${i}`);
  expect([
    ready({}),
    ready({ phase: 'secure', secure: 1799 }),
    ready({ phase: 'secure', secure: 1800 }),
    ready({ phase: 'supplies', donated: { scrap: 5000 } }),
    ready({ phase: 'supplies', donated: materials }),
    ready({ phase: 'defend', waves: 1 }),
    ready({ phase: 'defend', waves: 1, defenseWaveIds: wave }),
    ready({ phase: 'open', work: 10 }),
  ]).toEqual([false, false, true, false, true, false, true, false]);
});

test('players see the count of workers and the last notice that still holds', () => {
  const campaign = newCraneCampaign();
  campaign.workers = { a: 1, b: 1, c: 1 };
  const notice = (id: string, expiresAt: number) => ({ id, kind: 'warning', text: id, createdAt: 0, expiresAt });
  // At time 200 the later notice has already run out at 100, so the view goes back to the one that
  // holds until 500. At 600 neither is left.
  campaign.notices = [notice('first', 500), notice('second', 100)];
  const view = cranePublicView(campaign, 200)!;
  campaign.donated.scrap = 5;
  expect(view).toMatchObject({ workers: 3, notice: { id: 'first' }, donated: {} });
  expect(cranePublicView(campaign, 600)!.notice).toBeUndefined();
  expect(cranePublicView(null, 0)).toBeUndefined();
});
