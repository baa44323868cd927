import { afterEach, expect, test, vi } from 'vitest';
import { notingCanvas } from '../../characters/art.fixture.ts';
import { NpcPainter } from '../../characters/npc-avatar.ts';
import { Blows } from '../combat/blows.ts';
import type { Renderer } from '../renderer.ts';
import { drawSceneRecords } from '../scene/paint-records.ts';
import type { CharacterView, DrawRecord, HitArea } from '../surface.ts';
import { drawCharacter } from './draw-character.ts';

vi.stubGlobal('matchMedia', () => ({ matches: false }));
afterEach(() => void vi.restoreAllMocks());

/** A stage on which the player stands at 10, 10 and everybody else where their record says. */
function setUp() {
  const drawn: string[] = [];
  const { ctx } = notingCanvas();
  const hitAreas: HitArea[] = [];
  const characterLabels: { id: string }[] = [];
  const place = (who: CharacterView) => ({ x: who.x, y: who.y, walking: Boolean(who.walking), facing: 0 });
  const stage = {
    ctx,
    dpr: 1,
    zoom: 1,
    width: 1000,
    height: 800,
    world: { id: 'street' },
    state: { time: 5000, self: { id: 'me', x: 10, y: 10, target: 'foe' } },
    receivedAt: 0,
    renderSettings: { quality: 'high' },
    figure: { point: { x: 0, y: 0 } },
    manifest: { images: {} },
    recordAlphas: new Map(),
    placeLabels: [],
    blows: new Blows(),
    hitAreas,
    characterLabels,
    npcAvatar: new NpcPainter({ skins: {} }),
    avatar: { paint: (_: unknown, who: CharacterView) => drawn.push(who.id) },
    entityPosition: place,
    project: (x: number, y: number, into = { x: 0, y: 0 }) => Object.assign(into, { x: x * 20, y: y * 20 }),
    ring: (_x: number, _y: number, radius: number) => drawn.push(`ring ${radius}`),
    text: (text: string) => drawn.push(text),
    drawAura: () => {},
  } as unknown as Renderer;
  const draw = (who: Partial<CharacterView>, npc = false): void =>
    drawCharacter(stage, { id: 'somebody', x: 11, y: 10, ...who } as CharacterView, 0, npc);
  return { stage, drawn, hitAreas, characterLabels, draw };
}

test.each<[string, Partial<CharacterView>, string[], string | undefined, boolean]>([
  ['a player near by', {}, ['somebody'], 'target', true],
  ['a player far away', { x: 20 }, ['somebody'], 'target', false],
  ['the player', { id: 'me' }, ['ring 17', 'me'], 'target', true],
  ['an enemy', { kind: 'slow', level: 3 }, ['Lv.3'], 'target', false],
  ['the enemy that is fought', { id: 'foe', kind: 'slow' }, ['ring 21', 'Lv.1'], 'target', true],
  ['a dead one', { kind: 'slow', dead: true }, [], undefined, false],
  ['one off screen', { x: 60 }, [], undefined, false],
  [
    'somebody behind a taxi driver',
    { vehicle: { taxi: true, phase: 'riding' } },
    ['somebody', 'กำลังนั่งวิน'],
    undefined,
    true,
  ],
  ['somebody who has just arrived', { warpProtected: true }, ['somebody'], undefined, true],
])('%s', (_, who, expected, area, plate) => {
  const { drawn, hitAreas, characterLabels, draw } = setUp();
  draw(who);
  expect([drawn, hitAreas[0]?.type, characterLabels.length === 1]).toEqual([expected, area, plate]);
});

test('somebody without a skin stands there plainly, and one who cannot be drawn costs nobody else the picture', () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { stage, drawn, hitAreas, draw } = setUp();
  const record = (paint: () => void): DrawRecord => ({ depth: 0, draw: paint });
  const fail = record(() => {
    throw new Error('broken');
  });
  drawSceneRecords(stage, [record(() => draw({ skinId: 'npc-99' }, true)), fail, fail, record(() => draw({}))]);
  expect([hitAreas.map(({ type }) => type), drawn]).toEqual([['object', 'target'], ['somebody']]);
  expect(told).toHaveBeenCalledTimes(1);
});
