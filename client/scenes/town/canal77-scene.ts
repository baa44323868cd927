/*
 * Paints the ground of the canal and flower maps tile by tile, adds two lamps on the canal map,
 * and loads the residents' skins. The painter at the end ties this together: its art entries fill
 * slots on the stage, and its tile, ground and standing functions do the drawing. The map's own
 * flags choose between arena floor, garden and water. Floor and standing pieces of the arena come
 * from the neighbouring arena module.
 */
import { ARENA_MAP, CANAL_MAP, CANAL_NPCS } from '../../../shared/districts/canal77.ts';
import { holds } from '../../../shared/districts/footprint.ts';
import { own } from '../../../shared/kit/own.ts';
import type { MapRecord, Point } from '../../../shared/types/world.ts';
import type { NpcSkin } from '../../characters/npc-avatar.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { traceDiamond } from '../../renderer/scene/terrain.ts';
import type { Stage } from '../../renderer/surface.ts';
import { drawFight77Floor, fight77Draws, loadFight77Scene } from './fight77-scene.ts';

/** Draws the canal quarter: people, water, gardens, and lamps that players can repair. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    canalCast?: Record<string, NpcSkin>;
  }
}

/**
 * Registers each resident's skin in the avatar catalogue first, because the prepare call below
 * gets just the NPC list. One skin that is absent or lacks its review mark rejects the whole load,
 * though skins registered earlier in the loop stay in the catalogue.
 */
export async function prepareCanalCast({ npcAvatar }: Stage): Promise<Record<string, NpcSkin>> {
  const { skins } = await readSceneResource<{ skins: Record<string, NpcSkin> }>(
    '/assets/canal77-cast-v2/catalog.json?v=canal-defenders-20261010-1',
    'โหลดภาพชุมชนริมคลองไม่ได้',
  );
  for (const { skinId } of CANAL_NPCS) {
    const skin = own(skins, skinId);
    if (!skin?.sourceReviewed) throw new Error('ภาพ NPC ยังไม่ผ่านตรวจ');
    npcAvatar!.catalog.skins[skinId] = skin;
  }
  await npcAvatar!.prepare(CANAL_NPCS);
  return skins;
}

type Brush = CanvasRenderingContext2D;

function fillDiamond(ctx: Brush, x: number, y: number, rx: number, ry: number, colour: string): void {
  traceDiamond(ctx, x, y, rx, ry);
  ctx.fillStyle = colour;
  ctx.fill();
}

function drawHedge(ctx: Brush, x: number, y: number): void {
  ctx.fillStyle = '#2b4330';
  ctx.beginPath();
  ctx.ellipse(x, y - 4, 25, 10, 0, 0, Math.PI * 2);
  ctx.fill();
  ctx.fillStyle = '#526847';
  for (const [dx, dy] of [
    [-19, -9],
    [-6, -13],
    [7, -9],
  ] as const)
    ctx.fillRect(x + dx, y + dy, 12, 7);
}

function drawFlowers(ctx: Brush, x: number, y: number, petals: string): void {
  fillDiamond(ctx, x, y, 35, 17, '#3b4735');
  for (const [dx, dy] of [
    [-14, 0],
    [0, -7],
    [13, 0],
    [0, 7],
  ] as const) {
    const [left, top] = [x + dx, y + dy];
    ctx.fillStyle = '#354d31';
    ctx.fillRect(left, top - 1, 2, 5);
    ctx.fillStyle = petals;
    ctx.fillRect(left - 3, top - 4, 7, 3);
    ctx.fillRect(left - 1, top - 6, 3, 7);
    ctx.fillStyle = '#e1bd67';
    ctx.fillRect(left, top - 4, 2, 2);
  }
}

/** Water with a few moving reflections, different on neighbouring tiles. */
function drawWater(ctx: Brush, x: number, y: number, tile: number): void {
  fillDiamond(ctx, x, y, 36, 18, '#285653');
  for (let i = 0; i < 3; i++) {
    // The strips depend on the tile number alone, so a repaint gives the same ones. For tile 57
    // the first has drift 399 % 17 = 8 and width 8, the second drift 410 % 17 = 2 and width 12.
    // Drift ends at 16 and width at 16, which keeps strips between x - 18 and x + 14.
    const drift = (tile * 7 + i * 11) % 17;
    ctx.fillStyle = i === 1 ? '#1f4845' : '#3f7a72';
    ctx.fillRect(x - 18 + drift, y - 8 + i * 7, 8 + ((tile + i) % 3) * 4, 1);
  }
}

/** Draws a bridge of planks. */
function drawBridge(ctx: Brush, x: number, y: number): void {
  fillDiamond(ctx, x, y, 36, 18, '#8b7855');
  ctx.beginPath();
  for (let i = 0; i < 4; i++) {
    ctx.moveTo(x + 9 * i, y - 18 + 4.5 * i);
    ctx.lineTo(x - 36 + 9 * i, y + 4.5 * i);
  }
  ctx.strokeStyle = '#5d4f38';
  ctx.lineWidth = 1;
  ctx.stroke();
}

/** Draws a tile of the quarter; (sx, sy) is its centre. */
export function drawCanalTerrain(
  { world }: { world: MapRecord },
  ctx: Brush,
  x: number,
  y: number,
  sx: number,
  sy: number,
): void {
  const { canal77, flowerMarket, flowerGarden, fight77Renovation } = world;
  const { gardenHedges, flowerBeds, water, bridges } = world;
  if (!canal77 && !flowerMarket) return;
  // The hall's flag is tested after the district flags, so a hall needs one of those too before
  // its floor is drawn.
  if (fight77Renovation) return drawFight77Floor(ctx, x, y, sx, sy);
  if (flowerGarden || flowerMarket) {
    if (gardenHedges?.some((hedge) => holds(hedge, x, y))) drawHedge(ctx, sx, sy);
    const bed = flowerBeds?.find((flowers) => holds(flowers, x, y));
    if (bed) drawFlowers(ctx, sx, sy, bed.color);
  } else if (water && holds(water, x, y)) {
    // Bridges are looked up inside the water area, so one that lies outside it draws nothing. The
    // tile number x + 3 * y changes by 1 or 3 between neighbours, which shifts their strips.
    if (bridges?.some((bridge) => holds(bridge, x, y))) drawBridge(ctx, sx, sy);
    else drawWater(ctx, sx, sy, x + 3 * y);
  }
}

const LAMPS: readonly Point[] = [
  { x: 11, y: 16 },
  { x: 15, y: 20 },
];
const [POST, GLOW] = [60, 65];

/** Draws the lamps, which are lit for players who have repaired them. */
export function drawCanalDetails(stage: Stage): void {
  const { ctx, zoom, world, state } = stage;
  if (world.id !== CANAL_MAP) return;
  const quests = state?.self.quest?.canal77;
  // Without a state or quest record this is undefined, and the lamps are drawn unlit.
  const lit = quests?.['canal77-repair']?.completed;
  for (const { x, y } of LAMPS) {
    const p = stage.project(x, y);
    const top = p.y - POST * zoom;
    if (lit) {
      // The glow comes before the post and the lamp head, which would otherwise be tinted by it.
      const radius = GLOW * zoom;
      const glow = ctx.createRadialGradient(p.x, top, 2, p.x, top, radius);
      glow.addColorStop(0, '#ffcb7d55');
      glow.addColorStop(1, '#ffcb7d00');
      ctx.fillStyle = glow;
      ctx.fillRect(p.x - radius, top - radius, 2 * radius, 2 * radius);
    }
    ctx.strokeStyle = '#7a7960';
    ctx.lineWidth = 3 * zoom;
    ctx.beginPath();
    ctx.moveTo(p.x, p.y);
    ctx.lineTo(p.x, top);
    ctx.stroke();
    ctx.fillStyle = lit ? '#edc47f' : '#434c43';
    ctx.fillRect(p.x - 5 * zoom, top, 10 * zoom, 6 * zoom);
  }
}

export const CANAL_QUARTER: Painter = {
  art: [
    {
      slot: 'canalCast',
      // Requiring the avatar here is what allows the loader to use it without a check.
      when: ({ canal77 }, { npcAvatar }) => canal77 && npcAvatar,
      load: prepareCanalCast,
      optional: true,
    },
    { slot: 'fight77Art', when: (map) => map.fight77Renovation, load: loadFight77Scene },
  ],
  tile: drawCanalTerrain,
  ground: drawCanalDetails,
  standing: (stage, { id }) => (id === ARENA_MAP ? fight77Draws(stage) : []),
};
