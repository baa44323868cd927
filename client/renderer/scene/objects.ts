/*
 * Draws one world object per call and leaves its label and click area in lists on the stage.
 * Registered painters get the first try, and the first one that returns true ends the work.
 * Otherwise a few ids and kinds have their own drawing, people go through the stage's character
 * drawing, and whatever is left gets a plain marker. Positions come from `stage.project`, so the
 * offsets around them are screen pixels, scaled by `zoom` where they must follow the scenery.
 */
import { EDGE_NAMES } from '../../../shared/world/world.ts';
import type { SeenObject } from '../../../shared/world/standing-objects.ts';
import type { Point, WorldObject } from '../../../shared/types/world.ts';
import { rowsOf } from '../painters.ts';
import { standsStill, viewOf } from '../people/actor-views.ts';
import type { CharacterView, Stage } from '../surface.ts';

const AMBER = '#e1ba78';
const INN_GREEN = '#b3c5a0';
const QUEST_GREEN = '#71e58c';
const CACHE_SAND = '#d2bd8a';
const PORTAL_BLUE = '#a8dcff';

/** NPCs are objects with the fields of characters, except that `action` is what the player can do with them. */
export const asPerson = (object: SeenObject): CharacterView => object as CharacterView;
const asObject = (person: SeenObject): WorldObject => person as WorldObject;

/**
 * Kinds that count as standing still even when the object has no `npc` flag.
 */
const STILL_KINDS = new Set(['medic', 'motorbike-taxi']);

/** NPCs don't move, in the painters of places either. */
function still(object: WorldObject): WorldObject | undefined {
  const person = asPerson(object);
  // Undefined tells `drawObject` to hand the original object and the running time to the painters.
  if (!standsStill(person, Boolean(object.npc) || STILL_KINDS.has(object.kind))) return undefined;
  return asObject(viewOf(person, true).shown);
}

export function drawObject(stage: Stage, object: WorldObject, time: number, dt: number): void {
  const standing = still(object);
  // A still person is passed with time 0, so that painters that animate by time show the same
  // moment in every frame.
  for (const paint of rowsOf('object')) if (paint(stage, standing ?? object, standing ? 0 : time)) return;
  // Fishing spots are left entirely to the registered painters; if none took this one, it gets no
  // marker, label or click area.
  if (object.id.startsWith('fishing-spot')) return;
  const p = stage.project(object.x, object.y);
  if (object.id === 'fishing-keeper') return drawFishingKeeper(stage, object, time, dt, p);
  if (object.kind === 'canal77-cache') return drawCache(stage, object, p);
  // The ring comes before the figure, which therefore covers it. `some` stops at the first match,
  // so several quests still give one ring.
  if (rowsOf('quest').some((hasQuest) => hasQuest(stage, object)))
    stage.ring(p.x, p.y, 25 * stage.zoom, QUEST_GREEN, 2.5);

  if (object.npc || object.kind === 'citizen') {
    stage.drawCharacter(asPerson(object), dt, time, true);
    for (const draw of rowsOf('beside')) draw(stage, object, p);
  } else if (object.kind === 'service') drawService(stage, object, p);
  else if (object.kind === 'medic') stage.drawCharacter(medic(object), dt, time, true);
  else if (object.kind === 'portal') drawPortal(stage, object, time, p);
  else drawMarker(stage, object, p);
}

function drawFishingKeeper(stage: Stage, object: WorldObject, time: number, dt: number, p: Point): void {
  stage.drawCharacter(asPerson(object), dt, time, true);
  const y = p.y + 22 * stage.zoom;
  stage.queuePlaceLabel(object, () => stage.text('ลุงชื่น · ร้านเบ็ด · ขายปลา', p.x, y, undefined, 13));
}

function drawCache(stage: Stage, { id, label }: WorldObject, { x, y }: Point): void {
  const { zoom } = stage;
  stage.sprite('crate', x, y + 5, 42 * zoom);
  // Pushed directly and not through `queuePlaceLabel`, so this label doesn't depend on how near
  // the player is.
  stage.placeLabels.push(() => stage.text(label, x, y + 22 * zoom, CACHE_SAND, 11));
  // The circle is centred above the floor point, so that it covers the crate and not the ground
  // before it.
  stage.hitAreas.push({ type: 'object', id, x, y: y - 14 * zoom, radius: 28 * zoom });
}

/**
 * One copy per medic, so that the same object is drawn in every frame instead of a new one. The
 * entry disappears with its world object; later changes to that object don't reach the copy.
 */
const medics = new WeakMap<WorldObject, CharacterView>();

function medic(object: WorldObject): CharacterView {
  let person = medics.get(object);
  if (!person) medics.set(object, (person = { ...asPerson(object), name: 'หมอนิด', facing: 0.6 }));
  return person;
}

/** Draws the sign of a shop above the buildings, so that its door can be found. */
function drawService(stage: Stage, object: WorldObject, p: Point): void {
  const { ctx, zoom, world, hitAreas } = stage;
  const { id, label, service, artAnchor, hiddenMarker } = object;
  // In these worlds the picture of the place replaces the marker: there is at most a label, with
  // neither ring nor click area from here.
  if (world.expansion && (artAnchor || hiddenMarker)) {
    if (hiddenMarker) return;
    // `artAnchor` must be set here, as the condition above needs one of the two and `hiddenMarker`
    // has already returned.
    const at = stage.project(artAnchor!.x, artAnchor!.y);
    stage.queuePlaceLabel(object, () => stage.text(label, at.x, at.y + 20 * zoom, AMBER, 13));
    return;
  }
  const colour = service === 'inn' ? INN_GREEN : AMBER;
  stage.ring(p.x, p.y, 21 * zoom, colour, 2);
  // Ten pixels per character with a minimum: 8 characters give 135, 20 give 200.
  const width = Math.max(135, 10 * label.length);
  const y = p.y - 56 * zoom;
  // The sign's click area is added inside the callback, so it exists only if the sign is really
  // drawn. The door's own area below doesn't wait for that.
  stage.queuePlaceLabel(object, () => {
    ctx.fillStyle = '#141b18e8';
    ctx.fillRect(p.x - width / 2, y - 18, width, 42);
    ctx.strokeStyle = colour;
    ctx.lineWidth = 1;
    ctx.strokeRect(p.x - width / 2, y - 18, width, 42);
    stage.text(label, p.x, y - 3, colour, 11);
    stage.text('คลิกเพื่อเข้า · เปิดบริการ', p.x, y + 20, undefined, 13);
    hitAreas.push({ type: 'object', id, x: p.x, y, radius: width / 2 });
  });
  hitAreas.push({ type: 'object', id, x: p.x, y: p.y, radius: 26 });
}

/** Draws a portal as light on the ground with rising particles. */
function drawPortal(stage: Stage, object: WorldObject, time: number, p: Point): void {
  const { ctx, zoom, width, height: viewHeight, reduced } = stage;
  const height = 34 * zoom;
  // Below the view, the top of the light counts, not its foot. With zoom 1 and a view 600 high, a
  // portal at y = 630 is still drawn, since its light reaches up to 596; at 635 it is skipped.
  if (p.x < -100 || p.x > width + 100 || p.y < -30 || p.y - height > viewHeight) return;
  const story = Boolean(object.factoryStoryEntrance);
  // With reduced motion the sine is 0 and the outer ring rests at its middle radius, 28 or 21.
  // Otherwise it swings by 3 either way, once in about 4.1 seconds.
  const phase = reduced ? 0 : time / 650;
  stage.ring(p.x, p.y, (story ? 18 : 25) * zoom, PORTAL_BLUE, 2);
  stage.ring(p.x, p.y, ((story ? 21 : 28) + 3 * Math.sin(phase)) * zoom, PORTAL_BLUE, 1);
  if (!story) drawMotes(ctx, p, height, zoom, reduced ? undefined : time);
  stage.queuePlaceLabel(object, () => {
    stage.text(object.label, p.x, p.y - height - 6 * zoom, undefined, 13);
    stage.text(wayThrough(object, story), p.x, p.y + 25 * zoom, undefined, 8);
  });
  stage.hitAreas.push({ type: 'object', id: object.id, x: p.x, y: p.y, radius: 32 * zoom });
}

function wayThrough({ edge }: WorldObject, story: boolean): string {
  if (story) return 'เข้าห้องภารกิจ';
  return edge ? `ขอบ${EDGE_NAMES[edge]} · เดินข้ามพื้นที่` : 'เดินเข้าแสงเพื่อวาร์ป';
}

function drawMotes(
  ctx: CanvasRenderingContext2D,
  { x, y }: Point,
  height: number,
  zoom: number,
  time: number | undefined,
): void {
  // The caller may already have lowered the alpha for a faded record, so the motes multiply this
  // value and put it back at the end.
  const alpha = ctx.globalAlpha;
  ctx.fillStyle = PORTAL_BLUE;
  for (let i = 0; i < 5; i++) {
    // The motes are a fifth of the way apart and start again at the bottom. At time 950, the first
    // is at 0.5 and the fourth at 1.1 % 1 = 0.1.
    const rise = time === undefined ? 0.5 : (time / 1900 + 0.2 * i) % 1;
    // Zero at both ends of the way, so the jump from top to bottom can't be seen.
    ctx.globalAlpha = alpha * 0.8 * Math.sin(rise * Math.PI);
    const left = Math.round(x + 22 * zoom * Math.sin(2.4 * i + rise));
    ctx.fillRect(left, Math.round(y - 0.85 * rise * height), 2 * zoom, 3 * zoom);
  }
  ctx.globalAlpha = alpha;
}

/** Draws other usable objects, such as crates and training posts. */
function drawMarker(stage: Stage, { id, kind, label, x, y }: WorldObject, p: Point): void {
  const { zoom } = stage;
  const supply = kind === 'supply';
  if (supply) stage.sprite('crate', p.x, p.y + 5, 44 * zoom);
  stage.ring(p.x, p.y, 18 * zoom, '#dbd9bb55', 1);
  const glyph = kind === 'training' ? 'ϟ' : supply ? '+' : '⌖';
  stage.text(glyph, p.x, p.y - (supply ? 42 : 18) * zoom, undefined, 20);
  // Only the position is passed on, so the distance is measured to the point itself.
  stage.queuePlaceLabel({ x, y }, () => stage.text(label, p.x, p.y + 28, undefined, 13));
  stage.hitAreas.push({ type: 'object', id, x: p.x, y: p.y - 10, radius: 27 });
}
