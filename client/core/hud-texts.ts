import { MEAL_MS } from '../../shared/body/food-menu.ts';
import { TOWN } from '../../shared/body/town.ts';
import { fatigueDebuff, fatiguePercentLabel } from '../../shared/body/fatigue.ts';
import { SAMURAI } from '../../shared/dungeon/samurai-dungeon.ts';
import { thaiDate } from '../../shared/economy/thai-day.ts';
import { formatWeight, inventorySlots } from '../../shared/items/inventory.ts';
import { RULES } from '../../shared/items/rules.ts';
import { asWritten } from '../../shared/kit/as-written.ts';
import { twoDigits } from '../../shared/kit/numbers.ts';
import { trainingExercise } from '../../shared/town/training.ts';
import type { EnemyActor, PlayerActor } from '../../shared/types/actors.ts';
import type { SelfState } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { Drop } from '../../shared/types/actors.ts';
import type { WorldObject } from '../../shared/types/world.ts';
import { areaAt, distance, isSafePosition, MAPS, ZONES } from '../../shared/world/world.ts';
import { isAtHand } from '../kit/drawing/focus.ts';
import { awaitPause } from '../kit/pressing/held-keys.ts';
import { readPreference, removePreference, writePreference } from '../kit/local-preferences.ts';
import { writeAttribute } from '../kit/drawing/write.ts';
import { figure } from '../language/numbers.ts';
import { shownTime } from '../renderer/server-time.ts';
import type { CharacterView } from '../renderer/surface.ts';
import type { Game } from './game.ts';
import { hpLine, hungerLabel, percent } from './vitals.ts';

/** Every text of the fixed HUD, written from each snapshot. */

const ARRIVAL = 2_400;
const LEVEL_RANGE = /(?:เมืองเริ่มต้น\s*)?(?:Lv\.|(?:PvE\s*)?ระดับ)\s*\d+\s*[–-]\s*\d+\s*·?\s*/g;

type Area = ReturnType<typeof areaAt>;

/** The map's name and zone at the player's position: a camp inside a wild map is safe. */
export function zoneOf(self: SelfState): Area {
  const area = areaAt(self.mapId);
  return isSafePosition(self) ? { ...area, ...ZONES.safe, zone: 'safe' } : area;
}

const mapNumber = (mapId: string): number => Object.keys(MAPS).indexOf(mapId) + 1;

const TIER_LABELS = {
  diamond: 'DIAMOND SUPPORTER',
  premium: 'PREMIUM SURVIVOR',
  creator: 'CONTENT CREATOR',
  survivor: 'SURVIVOR',
} as const;

function tierOf(self: SelfState): keyof typeof TIER_LABELS {
  if (self.supporterName === true) return 'diamond';
  if (self.premiumName === true) return 'premium';
  if (self.creatorTitle && self.creatorTitle !== 'Diamond Supporter') return 'creator';
  if (self.supporter) return 'diamond';
  if (self.premium) return 'premium';
  return self.creator?.owned ? 'creator' : 'survivor';
}

export function writePlayerCard({ hud }: Game, state: StateSnapshot): void {
  const { self } = state;
  hud.text('#player-name', self.name);
  hud.toggle('#player-name', 'premium-name', self.premiumName || self.supporterName);
  hud.toggle('#game-shell', 'supporter-active', self.supporterName);
  const tier = tierOf(self);
  const card = hud.element('#player-card')!;
  if (card.dataset.tier !== tier) card.dataset.tier = tier;
  hud.text('.player-tier', TIER_LABELS[tier]);
  hud.css('#player-card', '--banner', self.banner?.color || '#73835b');

  hud.text('#hp-value', hpLine(self));
  hud.style('#hp-bar', 'width', percent(self.hp, self.maxHp));
  hud.text('#hud-weight-value', `${formatWeight(self.weight ?? 0)} / ${formatWeight(self.maxWeight ?? 0)}`);
  hud.toggle('#hud-weight-value', 'overweight', (self.weight ?? 0) > (self.maxWeight ?? 0));
  hud.text('#hunger-value', hungerLabel(self.hunger));
  hud.toggle('#hunger-value', 'starving', self.starving);
  hud.text('#fatigue-value', fatiguePercentLabel(self.fatigue ?? 0));
  hud.text('#infection-value', `${figure(self.infection)}%`);

  const unwell = self.starving || !!fatigueDebuff(self.fatigue ?? 0);
  hud.text('.status-label', unwell ? '● มีสภาพผิดปกติ' : '● ยังมีลมหายใจ');
  writeAttribute(hud.element('.status-label')!, 'title', unwell ? 'ดูรายละเอียดดีบัพที่ไอคอนริมจอ' : '');

  hud.text('#combat-level', `Lv. ${self.level}`);
  hud.text('#player-count', `${state.online ?? 0} ออนไลน์ · ${state.mapOnline ?? 0} ในแผนที่นี้`);
  hud.text(
    '#xp-label',
    self.nextXp
      ? `EXP ${figure(Math.floor(self.xp ?? 0))} / ${figure(self.nextXp)}`
      : `Lv. ${TOWN.maxLevel} · เลเวลสูงสุด`,
  );
  hud.style('#xp-bar', 'width', self.nextXp ? percent(self.xp ?? 0, self.nextXp) : '100%');
  hud.text('#bag-count', twoDigits(inventorySlots(self.inventory)));
}

export const describeZone = ({ description }: Pick<Area, 'description'>): string =>
  description.replace(LEVEL_RANGE, '');

export function writeZone({ hud }: Game, self: SelfState, zone: Area): void {
  hud.text('#minimap-title', zone.label);
  hud.text('#map-number', twoDigits(mapNumber(self.mapId)));
  hud.text('#zone-name', zone.label);
  const safeCamp = self.mapId === 'khlongtoei' && isSafePosition(self);
  hud.text('#zone-tag', safeCamp ? 'SAFE ZONE' : zone.zone === 'safe' ? 'MAP' : 'MAP · มีมอนสเตอร์');
  hud.style('#zone-tag', 'color', zone.color);
  hud.text('#zone-description', describeZone(zone));
}

export function writeClock({ hud }: Game): void {
  const now = thaiDate(Date.now());
  const time = `${twoDigits(now.getUTCHours())}:${twoDigits(now.getUTCMinutes())}`;
  hud.text('.live-clock', time);
  hud.text('#coordinates', time);
}

let arrivalTimer: ReturnType<typeof setTimeout> | undefined;

export function showArrival({ hud }: Game, self: SelfState, zone: Area): void {
  const banner = hud.element('#map-arrival')!;
  banner.querySelector('strong')!.textContent = zone.label;
  banner.querySelector('small')!.textContent =
    zone.tag === 'SAFE ZONE'
      ? 'SAFE ZONE · ไม่มีซอมบี้'
      : `${zone.tag} · แผนที่ ${mapNumber(self.mapId)} / ${Object.keys(MAPS).length}`;
  banner.classList.remove('hidden');
  clearTimeout(arrivalTimer);
  arrivalTimer = setTimeout(() => banner.classList.add('hidden'), ARRIVAL);
}

const currentTarget = ({ self, enemies, players }: StateSnapshot): EnemyActor | PlayerActor | undefined =>
  self.target
    ? (enemies.find(({ id }) => id === self.target) ?? players.find(({ id }) => id === self.target))
    : undefined;

/** The target as drawn at the moment: its health drops when the blow lands, and it stays until it falls. */
function shownTarget({ renderer }: Game, state: StateSnapshot): CharacterView | undefined {
  const now = shownTime(renderer);
  const falling = renderer.avatar?.doomed?.(now).find(({ entity }) => entity.struckDown?.targeted);
  const target = currentTarget(state) ?? falling?.entity;
  return target && { ...target, hp: renderer.blows.healthOf(target, now) };
}

const targetType = (kind: unknown): string => (kind === 'boss' ? 'กลายพันธุ์จากผู้รอดชีวิต' : kind ? 'ผู้ติดเชื้อ' : 'ผู้รอดชีวิต');

export const targetLine = ({ name, level }: { name?: string; level?: number }): string => `${name} · Lv. ${level}`;

export function writeTarget(game: Game, state: StateSnapshot): void {
  const { hud } = game;
  const { self, time } = state;
  const target = shownTarget(game, state);
  const player = !!target && !target.kind && target.id !== self.id;
  hud.toggle('#target-card', 'hidden', !target);
  hud.toggle('#target-card', 'monster-target', target?.kind);
  hud.toggle('#target-trade', 'hidden', !player);
  hud.toggle('#target-equipment', 'hidden', !player);
  if (target) {
    // Players are called by their names in every language, monsters are not.
    hud.element('#target-name')!.toggleAttribute('data-player-name', player);
    hud.text('#target-name', targetLine(target));
    hud.text('#target-type', targetType(target.kind));
    hud.text('#target-hp-value', hpLine(target));
    hud.style('#target-hp-bar', 'width', percent(target.hp ?? 0, target.maxHp ?? 0));
  }
  hud.text(
    '#attack-button small',
    !target
      ? 'เลือกศัตรูใกล้สุด'
      : distance(self, target) > (self.attackRange ?? RULES.attackRange)
        ? 'เดินเข้าไปโจมตี'
        : 'ระยะประชิด',
  );
  const readyAt = self.attackReadyAt ?? (self.lastAttack ?? 0) + (self.attackCooldown || RULES.attackCooldown);
  const span = self.lastAttackCooldown ?? self.attackCooldown ?? RULES.attackCooldown;
  hud.style('.attack-cooldown', 'width', percent(readyAt - time, span));
}

export function writeProgress({ hud }: Game, { self, time }: StateSnapshot): void {
  const { restaurantMeal: meal, training } = self;
  const eating = meal?.phase === 'eating';
  hud.toggle('#meal-progress', 'hidden', !meal);
  if (meal) {
    const left = eating ? Math.max(0, (meal.until ?? 0) - time) : MEAL_MS;
    hud.text('#meal-progress .meal-status', eating ? 'กำลังกิน' : 'กำลังเดินไปนั่งกิน');
    hud.text('#meal-progress strong', eating ? `${Math.ceil(left / 1000)}s` : '');
    hud.style('#meal-progress .bar span', 'width', eating ? percent(MEAL_MS - left, MEAL_MS) : '0%');
  }
  hud.toggle('#training-progress', 'hidden', !training);
  if (training) {
    const exercising = training.phase === 'exercising';
    const span = RULES.trainingDuration;
    const left = exercising ? Math.max(0, (training.until ?? 0) - time) : span;
    const { label } = trainingExercise(training.exercise);
    const round = training.continuous ? `ต่อเนื่อง รอบที่ ${(training.cycles ?? 0) + 1}` : 'รับบัฟเมื่อฝึกครบ';
    hud.text('#training-progress .training-status', exercising ? `${label} · ${round}` : `กำลังเดินเข้าช่องฝึก · ${label}`);
    hud.text('#training-progress strong', exercising ? `${Math.ceil(left / 1000)}s` : '');
    hud.style('#training-progress .bar span', 'width', exercising ? percent(span - left, span) : '0%');
  }
}

/** The notice stays after the revival, and through a reload, until the player closes it. */
const death = { active: false, playerId: '', offered: false };

/** The preference that names who hasn't closed it. */
const DEATH_NOTICE = 'death-notice';

export function dismissDeath({ hud }: Game): void {
  death.active = false;
  removePreference(DEATH_NOTICE);
  hud.element('#death-overlay')!.classList.remove('transformed', 'deceased');
  hud.toggle('#death-overlay', 'hidden', true);
}

export function writeDeath({ hud }: Game, self: SelfState): void {
  const transformed = !!self.deathPosition?.transformed;
  const returns = self.id !== death.playerId;
  if (returns) {
    death.playerId = self.id;
    death.active = readPreference(DEATH_NOTICE) === self.id;
  }
  if (self.dead && !death.active) {
    death.active = true;
    writePreference(DEATH_NOTICE, self.id);
  }
  hud.toggle('#death-overlay', 'hidden', !death.active);
  hud.toggle('#death-overlay', 'transformed', death.active && transformed);
  hud.toggle('#death-overlay', 'deceased', death.active && !transformed);
  hud.toggle('#death-overlay', 'female', self.appearance?.gender === 'female');
  hud.toggle('#death-continue', 'hidden', self.dead);
  offerToRise(hud.element('#death-continue')!, death.active && !self.dead);
  hud.toggle('#death-wait', 'hidden', !self.dead);
  if (self.dead || returns) {
    hud.text('#death-eyebrow', transformed ? 'เชื้อครบ 100%' : 'สัญญาณชีพขาดหาย');
    hud.text('#death-title', transformed ? 'คุณกลายร่าง' : 'คุณตาย');
  }
  if (!death.active) return;
  hud.text('#death-detail', lossText(self));
  hud.text('#death-status', carriedUp(self));
}

/** Nobody returns to the rooms of the dungeon: who fell there finds their body up in the school. */
function carriedUp({ deathPosition }: SelfState): string {
  const { mapId, lostCoins, lostEquipment } = deathPosition ?? {};
  const lies = mapId === SAMURAI.lobby && (lostCoins || lostEquipment);
  return lies ? `ศพถูกนำขึ้นไปไว้ที่ ${areaAt(mapId).label}` : '';
}

/** Keys get the player up, but not the blows of the lost fight. The focus comes as soon as the button is seen. */
function offerToRise(button: HTMLElement, may: boolean): void {
  if (may && !death.offered && isAtHand(button)) {
    awaitPause(button);
    button.focus({ preventScroll: true });
  }
  death.offered = may && (death.offered || document.activeElement === button);
}

/** Tells what was lost and where it is now: on the body, or with the boss that the player has become. */
function lossText({ deathPosition }: SelfState): string {
  const { transformed: boss = false, bagRetained = false, lostCoins = 0, lostEquipment } = deathPosition ?? {};
  const pieces = Array.isArray(lostEquipment) ? lostEquipment.length : (lostEquipment ?? 0);
  if (bagRetained) {
    const worn = wornLoss(lostCoins > 0, pieces, boss);
    return worn ? `ของในสัมภาระยังอยู่ครบ · ${worn}` : 'ของในสัมภาระยังอยู่ครบ ไม่มีของตก';
  }
  if (pieces)
    return boss
      ? `ของในกระเป๋าและอุปกรณ์ที่สวม ${pieces} ชิ้นไปอยู่กับบอส กรุณาฆ่าบอสและเก็บของของคุณคืน`
      : `ของในกระเป๋าและอุปกรณ์ที่สวม ${pieces} ชิ้นตกอยู่ที่ศพ กลับไปเก็บก่อนหมดเวลา`;
  return boss ? 'ของในกระเป๋าไปอยู่กับบอส กรุณาฆ่าบอสและเก็บของของคุณคืน' : 'ของในกระเป๋าตกอยู่ที่ศพ กลับไปเก็บก่อนหมดเวลา';
}

function wornLoss(gold: boolean, pieces: number, boss: boolean): string {
  if (gold && pieces)
    return boss
      ? `ทองติดตัวและอุปกรณ์ที่สวม ${pieces} ชิ้นไปอยู่กับบอส ฆ่าบอสแล้วเก็บคืน`
      : `ทองติดตัวและอุปกรณ์ที่สวม ${pieces} ชิ้นตกอยู่ที่ศพ กลับไปเก็บก่อนหมดเวลา`;
  if (gold) return boss ? 'ทองติดตัวไปอยู่กับบอส ฆ่าบอสแล้วเก็บคืน' : 'ทองติดตัวตกอยู่ที่ศพ กลับไปเก็บก่อนหมดเวลา';
  if (!pieces) return '';
  return boss ? `อุปกรณ์ที่สวม ${pieces} ชิ้นไปอยู่กับบอส ฆ่าบอสแล้วเก็บคืน` : `อุปกรณ์ที่สวม ${pieces} ชิ้นตกอยู่ที่ศพ กลับไปเก็บก่อนหมดเวลา`;
}

export type Nearby = WorldObject | Drop;

const isLoot = (thing: Nearby): boolean =>
  'canLoot' in thing || 'items' in thing || thing.kind === 'loot' || thing.kind === 'corpse';

export function writeNearby({ hud, panel }: Game, thing: Nearby | undefined): void {
  const loot = !!thing && isLoot(thing);
  const action = loot ? '' : deedWith(thing as WorldObject | undefined);
  hud.toggle('#interaction-hint', 'hidden', !thing || panel !== 'world');
  // The button shows the first action only, and the danger; the tooltip shows everything.
  const deed = action.split(' / ')[0]!.replace(` · ${ZONES.safe.tag}`, '');
  // A body has its player's name.
  const label = thing?.kind === 'corpse' ? asWritten(thing.label) : thing?.label;
  hud.text('#nearby-button strong', !thing ? 'โต้ตอบ' : loot ? 'เก็บของ' : deed);
  hud.text('#nearby-button small', label ?? 'สิ่งที่อยู่ใกล้');
  if (!thing) return;
  const taking = (thing as Drop).canLoot ? 'แตะเพื่อเก็บ' : 'ยังติดสิทธิ์ผู้เล่นอื่น';
  hud.text('#interaction-hint', loot ? `${label} · ${taking}` : hintOf(thing as WorldObject));
}

export const hintOf = (thing: WorldObject): string => `${thing.label} · แตะเพื่อ${deedWith(thing)}`;

/** What the player can do with a thing. The practice dummy's `action` is only its name. */
function deedWith(thing?: WorldObject): string {
  if (thing?.kind === 'courage-dummy') return 'ต่อย';
  // A guard's `action` is what he is doing, not something that the player can do.
  return typeof thing?.action === 'string' && thing.action ? thing.action : 'คุย';
}
