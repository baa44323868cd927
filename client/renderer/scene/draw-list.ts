/*
 * Builds the list of things to draw in a frame, each with a depth and a function that paints it
 * later. `DrawList.assemble` puts the permanent records first and then passes markers, objects,
 * drops, pets, enemies and players through one `Crowd` each. A crowd keeps a `LiveDraw` per id, so
 * a thing's arrival state survives between frames, while the writers at the end of `DrawList`
 * refresh its position and depth. Sorting and painting are left to the caller.
 */
import type { Drop } from '../../../shared/types/actors.ts';
import type { MapBuilding, MapProp, MapRecord, Point, WorldObject } from '../../../shared/types/world.ts';
import { buildingBounds } from '../../../shared/world/world.ts';
import { drawSurvivorMarker, survivorWorldMarkers } from '../combat/survivor-markers.ts';
import type { WorldMarker } from '../combat/survivor-markers.ts';
import { rowsOf } from '../painters.ts';
import type { Renderer } from '../renderer.ts';
import { shownTime } from '../server-time.ts';
import type { CharacterView, DrawRecord } from '../surface.ts';
import { townBuildingVisible, UNDRAWN } from './buildings.ts';
import { scenePointVisible } from './culling.ts';
import { asPerson } from './objects.ts';

/** Nobody stays unseen for longer because of what they wear. */
const DRESSING_MS = 1500;

/** Buildings that are only footprints of things drawn elsewhere. */
const isUndrawn = ({ style }: MapBuilding): boolean => UNDRAWN.has(style) || style === 'news-van';

/** Records of permanent things; equal depths are drawn in this order. */
export function staticDraws(stage: Renderer, map: MapRecord): DrawRecord[] {
  return [
    ...map.buildings.map((building) => buildingDraw(stage, building)),
    ...rowsOf('standing').flatMap((standing) => standing(stage, map)),
    ...map.props.map((prop) => propDraw(stage, map, prop)),
  ];
}

function buildingDraw(stage: Renderer, building: MapBuilding): DrawRecord {
  const { x, y, w, h } = building;
  // Without a registered depth, a building at 2, 3 that is 2 wide and 1 high gets 7.5, just less
  // than somebody at its corner 4, 4, whose depth is 8. One with a registered depth gets no
  // occluder.
  const among = depthAmongPeople(building);
  return {
    depth: among ?? x + y + w + h - 0.5,
    // The time is read when painting, so a record kept over several frames still gets the current
    // one.
    draw: () => stage.drawBuilding(building, stage.frameTime),
    visible: () => townBuildingVisible(stage, building),
    alwaysVisible: true,
    occluder: among === undefined && !isUndrawn(building) ? buildingBounds(building) : undefined,
  };
}

function depthAmongPeople(building: MapBuilding): number | undefined {
  for (const depthOf of rowsOf('buildingDepth')) {
    const depth = depthOf(building);
    // Compares with undefined because 0 is a valid depth.
    if (depth !== undefined) return depth;
  }
  return undefined;
}

function boundsOfProp(map: MapRecord, prop: MapProp): DrawRecord['occluder'] {
  for (const boundsOf of rowsOf('propBounds')) {
    const bounds = boundsOf(map, prop);
    if (bounds) return bounds;
  }
  return undefined;
}

const propDraw = (stage: Renderer, map: MapRecord, prop: MapProp): DrawRecord => ({
  depth: prop.x + prop.y,
  stands: prop,
  occluder: boundsOfProp(map, prop),
  draw() {
    // A prop that no registered painter takes is drawn as a car.
    for (const paint of rowsOf('prop')) if (paint(stage, prop)) return;
    const p = stage.project(prop.x, prop.y);
    stage.sprite('car', p.x, p.y + 12 * stage.zoom, 118 * stage.zoom);
  },
  visible: () => scenePointVisible(stage, prop),
});

/** A record that is reused from frame to frame for the same thing. */
class LiveDraw<Thing extends Point & { id: string }> implements DrawRecord {
  depth = 0;
  /**
   * Undefined makes `visible` true wherever the thing is.
   */
  position: DrawRecord['position'];
  readonly visionKey: string;
  visionSelf = false;
  alwaysVisible = false;
  /**
   * Undefined until `living` first sets it, which tells a new record from one whose arrival is
   * over (false).
   */
  arrives: boolean | undefined;
  isDressing = false;
  /** The frame in which it could first have been drawn. */
  came = 0;
  /**
   * Set by `place`, which every writer must call before the record is drawn or removed.
   */
  thing!: Thing;
  /** The last frame that contained the thing. */
  frame = 0;
  protected readonly stage: Renderer;
  private readonly paint: (thing: Thing) => void;

  constructor(stage: Renderer, visionKey: string, paint: (thing: Thing) => void) {
    this.stage = stage;
    this.visionKey = visionKey;
    this.paint = paint;
  }

  draw(): void {
    // The arrival ends once `newcomers.show` returns true; from then on the thing is painted
    // directly.
    if (this.arrives) this.arrives = !this.stage.newcomers.show(() => this.paint(this.thing));
    else this.paint(this.thing);
  }

  visible(): boolean {
    return !this.position || this.visionSelf || scenePointVisible(this.stage, this.position);
  }

  place(thing: Thing, at: Point & { walking?: boolean }): this {
    this.thing = thing;
    // Keeps the given point itself, not a copy.
    this.position = at;
    this.depth = at.x + at.y;
    return this;
  }
}

/** The records of one kind of thing, in a constant order, so that those at equal depth don't flicker. */
class Crowd<Thing extends Point & { id: string }> {
  /**
   * A Map keeps the order of insertion, so a known thing holds its place even if a snapshot lists
   * it elsewhere. One that leaves and returns goes to the end.
   */
  private readonly draws = new Map<string, LiveDraw<Thing>>();
  private readonly stage: Renderer;
  private readonly key: string;
  private readonly paint: (thing: Thing) => void;
  private frame = 0;

  constructor(stage: Renderer, key: string, paint: (thing: Thing) => void) {
    this.stage = stage;
    this.key = key;
    this.paint = paint;
  }

  /**
   * Marks the record of each listed thing with the number of this call, then removes those left
   * unmarked. Two things with the same id share one record, and the later one wins. A removed
   * record loses its state, so somebody who comes back arrives anew.
   */
  list(things: readonly Thing[] | undefined, into: DrawRecord[], write: (draw: LiveDraw<Thing>, thing: Thing) => void) {
    this.frame++;
    for (const thing of things ?? []) {
      let draw = this.draws.get(thing.id);
      if (!draw) this.draws.set(thing.id, (draw = new LiveDraw(this.stage, this.key + thing.id, this.paint)));
      draw.frame = this.frame;
      write(draw, thing);
    }
    // Deleting the current entry while iterating over a Map is allowed and skips no others.
    for (const draw of this.draws.values())
      if (draw.frame === this.frame) into.push(draw);
      else this.draws.delete(draw.thing.id);
  }
}

/** Collects everything to draw in a frame. */
export class DrawList {
  private readonly stage: Renderer;
  private readonly records: DrawRecord[] = [];
  private readonly markers: Crowd<WorldMarker>;
  private readonly objects: Crowd<WorldObject>;
  private readonly drops: Crowd<Drop>;
  private readonly pets: Crowd<CharacterView>;
  private readonly enemies: Crowd<CharacterView>;
  private readonly players: Crowd<CharacterView>;
  private markersOf: unknown;
  private markerRows: WorldMarker[] = [];
  dt = 0;

  constructor(stage: Renderer) {
    this.stage = stage;
    // Reads `dt` and the frame time when painting, so `assemble` must have run for the frame
    // before its records are drawn.
    const person = (who: CharacterView): void => stage.drawCharacter(who, this.dt, stage.frameTime!);
    this.markers = new Crowd(stage, '', (marker) => drawSurvivorMarker(stage, marker));
    this.objects = new Crowd(stage, 'object:', (object) => stage.drawObject(object, stage.frameTime!, this.dt));
    this.drops = new Crowd(stage, 'drop:', (drop) => stage.drawDrop(drop));
    this.pets = new Crowd(stage, 'pet:', (pet) => stage.drawPet(pet, this.dt, stage.frameTime!));
    this.enemies = new Crowd(stage, 'entity:', person);
    this.players = new Crowd(stage, 'entity:', person);
  }

  /** The returned list is reused in the next frame. */
  assemble(dt: number): DrawRecord[] {
    const { stage, records } = this;
    const { state, avatar } = stage;
    this.dt = dt;
    records.length = 0;
    records.push(...stage.staticDraws());
    if (!state) return records;
    // Markers are derived once per snapshot, not per frame. This relies on each snapshot being a
    // new object.
    if (this.markersOf !== state) {
      this.markersOf = state;
      this.markerRows = survivorWorldMarkers(state);
    }
    this.markers.list(this.markerRows, records, this.still);
    this.objects.list(stage.standingObjects, records, this.standing);
    const now = shownTime(stage);
    if (avatar?.fallenDraws) records.push(...avatar.fallenDraws(stage.ctx, stage, now));
    const doomed = avatar?.doomed?.(now) ?? [];
    // Drops that belong to a doomed enemy are held back for as long as that enemy is listed as
    // doomed.
    const lies = ({ id }: Drop): boolean => !doomed.some(({ drops }) => drops.has(id));
    this.drops.list(doomed.length ? state.drops?.filter(lies) : state.drops, records, this.still);
    this.pets.list(state.pets, records, this.moving);
    const standing = doomed.map(({ entity }) => entity);
    // Doomed enemies are added to the living ones so that they are still drawn. If one is also in
    // the snapshot, the doomed entity is written last and replaces it.
    this.enemies.list(doomed.length ? [...(state.enemies ?? []), ...standing] : state.enemies, records, this.living);
    this.players.list(stage.shownPlayers, records, this.living);
    return records;
  }

  private readonly still = <Thing extends Point & { id: string }>(draw: LiveDraw<Thing>, thing: Thing): void =>
    void draw.place(thing, thing);

  private readonly moving = (draw: LiveDraw<CharacterView>, entity: CharacterView): void =>
    void draw.place(entity, this.stage.entityPosition(entity));

  private readonly standing = (draw: LiveDraw<WorldObject>, object: WorldObject): void => {
    const person = asPerson(object);
    // People are placed by `entityPosition`, other objects at their own coordinates.
    draw.place(object, object.npc || object.kind === 'citizen' ? this.stage.entityPosition(person) : object);
    draw.alwaysVisible = Boolean(object.npcDefender) || this.isBusy(person);
    if (!object.factoryStoryEntrance) return;
    // Must follow `place`, which would set the position again. Without a position the entrance
    // passes the visibility test, and the doorway's depth, if given, replaces its own.
    draw.position = undefined;
    draw.depth = object.factoryDoorway?.drawDepth ?? draw.depth;
  };

  private readonly living = (draw: LiveDraw<CharacterView>, entity: CharacterView): void => {
    draw.place(entity, this.stage.entityPosition(entity));
    draw.visionSelf = entity.id === this.stage.state!.self.id;
    // Assigned only while undefined; a plain assignment would restart the arrival in every frame.
    // The own player never arrives.
    draw.arrives ??= !draw.visionSelf;
    const busy = this.isBusy(entity);
    draw.alwaysVisible = Boolean(entity.kind || entity.npcDefender) || busy;
    draw.isDressing = draw.arrives && !entity.kind && !busy && this.isDressing(draw, entity);
    const bed = this.bedOf(entity);
    if (!bed) return;
    draw.position = undefined;
    // A sleeper is ordered by the middle of the bed, or by their own coordinates where that is
    // unknown: a middle at 4, 6 gives depth 12.
    draw.depth = (bed.cx ?? entity.x) + (bed.cy ?? entity.y) + 2;
  };

  /** What players wear is mostly there within moments: somebody new is seen as they are, not in something else first. */
  private isDressing(draw: LiveDraw<CharacterView>, entity: CharacterView): boolean {
    const { frameTime = 0, avatar } = this.stage;
    // The wait starts when this is first asked. Starting at 5000, somebody can still count as
    // dressing at 6000, but no longer at 6500, even if their art isn't there yet.
    draw.came ||= frameTime;
    return frameTime - draw.came < DRESSING_MS && Boolean(avatar?.isDressing?.(entity));
  }

  private isBusy({ action }: CharacterView): boolean {
    // Compares with the snapshot's time, not the browser's clock. Without an action the end is 0,
    // so the person isn't busy.
    return (action?.until ?? 0) > this.stage.state!.time;
  }

  private bedOf({ id, resting, kind }: CharacterView): { cx?: number; cy?: number } | undefined {
    // A sleeper without a bed yields an empty object instead of undefined, so `living` still
    // treats them as lying down.
    if (resting?.phase === 'sleeping') return resting.bed ?? {};
    // Only the first registered row is asked, and its answer is final even if undefined.
    if (!kind) for (const rising of rowsOf('risingFrom')) return rising(this.stage, id);
    return undefined;
  }
}
