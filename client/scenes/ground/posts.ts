import { holds } from '../../../shared/districts/footprint.ts';
import { PICNIC_TABLES } from '../../../shared/town/picnic.ts';
import type { MapRecord, MapRoad, Point } from '../../../shared/types/world.ts';
import { blocked, objectsOn } from '../../../shared/world/world.ts';

/** Positions of lamps and poles along roads, which ground details must avoid. */

const TOWN = 'shelter';
/** In tiles. */
export const SPACING = 7;
const VERGE = 0.35;
/** Minimum distance to doors, tables and other lamps. */
const CLEAR = 1.6;
const APART = 4;

export const hasStreets = ({ indoor, floor, dungeon, canal77, flowerMarket, roads }: MapRecord): boolean =>
  !(indoor || floor || dungeon || canal77 || flowerMarket) && roads.length > 0;

export interface Post extends Point {
  road: MapRoad;
  /** On the side of the road away from the viewer. */
  far: boolean;
}

/** Possible positions along a road, one side after the other. */
function* alongRoad(road: MapRoad): Generator<Post> {
  const { x, y, w, h } = road;
  const alongX = w > h;
  for (let i = 0, at = SPACING / 2; at < Math.max(w, h); i++, at += SPACING) {
    const far = i % 2 === 0;
    const across = far ? -VERGE : Math.min(w, h) + VERGE;
    yield { ...(alongX ? { x: x + at, y: y + across } : { x: x + across, y: y + at }), road, far };
  }
}

/** Where lamps and poles stand. */
export function postsOf(map: MapRecord): Post[] {
  if (!hasStreets(map)) return [];
  const { id, width, height, roads, trainingYard } = map;
  const closed = [...roads, ...(trainingYard ? [trainingYard] : [])];
  const isFar = ({ x, y }: Point, things: readonly Point[], distance: number): boolean =>
    things.every((thing) => Math.hypot(thing.x - x, thing.y - y) > distance);
  const kept = [...objectsOn(id), ...(id === TOWN ? PICNIC_TABLES : [])];
  const posts: Post[] = [];
  for (const post of roads.flatMap((road) => (road.shape ? [] : [...alongRoad(road)]))) {
    const { x, y } = post;
    const inside = x > 1 && y > 1 && x < width - 1 && y < height - 1;
    const free = inside && !blocked(x, y, id) && !closed.some((area) => holds(area, x, y));
    if (free && isFar(post, kept, CLEAR) && isFar(post, posts, APART)) posts.push(post);
  }
  return posts;
}
