/*
 * Leads the players' shared repair of the crane through its phases, from `secure` to the open road
 * and its closing. One state object on the city holds everything; donations, shifts and kills
 * change it through `progress`. In each tick `liveCampaign` handles shifts or attackers, then asks
 * whether the phase is over, and `enterPhase` prepares and announces the next. After `closed` it
 * rests until `startCampaign` is called. Games without a shared road have no campaign, so callers
 * must expect undefined from `campaignOf`.
 */
import { DAY_MS } from '../../../shared/economy/thai-day.ts';
import {
  CRANE_CAMPAIGN,
  type CraneCampaignState,
  type CraneCampaignView,
  type CranePhase,
  cranePhaseReady,
  cranePublicView,
  newCraneCampaign,
} from '../../../shared/districts/expansion-community.ts';
import { EXPANSION_ENTRY } from '../../../shared/districts/expansion-route-gate.ts';
import { zombieStats } from '../../../shared/enemies/zombies.ts';
import { distance, nearestOpen } from '../../../shared/world/world.ts';
import { isAwake, livelyPlaces, newId, type Enemy, type Game, type Place, type Player } from '../game.ts';
import { enemy } from '../fighting/population.ts';
import { tell } from '../tell.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** The repair of the port's crane, by all players together. */

const { securePoints, workMs, waveSize, liftMs, openMs, closeMs } = CRANE_CAMPAIGN;
const PORT = EXPANSION_ENTRY.from;
const NOTICE_MS = 15_000;
/** Tiles around the mechanic within which players can work. */
const WORKSHOP = 4;
/** Enemies in the yard at once; of the whole wave it would be too narrow for all. */
const IN_THE_YARD = 12;
/**
 * Pause between two squads in the defence.
 */
const SQUAD_MS = 8000;
/**
 * How long a raider stays at most if nobody kills it and the defence goes on.
 */
const RAID_MS = 30 * 60_000;
/** How long a place at the crane is kept for somebody whose page is gone; others want to help, too. */
const PLACE_KEPT_MS = 2 * 60_000;

/** The campaign, or undefined if each player opens the road alone. */
export const campaignOf = ({ city, sharedRoad }: Game): CraneCampaignState | undefined =>
  sharedRoad ? (city.craneCampaign ??= newCraneCampaign()) : undefined;

function announce(game: Game, campaign: CraneCampaignState, text: string, kind = 'info'): void {
  const createdAt = game.clock();
  const notice = { id: newId(game), kind, text, createdAt, expiresAt: createdAt + NOTICE_MS };
  // Old notices are removed only here, when a new one arrives, so readers can still find expired
  // ones in the list.
  campaign.notices = [...campaign.notices.filter(({ expiresAt }) => expiresAt > createdAt), notice];
}

/**
 * `closed` has no text, so that phase begins without a notice.
 */
const NEWS: Partial<Record<CranePhase, string>> = {
  secure: 'ยามเดชขอแรงทุกคน: เคลียร์ผู้ติดเชื้อที่ท่าเรือ เปิดทางให้ช่างซ่อมเครน',
  supplies: 'ลานท่าเรือปลอดภัยแล้ว · ส่งวัสดุให้ช่างพราวได้เลย',
  repair: 'วัสดุครบแล้ว · มาช่วยช่างพราวซ่อมเครนที่ท่าเรือ',
  defend: 'เสียงเครนเรียกฝูงผู้ติดเชื้อเข้าท่าเรือ · ช่วยกันป้องกันลานด่วน!',
  lifting: `ฝูงที่เหลือล่าถอยแล้ว · เครนเริ่มยกตู้ อีก ${liftMs / 60_000} นาทีถนนจะเปิด`,
  open: `ถนนสู่ลานคลองสานเปิดแล้ว ${openMs / DAY_MS} วัน · ต่อสู้ Lv.${CRANE_CAMPAIGN.minimumEntryLevel} ขึ้นไปเดินทางได้`,
  closing: 'เครนกำลังวางตู้ปิดถนน · ผู้ที่อยู่ในเมืองใหม่ยังเดินทางกลับได้',
};

function enterPhase(game: Game, campaign: CraneCampaignState, phase: CranePhase): void {
  const now = game.time;
  // This and the thanks to the workers belong to the phase that ends, so both must run before
  // `assign` overwrites `phase` and empties `workers`.
  if (campaign.phase === 'defend') sendRaidersAway(game);
  for (const id of Object.keys(campaign.workers)) tellWorker(game, id, 'ซ่อมเครนเสร็จแล้ว ขอบคุณที่มาช่วย!', 'good');
  assign(campaign, { phase, workers: {}, revision: campaign.revision + 1 });
  if (phase === 'secure') campaign.startedAt = now;
  // The first squad is due at once, but comes with the next tick, since `storm` has its turn
  // before the phase changes.
  if (phase === 'defend') assign(campaign, { waves: 1, nextWaveAt: now, defenseWaveIds: [] });
  if (phase === 'lifting') campaign.liftStartedAt = now;
  if (phase === 'open') assign(campaign, { openedAt: now, closesAt: now + openMs });
  if (phase === 'closing') campaign.closeStartedAt = now;
  if (phase === 'closed') campaign.closedAt = now;
  const news = NEWS[phase];
  if (news) announce(game, campaign, news, phase === 'defend' ? 'warning' : 'info');
}

/** Starts the campaign, or starts it again after the road has closed. */
export function startCampaign(game: Game): void {
  const { phase, revision } = campaignOf(game)!;
  // Does nothing while a campaign is under way, so a second call can't throw away its progress.
  if (phase !== 'waiting' && phase !== 'closed') return;
  // Everything starts afresh except `revision`, which goes on rising from one campaign to the
  // next.
  game.city.craneCampaign = { ...newCraneCampaign(), revision };
  // The campaign is fetched again because the line above put a new object in its place.
  enterPhase(game, campaignOf(game)!, 'secure');
}

const NEXT: Partial<Record<CranePhase, CranePhase>> = {
  secure: 'supplies',
  supplies: 'repair',
  repair: 'defend',
  defend: 'lifting',
  lifting: 'open',
  open: 'closing',
  closing: 'closed',
};

function isOver(campaign: CraneCampaignState, now: number): boolean {
  // Lifting, the open road and closing end by the clock; the other phases end by what the players
  // have achieved. Without `closesAt` an open road stays open.
  const { phase, liftStartedAt = 0, closesAt = Infinity, closeStartedAt = 0 } = campaign;
  if (phase === 'lifting') return now >= liftStartedAt + liftMs;
  if (phase === 'open') return now >= closesAt;
  if (phase === 'closing') return now >= closeStartedAt + closeMs;
  return cranePhaseReady(campaign);
}

export function liveCampaign(game: Game, ms: number): void {
  const campaign = campaignOf(game);
  if (!campaign) return;
  // Shifts are settled before the check below, so the phase can end in the same tick as the last
  // shift it needs.
  if (campaign.phase === 'repair') finishShifts(game, campaign, ms);
  if (campaign.phase === 'defend') storm(game, campaign);
  // `NEXT` has no entry for `waiting` and `closed`, so `isOver` has to be false in them; only
  // `startCampaign` leads on from there.
  if (isOver(campaign, game.time)) enterPhase(game, campaign, NEXT[campaign.phase]!);
}

function progress(campaign: CraneCampaignState, change: Partial<CraneCampaignState>): void {
  // Changes the object in place and raises `revision`. The moved times in `finishShifts` and
  // `storm` bypass this and leave `revision` as it is.
  assign(campaign, change, { revision: campaign.revision + 1 });
}

export function donate(campaign: CraneCampaignState, type: string, count: number): void {
  progress(campaign, { donated: { ...campaign.donated, [type]: (campaign.donated[type] ?? 0) + count } });
}

const atCrane = ({ self }: Player): boolean =>
  self.mapId === PORT && !self.dead && distance(self, EXPANSION_ENTRY.engineerAt) <= WORKSHOP;

export function beginShift(game: Game, campaign: CraneCampaignState, player: Player): boolean {
  if (!atCrane(player)) return false;
  // Shifts are kept by player, so beginning again restarts the player's own shift instead of
  // adding a second.
  progress(campaign, { workers: { ...campaign.workers, [player.id]: game.clock() + workMs } });
  return true;
}

function tellWorker(game: Game, id: string, text: string, kind: 'good' | 'danger'): void {
  const player = game.everybody[id];
  if (player) tell(game, player, text, kind);
}

/** Ends shifts that are done or lost. They stand still while the worker's page is gone, as everything of theirs does. */
function finishShifts(game: Game, campaign: CraneCampaignState, ms: number): void {
  // `Object.entries` makes a list of its own, so `campaign.workers` can be replaced within the
  // loop.
  for (const [id, until] of Object.entries(campaign.workers)) {
    const player = game.players.get(id);
    const away = !player || !isAwake(player);
    const loss = away ? whyGivenAway(game, id) : whyLost(player);
    if (!loss && away) {
      // Moves the end along by the length of the tick, so the time left stays the same: a shift
      // with 5 seconds to go still has 5 when the page returns.
      campaign.workers[id] = until + ms;
      continue;
    }
    if (!loss && game.time < until) continue;
    const { [id]: _, ...workers } = campaign.workers;
    // A lost shift frees the place but adds no work; a finished one adds 1.
    progress(campaign, { workers, work: campaign.work + (loss ? 0 : 1) });
    tellWorker(game, id, loss ?? 'ซ่อมเครนครบหนึ่งรอบแล้ว ขอบคุณ!', loss ? 'danger' : 'good');
  }
}

function whyLost(player: Player): string | undefined {
  // Must come first: the dead fail `atCrane` too, and would be told that they had walked away.
  if (player.self.dead) return 'คุณล้มลง รอบซ่อมเครนนี้ถูกยกเลิก';
  return atCrane(player) ? undefined : 'เดินออกจากเครน รอบซ่อมนี้ถูกยกเลิก';
}

function whyGivenAway({ everybody, time }: Game, id: string): string | undefined {
  // Somebody whose absence has no known start counts as just gone and keeps the place. From
  // exactly two minutes on it is lost.
  if (time - (everybody[id]?.awaySince ?? time) < PLACE_KEPT_MS) return undefined;
  return `คุณหายไปเกิน ${PLACE_KEPT_MS / 60_000} นาที รอบซ่อมเครนถูกยกเลิก`;
}

const YARD = { x: 12, y: 29 };

/** Sends the next enemies of the wave wherever players defend the yard, until all have been killed. */
function storm(game: Game, campaign: CraneCampaignState): void {
  if (game.time < (campaign.nextWaveAt ?? 0)) return;
  campaign.nextWaveAt = game.time + SQUAD_MS;
  // Never allows more than the wave still lacks: with 5 kills to go, at most 5 stand in a yard,
  // though 12 would have room.
  const most = Math.min(IN_THE_YARD, waveSize - campaign.defend);
  for (const place of livelyPlaces(game).filter(({ mapId }) => mapId === PORT)) {
    const standing = place.enemies.filter(({ body }) => body.expansionCommunityWave && body.hp > 0).length;
    // Only fills up the gaps, so with 12 allowed and 9 standing 3 more come.
    for (let i = standing; i < most; i += 1) place.enemies.push(raider(game, place));
  }
}

function raider(game: Game, place: Place): Enemy {
  const angle = game.random() * 2 * Math.PI;
  // The absolute cosine puts raiders only on the side of larger x: x lies between 12 and 21, y
  // between 22 and 36. Half a turn gives x 21, just as no turn does.
  const away = { x: YARD.x + 9 * Math.abs(Math.cos(angle)), y: YARD.y + 7 * Math.sin(angle) };
  const at = nearestOpen({ mapId: PORT, ...away }) ?? away;
  const made = enemy(newId(game), zombieStats('worker', 9), 'worker', place, at, { expansionCommunityWave: true });
  // Raiders don't come back by themselves; `storm` replaces the fallen as long as the wave needs
  // more.
  return assign(made, { respawnMs: Infinity, leavesAt: game.time + RAID_MS });
}

/** Whoever is left of the wave leaves with it, on every channel. */
function sendRaidersAway({ places, time }: Game): void {
  for (const { enemies } of places.values())
    for (const foe of enemies) if (foe.body.expansionCommunityWave) foe.leavesAt = time;
}

/** Counts a kill at the port: first by the enemy's level, in the defence by number. */
export function creditCampaign(game: Game, { body }: Enemy): void {
  const campaign = campaignOf(game);
  if (!campaign || body.mapId !== PORT) return;
  const { phase, secure, defenseWaveIds = [] } = campaign;
  // A kill of level 3 adds 3 points, and the sum stops at `securePoints`.
  if (phase === 'secure') progress(campaign, { secure: Math.min(securePoints, secure + body.level) });
  if (phase !== 'defend' || !body.expansionCommunityWave) return;
  // `defend` is set from the length of this list, so the two agree. Enemies that don't belong to
  // the wave were left out above.
  const fallen = [...defenseWaveIds, body.id];
  progress(campaign, { defenseWaveIds: fallen, defend: fallen.length });
}

const MOVING: ReadonlySet<CranePhase> = new Set(['lifting', 'closing']);
const COARSE_MS = 10_000;

/** The campaign as pages see it. Its clock is exact only while the crane moves, so that the view rarely changes. */
export function campaignView(game: Game, { id }: Player): CraneCampaignView | undefined {
  const campaign = campaignOf(game);
  if (!campaign) return undefined;
  // Rounds down to full ten seconds, so 123,456 becomes 120,000 and the time stays equal until
  // 130,000.
  const now = MOVING.has(campaign.phase) ? game.time : game.time - (game.time % COARSE_MS);
  return { ...cranePublicView(campaign, now)!, workUntil: campaign.workers[id] };
}
