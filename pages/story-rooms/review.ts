/*
 * Draws each room from the list of story characters on a canvas of its own, with its host standing
 * among the furniture. The rooms are drawn one after another: first the room itself, then
 * furniture and host from back to front. An error in loading or drawing ends the run before the
 * ready flag is set.
 */
import { drawFrame } from '../../client/characters/draw-frame.ts';
import { STORY_CATALOG_URL, type StoryCatalog } from '../../client/characters/story-art.ts';
import { ready } from '../../client/language/i18n.ts';
import { mountLanguageUI } from '../../client/language/language-ui.ts';
import { CHARACTER_HEIGHT } from '../../client/renderer/character-size.ts';
import { drawQuestFurniture, drawQuestRoom } from '../../client/scenes/rooms/quest-room-scene.ts';
import { DOJO_STORY_NPCS } from '../../shared/story/dojo-story-npcs.ts';
import { MAPS } from '../../shared/world/world.ts';

/** All rooms of chapter one with their inhabitants. */

declare global {
  interface Window {
    /** Tells scripts that take screenshots that all rooms are drawn. */
    reviewReady?: boolean;
  }
}

const [WIDTH, HEIGHT] = [1008, 670];
const ZOOM = 0.9;
/**
 * The depth is the sum of x and y, the measure the furniture is sorted by, so it must change with
 * them.
 */
const HOST = { x: 4.5, y: 3.5, depth: 8 };

/**
 * Turns floor tiles into slanted screen positions. The host at 4.5, 3.5 lands at 504 + 1 × 32.4 =
 * 536.4 across and 225 + 8 × 16.2 = 354.6 down.
 */
const project = (x: number, y: number): { x: number; y: number } => ({
  x: WIDTH / 2 + (x - y) * 36 * ZOOM,
  y: 225 + (x + y) * 18 * ZOOM,
});

async function decode(path: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = path;
  // Waits until the image can be drawn; a broken one rejects.
  await image.decode();
  return image;
}

function hang(title: string): CanvasRenderingContext2D {
  const article = document.createElement('article');
  const heading = document.createElement('h2');
  const canvas = document.createElement('canvas');
  heading.textContent = title;
  Object.assign(canvas, { width: WIDTH, height: HEIGHT });
  article.append(heading, canvas);
  document.querySelector('main')!.append(article);
  const ctx = canvas.getContext('2d')!;
  // Set after the canvas has its size, since resizing resets the context.
  ctx.imageSmoothingEnabled = false;
  return ctx;
}

await ready;
mountLanguageUI();
const reply = await fetch(STORY_CATALOG_URL);
const { skins } = (await reply.json()) as StoryCatalog;

for (const { room, mapId, skinId } of DOJO_STORY_NPCS) {
  const world = MAPS[mapId!]!;
  const stage = { ctx: hang(room!), world, zoom: ZOOM, width: WIDTH, project };
  drawQuestRoom(stage);
  const { source, height = CHARACTER_HEIGHT } = skins[skinId!]!;
  const image = await decode(source!.path);
  const { x, y } = project(HOST.x, HOST.y);
  const host = (): void => drawFrame(stage.ctx, source!, image, x, y, (CHARACTER_HEIGHT * ZOOM) / height);
  const things = world.buildings.map((building) => ({
    depth: building.x + building.y + building.w + building.h - 0.5,
    // A piece at 2, 3 that is 2 wide and 1 deep has depth 7.5, so it is drawn before the host at 8
    // and may be covered by them.
    draw: (): void => void drawQuestFurniture(stage, building),
  }));
  const byDepth = [...things, { depth: HOST.depth, draw: host }].sort((a, b) => a.depth - b.depth);
  for (const { draw } of byDepth) draw();
}
window.reviewReady = true;
