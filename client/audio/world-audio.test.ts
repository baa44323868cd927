/*
 * Plays sequences of snapshots into the world, crane, ring and engine sounds and compares what
 * they ask for. In the world's tests a first update usually sets the state to compare with, and
 * later ones at chosen milliseconds bring changes, events or actions. The listening mixer records
 * cues without playing them, and heard empties that record, so each check covers what came since
 * the last one. The engine test uses a fake audio context instead, as its beats are oscillators
 * and not cues.
 */
import { expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapRecord } from '../../shared/types/world.ts';
import { CraneAudio } from './crane-audio.ts';
import { Fight77Audio } from './fight77-audio.ts';
import { fakeMixer, settled } from './audio.fixture.ts';
import type { AudioMixer, PlayOptions } from './mixer.ts';
import { VehicleAudio } from './vehicle-audio.ts';
import { WorldAudio } from './world-audio.ts';

vi.stubGlobal('document', { hidden: false });

/** Notes what is asked of a mixer that is always ready. */
function listen() {
  const cues: [id: string, options: PlayOptions][] = [];
  const mixer = {
    ready: true,
    play: async (id: string, options: PlayOptions) => cues.push([id, options]),
    scene: vi.fn(),
    stopScene: vi.fn(),
    clearVoices: vi.fn(),
    buffer: async () => undefined,
  };
  const heard = (): string[] => cues.splice(0).map(([id]) => id);
  return { mixer: mixer as typeof mixer & AudioMixer, cues, heard };
}

const MAPS = {
  shelter: { id: 'shelter', zone: 'safe', roads: [] },
  street: { id: 'street', zone: 'pve', roads: [] },
  clinic: { id: 'clinic', zone: 'safe', indoor: true, roads: [] },
} as unknown as Record<string, MapRecord>;

const START = 1_000_000;
const self = { id: 'me', mapId: 'street', x: 10, y: 10, hp: 50, inventory: [], level: 3 };
/** A moment in the street, so many milliseconds after the start. */
const moment = (ms: number, more: Record<string, unknown> = {}, me: Record<string, unknown> = {}): StateSnapshot =>
  ({ time: START + ms, ...more, self: { ...self, ...me } }) as unknown as StateSnapshot;

function world() {
  const page = listen();
  return { ...page, audio: new WorldAudio(page.mixer, { maps: MAPS }) };
}

const hit = (id: string, at: number, more = {}) => ({
  id,
  type: 'hit',
  mapId: 'street',
  at: START + at,
  x: 11,
  y: 10,
  actor: 'me',
  target: 'z1',
  ...more,
});

test('only what is fresh is heard, and only once', () => {
  const { audio, heard } = world();
  const old = [hit('before', -10)];
  audio.update(moment(0, { events: old }));
  // At 1000 an event may be 950 ms old: the one at 50 is heard, the one at 49 is not, nor is one
  // from the future or from another map. The one heard gives two cues, the weapon's and the
  // blow's.
  const events = [
    ...old,
    hit('late', 49),
    hit('just in time', 50),
    hit('to come', 1001),
    hit('elsewhere', 900, { mapId: 'port' }),
  ];
  audio.update(moment(1000, { events }));
  expect(heard()).toEqual(['fist', 'hit']);
  audio.update(moment(1100, { events }));
  expect(heard()).toEqual([]);
  // After 2900 ms without an update even an event 10 ms old stays silent, so a pause is not
  // followed by a burst of sounds.
  audio.update(moment(4000, { events: [hit('in a gap', 3990)] }));
  expect(heard()).toEqual([]);
});

test('a strike that is told of in three ways sounds once', () => {
  const { audio, cues, heard } = world();
  const enemy = { id: 'z1', kind: 'dog', mapId: 'street', x: 12, y: 10, hp: 9 };
  const action = { type: 'attack', at: START + 100, strikeAt: START + 600, until: START + 900 };
  const enemies = [{ ...enemy, action }];
  audio.update(moment(0, { enemies: [enemy] }));
  heard();
  audio.update(moment(500, { enemies }));
  expect(heard()).toEqual([]);
  // The action, the attack event and the hit are tied by the attackId, built from the enemy's id
  // and the action's start as z1:1000100, which lets them be recognised as one strike.
  const strike = { source: 'enemy', actor: 'z1', target: 'me', attackId: `z1:${START + 100}` };
  const events = [hit('swing', 600, { ...strike, type: 'attack' }), hit('blow', 610, strike)];
  audio.update(moment(620, { enemies, events }));
  expect(cues.map(([id]) => id)).toEqual([expect.stringMatching(/^enemy-dog-attack-\d$/), 'hurt']);
});

// Bleeding has no actor and so no weapon to be heard, which leaves the player's own cry.
test.each<[string, object, string[]]>([
  ['a technique, like the weapon,', { source: 'player', skill: 'bluntInterrupt' }, ['crowbarHit']],
  ['bleeding, by the pain alone,', { source: 'enemy', actor: undefined, target: 'me', skill: 'bleed' }, ['hurt']],
])('%s is heard', (_, more, expected) => {
  const { audio, heard } = world();
  const armed = { look: { weapon: { type: 'crowbar' } } };
  audio.update(moment(0, {}, armed));
  audio.update(moment(100, { events: [hit('blow', 90, more)] }, armed));
  expect(heard()).toEqual(expected);
});

test("the swordmaster's blade is heard, though it hits nobody", () => {
  const { audio, heard } = world();
  const action = { type: 'sakuraSkill', kind: 'arc', at: START + 100, strikeAt: START + 600, until: START + 900 };
  const master = { id: 'b', kind: 'boss', mapId: 'street', x: 12, y: 10, hp: 9, action };
  audio.update(moment(0));
  // No event is sent at all: the swing must come from the boss's action, and once over three
  // updates.
  for (const ms of [100, 620, 720]) audio.update(moment(ms, { enemies: [master] }));
  expect(heard().filter((id) => !id.includes('nearby'))).toEqual(['sakuraKatanaSwing']);
});

test('whoever comes close is heard, but neither in town nor during a fight', () => {
  const near = { enemies: [{ id: 'z1', kind: 'rat', x: 14, y: 10, hp: 9 }] };
  const { audio, heard } = world();
  audio.update(moment(0, near));
  audio.update(moment(100, near));
  expect(heard()).toEqual([expect.stringMatching(/^enemy-rat-nearby-\d$/)]);
  audio.update(moment(2_000, near));
  expect(heard()).toEqual([]);
  const town = world();
  for (const ms of [0, 100]) town.audio.update(moment(ms, near, { mapId: 'shelter' }));
  expect(town.heard()).toEqual([]);
});

type Fields = Record<string, unknown>;
// The fields are the player before, the player after and the rest of the second snapshot. The cues
// are compared as a whole list, so coming back to life on another map must give respawn without a
// warp or door sound as well.
test.each<[string, Fields, Fields, Fields, string[]]>([
  ['into another street', {}, { mapId: 'port' }, {}, ['warp']],
  ['through a door', {}, { mapId: 'clinic' }, {}, ['door']],
  ['back to life in town', { dead: true }, { mapId: 'shelter' }, {}, ['respawn']],
  ['turned', {}, { dead: true, deathPosition: { transformed: true } }, {}, ['transform']],
  ['a level and a quest', {}, { level: 4, quest: { completed: true, kills: 3 } }, {}, ['level', 'questComplete']],
  ['rested', { resting: {} }, { hp: 60 }, {}, ['rested']],
  ['an offer', {}, {}, { trade: { id: 't' } }, ['tradeInvite']],
])('the player: %s', (_, before, after, more, expected) => {
  const { audio, heard } = world();
  audio.update(moment(0, {}, before));
  audio.update(moment(100, more, after));
  expect(heard()).toEqual(expected);
});

test('steps follow the way walked, and a drawn figure reports its own', () => {
  const key = (_: object, side: string) => ({ key: side, supported: true });
  const renderer = { avatar: { key, kits: new Set<string>() } };
  const { mixer, heard } = listen();
  const audio = new WorldAudio(mixer, { maps: MAPS, renderer });
  // Read after the constructor has run, as that is what puts the callback on the renderer.
  const { onRigFootContact } = renderer as { onRigFootContact?: (actor: object, side: string) => void };
  const walk = (ms: number, x: number): void => audio.update(moment(ms, {}, { x, walking: true }));
  walk(0, 10);
  walk(100, 10.4);
  expect(heard()).toEqual([]);
  walk(200, 10.5);
  expect(heard()).toEqual(['step-concrete-2']);
  // 2.5 units within 100 ms are a leap and not a walk, so no step is heard.
  walk(300, 13);
  expect(heard()).toEqual([]);
  // With its kit there the figure counts as drawn: half units walked no longer make steps, while
  // its reported foot contacts do.
  renderer.avatar.kits.add('north');
  for (let i = 4; i < 9; i++) walk(i * 100, 13 + i / 2);
  expect(heard()).toEqual([]);
  onRigFootContact!({ ...self, walking: true }, 'l');
  expect(heard()).toEqual(['step-concrete-1']);
});

test('the music is that of the place, of the ring, or of the end', () => {
  const { audio, mixer } = world();
  audio.update(moment(0));
  audio.update(moment(100, { fight77: { status: 'active' } }, { mapId: 'fight77' }));
  audio.update(moment(200, {}, { mapId: 'fight77', dead: true }));
  // Each update changes the scene once. Of the three, only the start of the ring's fight cuts in;
  // the death that follows does not.
  expect(mixer.scene.mock.calls).toEqual([
    ['street', 'street', { cut: false }],
    ['fight77Battle', 'city', { cut: true }],
    ['fallen', 'city', { cut: false }],
  ]);
});

test('a great attack sounds phase by phase, each in its moment or not at all', () => {
  const { audio, heard } = world();
  const action = { type: 'attack', special: {}, at: START + 100, strikeAt: START + 1000, until: START + 3000 };
  const boss = { id: 'b', kind: 'boss', bossId: 'boss-railConductor', mapId: 'street', x: 12, y: 10, hp: 9 };
  const show = (ms: number, events: object[] = []): string[] => {
    audio.update(moment(ms, { enemies: [{ ...boss, action }], events }));
    return heard().map((id) => id.replace('boss-special-boss-railConductor-', ''));
  };
  // An earlier attack already under way at the first update makes no sound; the list checked at
  // 150 would include it.
  audio.update(moment(0, { enemies: [{ ...boss, action: { ...action, at: START } }] }));
  // The last part of the attackId is the pulse. Both blows below carry pulse 1 and so share one
  // release and one impact, while each adds its own hit.
  const blow = (id: string, pulse: number) =>
    hit(id, 1440 + pulse, {
      source: 'enemy',
      actor: 'b',
      skill: 'boss-railConductor',
      attackId: `b:${START + 100}:${pulse}`,
    });
  expect(show(150)).toEqual(['prepare']);
  expect(show(1010)).toEqual(['release-1']);
  expect(show(1460, [blow('e1', 1), blow('e2', 1)])).toEqual(['release-2', 'impact', 'hit', 'hit']);
  expect(show(2200)).toEqual([]);
});

test('the crane is heard near by, and its announcements everywhere', () => {
  const { mixer, heard } = listen();
  const crane = new CraneAudio(mixer);
  const notice = { id: 'n', kind: 'info', createdAt: START };
  const lifting = { expansionCommunity: { id: 'c', phase: 'lifting', notice } };
  crane.update(moment(0, lifting));
  expect(heard()).toEqual(['craneAlarm']);
  const atThePort = { mapId: 'port', x: 5, y: 28 };
  // Three updates near the crane give two rounds of motor and cable, so the pair repeats after a
  // pause and not at every update. The alarm was heard in the street and does not come again for
  // the same notice.
  for (const ms of [100, 12_000, 12_100]) crane.update(moment(ms, lifting, atThePort));
  expect(heard()).toEqual(['craneMotor', 'craneCable', 'craneMotor', 'craneCable']);
});

test('the ring counts down second by second, and rings once', () => {
  const { mixer, heard } = listen();
  const ring = new Fight77Audio(mixer);
  const show = (ms: number, status: string): void =>
    ring.update(moment(ms, { fight77: { id: 'f', status, fightAt: START + 2_000 } }));
  // Rounded up, the seconds left are 2, 2, 1 and 0, and a tick marks each new number above 0.
  for (const ms of [0, 500, 1_100, 2_000]) show(ms, 'countdown');
  for (const ms of [2_100, 2_200]) show(ms, 'active');
  expect(heard()).toEqual(['fight77Tick', 'fight77Tick', 'fight77Bell']);
});

test('an engine beats as long as somebody rides', async () => {
  const { mixer, ctx } = fakeMixer();
  await mixer.unlock();
  vi.useFakeTimers();
  const engine = new VehicleAudio(mixer);
  const ride = (vehicle: object): void => engine.update(moment(0, {}, { vehicle, walking: true }));
  // Mounting ends 1 ms after this snapshot's time, so the engine is still silent.
  ride({ active: true, mountEndsAt: START + 1 });
  expect(ctx.tones).toHaveLength(0);
  ride({ active: true, activeId: 'premiumBurgerCar' });
  // Car beats fall at 0, 145 and 290 ms, hence three within 300.
  vi.advanceTimersByTime(300);
  expect(ctx.tones.map(({ type }) => type)).toEqual(['square', 'square', 'square']);
  ride({ active: false });
  vi.advanceTimersByTime(300);
  expect(ctx.tones).toHaveLength(3);
  ride({ active: true });
  // No update follows, so the engine stops itself once more than 1800 ms have passed, and the
  // count stays put.
  vi.advanceTimersByTime(5_000);
  const beats = ctx.tones.length;
  vi.advanceTimersByTime(1_000);
  expect(ctx.tones).toHaveLength(beats);
  vi.useRealTimers();
  await settled();
});

test('whoever is struck down cries out when the blow lands, and not as the swing begins', () => {
  const { audio, cues } = world();
  const enemies = [{ id: 'z1', kind: 'walker', x: 11, y: 10, hp: 5 }];
  const swing = { action: { type: 'attack', at: START + 100, until: START + 940 } };
  audio.update(moment(0, { enemies }));
  const blow = hit('blow', 100, { source: 'player', weaponType: 'gear-mallHammer' });
  const death = { ...hit('death', 100), type: 'death', targetKind: 'enemy' };
  audio.update(moment(100, { enemies: [], events: [blow, death] }, swing));
  // The swing lasts 840 ms, from 100 to 940, and the hammer lands at 0.7 of it, 588 ms after the
  // death is reported. The snapshot no longer lists the enemy, so the cry must come from the
  // events.
  expect(cues.find(([id]) => id === 'zombieDeath')).toMatchObject(['zombieDeath', { delayMs: expect.closeTo(588) }]);
});
