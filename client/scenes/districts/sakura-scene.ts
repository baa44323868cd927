/*
 * Loads the school's pictures and draws the school by the river, the hall's floor, its people and
 * the marks of the current objective. The loaded art is kept in the stage's `sakuraArt` slot, and
 * the drawing methods for the hall, the school and its people do nothing until it is filled.
 * `SAKURA` connects them to the renderer: floor marks go into the ground pass, while their texts
 * are queued in `placeLabels` and drawn later. The boss's movement is worked out from the times in
 * its action, so no state is kept between frames.
 */
import type { DungeonView } from '../../../shared/dungeon/dungeon-view.ts';
import { bossSkillOutline, type BossSkillShape } from '../../../shared/dungeon/sakura-boss-skills.ts';
import { SAKURA_RUN } from '../../../shared/dungeon/sakura-run.ts';
import type { ActorAction } from '../../../shared/types/actors.ts';
import type { MapBuilding, MapRecord } from '../../../shared/types/world.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import { type AkumaSkillAvatar, loadAkumaSkills } from '../../characters/akuma-skill-avatar.ts';
import { ART_PROVIDER, type FrameRecord } from '../../renderer/art-formats.ts';
import { tracePolygon } from '../../renderer/combat/telegraph.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { serverTime } from '../../renderer/server-time.ts';
import type { CharacterView, Picture, Point, Stage } from '../../renderer/surface.ts';
import { loadPictures } from '../pictures.ts';
import { drawPortalRing } from './portal-ring.ts';
import { type Banner, paintSakuraBuildingFlags } from './sakura-building-flags.ts';
import { sakuraBuildingDrawBox, sakuraBuildingOpacity } from './sakura-building-layout.ts';

/** The sword school at the river, and the hall below it with the final boss. */

type PersonArt = FrameRecord & Required<Pick<FrameRecord, 'pivot' | 'height'>>;

/**
 * The keys name both the catalog's records and the loaded pictures, so a record and its picture
 * are found by the same key.
 */
interface SakuraPictures {
  /** The floor's diamond shape in the picture: upper corner, width and height. */
  room: FrameRecord & { floor?: { centerX: number; topY: number; width: number; height: number } };
  building: FrameRecord & { banners?: Banner[] };
  buildingFlags: FrameRecord;
  keeper: PersonArt;
  boss: PersonArt;
  ronin: PersonArt;
}

interface SakuraCatalog {
  reviewed: boolean;
  provider: string;
  images: SakuraPictures;
}

/**
 * Adds this scene's slots to the renderer's own interface, which lets `Stage` carry them with
 * their types.
 */
declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    sakuraArt?: { images: Record<keyof SakuraPictures, Picture>; catalog: SakuraCatalog };
    akumaSkills?: AkumaSkillAvatar;
  }
}

const PROVIDERS = [ART_PROVIDER, `OpenAI+${ART_PROVIDER}`];
const SCHOOL = 'sakura-entry';

export async function loadSakuraScene(): Promise<NonNullable<Stage['sakuraArt']>> {
  const path = '/assets/sakura-dungeon-v1/catalog.json';
  const catalog = await readSceneResource<SakuraCatalog>(path, 'โหลดสำนักซากุระไม่สำเร็จ');
  // The type of the catalog is only a claim about a loaded file, so both fields are checked before
  // any picture is fetched.
  if (catalog.reviewed !== true || !PROVIDERS.includes(catalog.provider)) throw new Error('ภาพสำนักยังไม่ผ่านการตรวจ');
  return { catalog, images: await loadPictures({ ...catalog.images }) };
}

/**
 * Used when the catalog doesn't describe the floor.
 */
const FLOOR = { centerX: 96, topY: 110, width: 176, height: 77 };

export function drawSakuraRoom(stage: Stage): void {
  const { ctx, zoom, world, sakuraArt } = stage;
  if (!world.dungeon || !sakuraArt) return;
  const { room } = sakuraArt.images;
  const { centerX, topY, width, height } = sakuraArt.catalog.images.room.floor ?? FLOOR;
  // On a map as wide as it is high, the ground's diamond is 72 pixels wide and 36 high per tile of
  // its side. With 22 tiles and a floor 176 pixels wide in the picture, the scale is 1584 / 176 =
  // 9.
  const sx = ((world.width * 72) / width) * zoom;
  const sy = ((world.height * 36) / height) * zoom;
  const at = stage.project(0, 0);
  // Puts the upper corner of the painted floor on the corner of tile (0, 0); walls in the picture
  // extend beyond it.
  ctx.drawImage(room, at.x - centerX * sx, at.y - topY * sy, room.width * sx, room.height * sy);
}

/**
 * Returns false, with nothing drawn, for other buildings and while the art is absent.
 */
export function drawSakuraBuilding(stage: Stage, building: MapBuilding, time = performance.now()): boolean {
  const { ctx, zoom, reduced, sakuraArt, hitAreas } = stage;
  if (building.service !== SCHOOL || !sakuraArt) return false;
  const { images, catalog } = sakuraArt;
  const { x, y, w, h } = building;
  const middle = stage.project(x + w / 2, y + h / 2);
  const box = sakuraBuildingDrawBox(building, catalog.images.building, images.building, middle, zoom);
  const alpha = ctx.globalAlpha;
  // Set before both the school and its banners, so that they fade together.
  ctx.globalAlpha = alpha * sakuraBuildingOpacity(stage, building, box);
  ctx.drawImage(images.building, ...box.crop, box.x, box.y, box.width, box.height);
  paintSakuraBuildingFlags(ctx, images.buildingFlags, catalog.images.building.banners, box, time, reduced);
  ctx.globalAlpha = alpha;
  // The clickable body is 70% of the picture's width, 35% to each side of the middle.
  const area = { x: middle.x, top: box.y, bottom: box.foot, halfWidth: 0.35 * box.width };
  hitAreas.push({ type: 'object', id: SCHOOL, shape: 'body', ...area });
  return true;
}

/**
 * The order matters: the boss has a kind too and would otherwise pass for a ronin on a run's map.
 */
function artOf({ id, dungeonBoss, kind }: CharacterView, world: MapRecord): 'keeper' | 'boss' | 'ronin' | undefined {
  if (id === 'sakura-keeper') return 'keeper';
  if (dungeonBoss) return 'boss';
  return kind && world.id.startsWith('sakura-run-') ? 'ronin' : undefined;
}

const DASH_MS = 300;
const LEAN = 0.07;

/** The boss's position during a dash. */
function dashPoint(stage: Stage, action: ActorAction, now: number): Point | undefined {
  const { type, kind, resolved, until = 0, x = 0, y = 0, facing = 0, length = 0 } = action;
  // Undefined makes the caller use the entity's own position: for other skills, before the dash is
  // resolved, once it is over and when motion is reduced.
  if (type !== 'sakuraSkill' || kind !== 'dash' || !resolved || now >= until || stage.reduced) return undefined;
  const since = now - (action.impactAt ?? action.strikeAt ?? 0);
  // Clamped at both ends: 150 ms into a dash of 10 tiles the boss is 5 tiles along, and after 300
  // ms it stays at the far end until the action ends.
  const way = length * Math.min(1, Math.max(0, since / DASH_MS));
  return stage.project(x + Math.cos(facing) * way, y + Math.sin(facing) * way);
}

/** How far the boss leans back before an attack. */
function leanOf({ type, at, strikeAt = at }: ActorAction, now: number): number {
  // An action without `strikeAt` has no wind-up, as the strike then falls on its start.
  if (type !== 'sakuraSkill' || now >= strikeAt) return 0;
  // A quarter of a sine wave, quick at first and slow near the end: halfway to the strike the lean
  // is about 0.05 of the full 0.07 radians.
  return -LEAN * Math.sin((Math.min(1, (now - at) / (strikeAt - at)) * Math.PI) / 2);
}

export function drawSakuraPerson(stage: Stage, entity: CharacterView, p: Point, height: number, now: number): boolean {
  const { ctx, reduced, world, sakuraArt, akumaSkills } = stage;
  const who = sakuraArt && artOf(entity, world);
  if (!who) return false;
  const { action } = entity;
  const at = (action && dashPoint(stage, action, now)) ?? p;
  // The animated avatar goes first; the still picture is drawn only if it painted nothing.
  if (who === 'boss' && akumaSkills?.paint(stage, entity, at, height, now)) return true;
  const image = sakuraArt.images[who];
  const { pivot, height: tall } = sakuraArt.catalog.images[who];
  const scale = height / tall;
  ctx.save();
  // The origin moves to the feet, so that the lean turns the body about them and the pivot lands
  // there.
  ctx.translate(at.x, at.y + 2);
  if (action && !reduced) ctx.rotate(leanOf(action, now));
  ctx.drawImage(image, -pivot[0] * scale, -pivot[1] * scale, image.width * scale, image.height * scale);
  ctx.restore();
  return true;
}

const PALE = '#ffe0b0';

/** Draws a warning circle on the floor. Its text is drawn above people. */
function drawCircle(stage: Stage, { x, y }: Point, radius: number, colour: string, label: string): void {
  const { ctx, zoom } = stage;
  const p = stage.project(x, y);
  // A circle on the tiles looks like an ellipse twice as wide as high. Its widest point lies on
  // the tiles' diagonal, hence the root of 2: a radius of 2 tiles gives about 102 by 51 pixels at
  // zoom 1.
  const rx = radius * Math.SQRT2 * 36 * zoom;
  ctx.beginPath();
  ctx.ellipse(p.x, p.y, rx, rx / 2, 0, 0, Math.PI * 2);
  // Opacity is appended as two hex digits, so the colour must have the form #rrggbb.
  ctx.fillStyle = `${colour}44`;
  ctx.fill();
  // Two lines, as the floor has nearly the same colour.
  for (const [line, lineWidth] of [
    ['#241612aa', 5],
    [`${colour}dd`, 2],
  ] as const) {
    ctx.strokeStyle = line;
    ctx.lineWidth = lineWidth;
    ctx.stroke();
  }
  stage.placeLabels.push(() => stage.text(label, p.x, p.y - 8, PALE, 12));
}

const { waves, seals } = SAKURA_RUN;
const SEAL_SECONDS = seals.holdMs / 1000;

function drawSeals(stage: Stage, stood: readonly number[] = []): void {
  seals.circles.forEach((circle, i) => {
    // Rounded down, so a seal turns green only when the full time has been reached. A seal without
    // a time counts as 0.
    const seconds = Math.min(SEAL_SECONDS, Math.floor((stood[i] ?? 0) / 1000));
    const colour = seconds === SEAL_SECONDS ? '#65b985' : '#ca9d6f';
    drawCircle(stage, circle, seals.radius, colour, `ผนึก ${i + 1} · ${seconds}/${SEAL_SECONDS}`);
  });
}

/** Draws the area that a skill hits, and then its trace in the air. */
function drawSlash(stage: Stage, slash: BossSkillShape): void {
  const { ctx, project } = stage;
  const { x, y, facing, length, kind, resolved, name } = slash;
  const outline = bossSkillOutline(slash);
  ctx.save();
  tracePolygon(ctx, project, outline);
  // Red warns of the blow; pale gold shows that it has landed.
  ctx.fillStyle = resolved ? '#ffe1a366' : '#e9445544';
  ctx.fill();
  ctx.strokeStyle = resolved ? '#fff0c9' : '#f47985';
  ctx.lineWidth = 2;
  ctx.stroke();
  const ahead = (share: number): Point => ({
    x: x + Math.cos(facing) * length * share,
    y: y + Math.sin(facing) * length * share,
  });
  if (resolved) {
    ctx.beginPath();
    // An arc's trace follows its outline, any other skill's runs straight from its start to its
    // full length. Both are raised 20 pixels above the floor.
    for (const point of kind === 'arc' ? outline : [{ x, y }, ahead(1)]) {
      const p = project(point.x, point.y);
      ctx.lineTo(p.x, p.y - 20);
    }
    ctx.strokeStyle = '#fff6da';
    ctx.lineWidth = 5;
    ctx.stroke();
  }
  ctx.restore();
  // The label is queued after `restore`, since it doesn't depend on the settings made here.
  if (!name) return;
  const middle = ahead(0.5);
  const p = project(middle.x, middle.y);
  stage.placeLabels.push(() => stage.text(name, p.x, p.y - 12, PALE, 12));
}

export function drawSakuraObjectives(stage: Stage): void {
  // The empty object stands for a player outside a dungeon or a state that hasn't arrived, and
  // leaves `run` undefined.
  const { run } = stage.state?.self.dungeon ?? ({} as Partial<DungeonView>);
  if (!run) return;
  if (run.phase === 'room' && run.room === 'waves') drawCircle(stage, waves.circle, waves.radius, '#d7b765', 'รวมพล');
  if (run.phase === 'room' && run.room === 'seals') drawSeals(stage, run.seals);
  // Not tied to a room or phase: a skill is shown whenever the run reports one.
  if (run.slash) drawSlash(stage, run.slash);
}

/** Draws a moving light at the school's gate, so that it is noticed. */
function drawGateLight({ ctx, zoom, reduced, world, project }: Stage, time: number): void {
  // The gate is looked up on the current map, so maps without it get no light.
  const gate = objectsOn(world.id).find(({ id }) => id === SCHOOL);
  if (!gate) return;
  const { x, y } = project(gate.x, gate.y);
  drawPortalRing(ctx, x, y, 35 * zoom, time, { reduced, still: reduced });
}

/**
 * The school's art is needed on two kinds of map, in the dungeon and at khlongtoei, so its slot is
 * listed twice. Only the dungeon also asks for the boss's avatar.
 */
export const SAKURA: Painter = {
  order: -1,
  art: [
    { slot: 'sakuraArt', when: (map) => map.dungeon, load: loadSakuraScene },
    { slot: 'sakuraArt', when: ({ id }) => id === 'khlongtoei', load: loadSakuraScene, optional: true },
    { slot: 'akumaSkills', when: (map) => map.dungeon, load: loadAkumaSkills, optional: true },
  ],
  room: { when: (map, { sakuraArt }) => map.dungeon && sakuraArt, draw: drawSakuraRoom },
  // The marks are drawn after the light and so lie over it.
  ground(stage, time) {
    drawGateLight(stage, time);
    drawSakuraObjectives(stage);
  },
  building: drawSakuraBuilding,
  // The dash and the lean compare the time with that in the action, so both must come from the
  // server's clock.
  body: (stage, { entity, point, height }) => drawSakuraPerson(stage, entity, point, height, serverTime(stage)),
};
