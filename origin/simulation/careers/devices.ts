import { SURVIVOR_ROLE_RULES, type EffectOn } from '../../../shared/careers/survivor-builds.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { own } from '../../../shared/kit/own.ts';
import type { RoleDeviceView } from '../../../shared/types/careers.ts';
import { distance } from '../../../shared/world/world.ts';
import { distract } from '../fighting/enemies.ts';
import { isAlive } from '../fighting/fight.ts';
import { livelyPlaces, stoodStill, type Enemy, type Game, type Place, type Player } from '../game.ts';
import { postpone } from '../postpone.ts';
import { treat } from './care.ts';
import { careerOf } from './career.ts';
import { enemyPace, mechanicOf, ordinary, weaken } from './effects.ts';
import { practise } from './practice.ts';
import type { RoleDevice } from './record.ts';

const PULSE_MS = 1000;
/** How long a lured or blinded enemy ignores everything else. */
const DISTRACTED_MS = 300;
const AT_HAND = 1.3;
const BLOW_MS = 1500;
/** What a blow takes from a decoy, whoever strikes: it lasts for its whole time, as promised. */
const WEAR = 1;

interface Scene {
  game: Game;
  place: Place;
}

type Work = (scene: Scene, device: RoleDevice) => void;

const enemiesIn = ({ place }: Scene, device: RoleDevice, radius = device.radius): Enemy[] =>
  place.enemies.filter((enemy) => isAlive(enemy) && ordinary(enemy) && distance(device, enemy.body) <= radius);

const peopleIn = ({ place }: Scene, device: RoleDevice): Player[] =>
  place.players.filter(({ self }) => !self.dead && distance(device, self) <= device.radius);

/** Gives the owner role experience for what the device does, while they are in the city. */
function reward({ game }: Scene, { owner }: RoleDevice, effect: string): void {
  const maker = game.players.get(owner);
  if (maker) practise(game, maker, { kind: 'device', effect });
}

/** What skills used on the ground do there in every tick. */
const WORK: Readonly<Record<EffectOn<'ground'>, Work | undefined>> = {
  decoy: (scene, device) => {
    const { game } = scene;
    for (const enemy of enemiesIn(scene, device).slice(0, SURVIVOR_ROLE_RULES.decoyMaxEnemies)) {
      if (enemy.body.action) continue;
      distract(enemy, game.time + DISTRACTED_MS, device);
      if (distance(enemy.body, device) > AT_HAND || enemy.strikesAt > game.time) continue;
      enemy.strikesAt = game.time + BLOW_MS;
      device.left -= WEAR;
      if (device.done.includes(enemy.body.id)) continue;
      device.done.push(enemy.body.id);
      reward(scene, device, 'lure');
    }
    if (device.left <= 0) device.until = 0;
  },

  trap: (scene, device) => {
    const { time } = scene.game;
    const caught = enemiesIn(scene, device);
    const share = Math.min(0.8, 0.5 * device.power);
    // An enemy that is slower already, or stands still, stays so.
    for (const enemy of caught)
      if (enemyPace(enemy, time) >= 1 - share) weaken(enemy, 'slow', time + DISTRACTED_MS, share);
    if (!caught.length || device.done.length) return;
    device.done.push(caught[0]!.body.id);
    reward(scene, device, 'slow');
  },

  smoke: (scene, device) => {
    for (const enemy of enemiesIn(scene, device)) distract(enemy, scene.game.time + DISTRACTED_MS);
  },

  recoveryzone: (scene, device) => {
    const { game } = scene;
    hasten(scene, device, mechanicOf(device.mechanic, 'zoneEvacSpeed')?.speedPercent ?? 0);
    const maker = game.players.get(device.owner);
    if (!maker || !pulses(scene, device)) return;
    for (const patient of peopleIn(scene, device))
      device.left -= treat(game, maker, patient, Math.min(device.left, 4 * device.power));
  },

  supplyzone: (scene, device) => {
    if (!pulses(scene, device)) return;
    for (const player of peopleIn(scene, device)) {
      const given = Math.min(device.left, 4 * device.power, 100 - careerOf(player).focus);
      careerOf(player).focus += given;
      device.left -= given;
    }
  },

  route: (scene, device) => {
    hasten(scene, device, 0.15 * device.power);
    const eased = mechanicOf(device.mechanic, 'routeFatigue')?.walkingFatigueReduction;
    if (eased) for (const player of peopleIn(scene, device)) careerOf(player).easedWalking = eased;
  },

  team: (scene, device) => {
    hasten(scene, device, 0.06 * device.power);
    for (const player of peopleIn(scene, device)) add(player, 'incomingReduction', 0.1 * device.power);
  },

  // Over at once
  dash: undefined,
  pulse: undefined,
  // Waiting for a blow or a hand
  barricade: undefined,
  resourcecache: undefined,
  distribution: undefined,
};

function pulses({ game }: Scene, device: RoleDevice): boolean {
  if (device.left <= 0 || game.time < device.pulseAt) return false;
  device.pulseAt = game.time + PULSE_MS;
  return true;
}

function hasten(scene: Scene, device: RoleDevice, share: number): void {
  if (!share) return;
  for (const player of peopleIn(scene, device)) add(player, 'speedPercent', share);
}

function add(player: Player, key: 'speedPercent' | 'incomingReduction', share: number): void {
  const career = careerOf(player);
  career.ground = { ...career.ground, [key]: (career.ground[key] ?? 0) + share };
}

/** The end of a decoy that has lasted its full time. */
function fallSilent(scene: Scene, device: RoleDevice): void {
  const end = mechanicOf(device.mechanic, 'decoyEndSlow');
  if (!end) return;
  for (const enemy of enemiesIn(scene, device, end.radius))
    weaken(enemy, 'slow', scene.game.time + end.durationMs, end.slowPercent);
}

/** Devices stand still where no player watches, like the enemies there. */
export function liveDevices(game: Game, ms: number): void {
  for (const player of game.players.values()) assign(careerOf(player), { ground: {}, easedWalking: 0 });
  for (const place of livelyPlaces(game)) {
    if (!place.devices?.length) continue;
    postpone(place.devices, stoodStill(game, place, ms));
    const scene = { game, place };
    for (const device of place.devices) {
      if (device.until > game.time) own(WORK, device.type)?.(scene, device);
      else if (device.type === 'decoy' && device.left > 0) fallSilent(scene, device);
    }
    place.devices = place.devices.filter(({ until }) => until > game.time);
  }
}

/** Devices as everybody there sees them. */
export const shownDevices = ({ devices }: Place): RoleDeviceView[] | undefined =>
  devices?.map(({ id, type, skillId, name, x, y, radius, until }) => ({
    id,
    type,
    skillId,
    name,
    x,
    y,
    radius,
    until,
  }));
