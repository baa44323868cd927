/*
 * Draws people with two avatar painters, in both genders, two outfits and nine deeds, and measures
 * the pixels for missing parts. For each combination, incompleteFigures sets the painter and
 * builds the look; wrongSides then places one person per direction, waits for art and draws them
 * until all are complete or patience runs out. The verdict comes from faultOf, which redirects the
 * renderer to a separate canvas, counts painted pixels and searches the head for holes. The
 * renderer and that canvas are shared, so figures are judged one after another.
 */
import { FEATURES } from '../client/features.ts';
import { PlayerBasePainter } from '../client/characters/player-base-avatar.ts';
import { DIRECTIONS } from '../client/renderer/directions.ts';
import { addPainters, rowsOf } from '../client/renderer/painters.ts';
import { drawCharacter } from '../client/renderer/people/draw-character.ts';
import { Renderer } from '../client/renderer/renderer.ts';
import type { CharacterView } from '../client/renderer/surface.ts';
import { resolveEquipmentVisuals } from '../shared/combat/equipment-visuals.ts';
import { SCOOTER } from '../shared/companions/vehicles.ts';
import { SAKURA_REWARDS } from '../shared/dungeon/samurai-dungeon.ts';
import { FASHIONS } from '../shared/items/customization.ts';
import { ITEMS } from '../shared/items/rules.ts';
import type { StateSnapshot } from '../shared/types/snapshot.ts';

/** Runs in the page: draws dressed people from all sides in all poses, and reports incomplete ones. */

const NOW = 10 * 60_000;
const AT = { x: 20, y: 18 };
const PATIENCE_MS = 2000;

const SLOTS = ['weapon', 'armor', 'pants', 'head', 'feet', 'bag', 'hands'];
/**
 * Leaves out the samurai set, so that the town outfit can't end up with a piece of it as the last
 * item of a slot.
 */
const typesIn = (slot: string): string[] =>
  Object.keys(ITEMS).filter((type) => ITEMS[type]!.kind === slot && !SAKURA_REWARDS.includes(type));

/** Worn items by type: the town's newest ones, and the set with painters of its own. */
const OUTFITS: Readonly<Record<string, readonly string[]>> = {
  town: SLOTS.map((slot) => typesIn(slot).at(-1)!),
  samurai: SAKURA_REWARDS,
};

/**
 * The deed is caught in the middle: 200 ms of its 600 have passed, and the strike falls exactly on
 * the time at which figures are drawn.
 */
const action = (type: string): Partial<CharacterView> => ({
  action: { type, at: NOW - 200, until: NOW + 400, strikeAt: NOW, facing: 0 },
});

/**
 * Laid over the clothed person, so an entry names only what differs from standing.
 */
const DEEDS: Readonly<Record<string, Partial<CharacterView>>> = {
  standing: {},
  walking: { walking: true },
  striking: action('attack'),
  sitting: { resting: { phase: 'sitting', startedAt: NOW - 10_000 } },
  eating: action('eat'),
  dining: { action: { type: 'eat', mealAtTable: true, at: NOW - 200, until: NOW + 400 } },
  healing: action('heal'),
  fishing: { fishing: { auto: true, phase: 'waiting' } } as Partial<CharacterView>,
  riding: { vehicle: { active: true, activeId: SCOOTER.id, mountEndsAt: NOW - 1000 } },
};

function dressed(gender: 'male' | 'female', types: readonly string[]): Partial<CharacterView> {
  // Each item's type serves as its id too, so the equipment below can point to it by type. There
  // is one place per kind: of two types of the same kind, the later would win.
  const inventory = types.map((type) => ({ id: type, type }));
  const equipment = Object.fromEntries(types.map((type) => [ITEMS[type]!.kind, type]));
  const appearance = { gender, shirt: '#3c6fb8', pants: '#414853' };
  const self = { appearance, inventory, equipment, avatar: {}, wardrobe: [] };
  return { appearance, equipmentVisuals: resolveEquipmentVisuals(self, ITEMS, FASHIONS) } as Partial<CharacterView>;
}

const nextFrame = (): Promise<number> => new Promise((done) => requestAnimationFrame(done));

export async function incompleteFigures(): Promise<string[]> {
  addPainters(...FEATURES.painters);
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'display:block;width:400px;height:400px';
  document.body.append(canvas);
  const renderer = new Renderer(canvas, document.createElement('canvas'));
  await renderer.load();
  renderer.stopFrames?.();
  const painters = { rig: renderer.avatar, sprites: await PlayerBasePainter.load({ lazy: true }) };
  const faults: string[] = [];
  for (const [painter, avatar] of Object.entries(painters))
    for (const gender of ['male', 'female'] as const)
      for (const [outfit, types] of Object.entries(OUTFITS))
        for (const [deed, doing] of Object.entries(DEEDS)) {
          // Must be set before wrongSides, which prepares and draws the people with the renderer's
          // current avatar.
          renderer.avatar = avatar;
          const look = dressed(gender, types);
          // The later spreads win, so a deed can override the look. The id leaves out the deed:
          // the same person goes through all of them.
          const wrong = await wrongSides(renderer, (facing, i) => ({
            ...look,
            ...doing,
            ...AT,
            id: `${painter} ${gender} ${outfit} ${i}`,
            facing,
          }));
          faults.push(...wrong.map((side) => `${painter}: ${gender}, ${outfit}, ${deed}, ${side}`));
        }
  return faults;
}

/** Art loads when it is first needed, so only a side that stays incomplete counts. */
async function wrongSides(renderer: Renderer, person: (facing: number, i: number) => object): Promise<string[]> {
  // Eighth turns in radians: side 2 faces π/2, side 4 faces π.
  const players = DIRECTIONS.map((_, i) => person((i * Math.PI) / 4, i)) as CharacterView[];
  // The player's own figure stands four tiles aside from the people being judged.
  const self = { id: 'me', name: 'Me', mapId: 'shelter', channel: 1, x: AT.x + 4, y: AT.y, movement: {} };
  const stateAt = (later: number): StateSnapshot =>
    ({ time: NOW + later, self, players, enemies: [], citizens: [], pets: [], drops: [] }) as unknown as StateSnapshot;
  await ready(renderer, players, stateAt(0));
  const began = performance.now();
  for (let step = 0; ; step++) {
    // The time moves on by one millisecond per round, while the figures themselves are drawn at a
    // fixed time.
    renderer.setState(stateAt(step));
    await nextFrame();
    if (!renderer.sceneReady) continue;
    const wrong = players.flatMap((player, i) => {
      const fault = faultOf(renderer, player);
      return fault ? `side ${i}: ${fault}` : [];
    });
    if (!wrong.length || performance.now() - began > PATIENCE_MS) return wrong;
  }
}

/** Waits until clothes and poses have loaded, as placeholders must not be judged. */
async function ready(renderer: Renderer, players: readonly CharacterView[], state: StateSnapshot): Promise<void> {
  // For each kind of art, the first person who wants it is enough to have it loaded; art that
  // nobody wants is skipped.
  const wanted = rowsOf('activities').flatMap((art) => {
    const person = players.find((player) => art.wants(player, state, renderer));
    return person ? art.load(renderer, person) : [];
  });
  await Promise.all([...wanted, ...players.map((player) => renderer.avatar!.prepare(player))]);
}

/** Smallest opacity that belongs to the figure; shadows and auras are fainter. */
const SOLID = 200;

const paper = document.createElement('canvas');
paper.width = paper.height = 800;
/**
 * The pixels are read back after every figure, and willReadFrequently tells the browser to
 * optimise for that.
 */
const ink = paper.getContext('2d', { willReadFrequently: true })!;

function faultOf(renderer: Renderer, player: CharacterView): string | undefined {
  const shown = renderer.ctx;
  // Without this, pixels of the previous figure would fill the holes of this one.
  ink.clearRect(0, 0, 800, 800);
  Object.assign(renderer, { ctx: ink });
  try {
    drawCharacter(renderer, player, NOW, false);
  } finally {
    // Gives the renderer its own context back even if drawing throws.
    Object.assign(renderer, { ctx: shown });
  }
  const { point, height } = renderer.figure;
  // The box is as wide as the figure is high, 1.3 times as tall, and ends 2 pixels below its
  // point. For height 100 at (400, 500) it starts at (350, 372) and measures 100 by 130.
  const [left, top] = [Math.round(point.x - height / 2), Math.round(point.y + 2 - height * 1.3)];
  const [width, tall] = [Math.round(height), Math.round(height * 1.3)];
  const { data } = ink.getImageData(left, top, width, tall);
  const alpha = (at: number): number => data[4 * at + 3]!;
  let painted = 0;
  for (let at = 0; at < width * tall; at++) painted += Number(alpha(at) > SOLID);
  // At height 100, at least 500 of the 13,000 pixels must be solid.
  if (painted < (height * height) / 20) return 'nobody to be seen';

  // An empty area that can't be reached from outside the figure is a hole. Only the head is checked, as lower down the
  // neck guard of a helmet hangs free.
  const around = new Uint8Array(width * tall);
  // The fill starts in the top left corner, which has to be empty for the outside to be found.
  const open = [0];
  while (open.length) {
    const at = open.pop()!;
    // A pixel can be pushed by several neighbours, so it is checked when taken. Anything with an
    // opacity of 100 or more stops the fill.
    if (around[at] || alpha(at) >= SOLID / 2) continue;
    around[at] = 1;
    const x = at % width;
    // The four conditions keep the fill inside the box; without the first two it would slip from
    // one row's end into the next row.
    if (x > 0) open.push(at - 1);
    if (x < width - 1) open.push(at + 1);
    if (at >= width) open.push(at - width);
    if (at < width * (tall - 1)) open.push(at + width);
  }
  let holes = 0;
  // For height 100 and a box 130 tall, this covers rows 33 to 44 and columns 44 to 55, a patch of
  // 144 pixels in the middle of the head.
  for (let y = Math.round(tall - height * 0.97); y < tall - height * 0.85; y++)
    for (let x = Math.round(width * 0.44); x < width * 0.56; x++) {
      const at = y * width + x;
      holes += Number(!around[at] && alpha(at) < SOLID / 2);
    }
  return holes > 2 ? `${holes} pixels of the head are missing` : undefined;
}
