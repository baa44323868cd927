import type { DrawRecord } from '../surface.ts';

/**
 * Sorts records from back to front. Most are sorted by depth, equal ones as listed. People are also compared with
 * buildings, fences and other long things, for which one depth isn't enough: whoever stands beyond a front edge of the
 * thing's ground is drawn in front of it, and everybody else on its strip of the screen behind it.
 */
export function orderSceneDraws(records: readonly DrawRecord[], owner: object = records): DrawRecord[] {
  const known = orders.get(owner);
  if (known?.bypass) {
    known.bypass--;
    return inOrder(records, sorted(records));
  }
  if (records.some((record) => record.position?.walking)) {
    orders.delete(owner);
    return inOrder(records, sorted(records));
  }
  const values = valuesOf(records);
  if (known && sameValues(known.values, values)) {
    known.misses = 0;
    return inOrder(records, known.order);
  }
  if (known && known.misses >= 1) {
    orders.set(owner, { ...NOTHING, bypass: BYPASS });
    return inOrder(records, sorted(records));
  }
  const order = sorted(records).slice();
  if (new Set(records).size < records.length) orders.delete(owner);
  else
    orders.set(owner, {
      values: values.slice(),
      order,
      misses: known?.values.length ? known.misses + 1 : 0,
      bypass: 0,
    });
  return inOrder(records, order);
}

/** The last result for a list, valid while nothing moves. */
interface KnownOrder {
  values: Float64Array;
  order: Int32Array;
  /** Consecutive calls with changed values; after two, caching is paused for a while. */
  misses: number;
  bypass: number;
}

const BYPASS = 30;
const NOTHING: KnownOrder = { values: new Float64Array(), order: new Int32Array(), misses: 0, bypass: 0 };
const VALUES = 9;
const orders = new WeakMap<object, KnownOrder>();

const inOrder = (records: readonly DrawRecord[], order: Int32Array): DrawRecord[] => {
  const result = new Array<DrawRecord>(records.length);
  for (let i = 0; i < records.length; i++) result[i] = records[order[i]!]!;
  return result;
};

/** Overwritten by each call. */
let latest = new Float64Array();

function valuesOf(records: readonly DrawRecord[]): Float64Array {
  if (latest.length !== records.length * VALUES) latest = new Float64Array(records.length * VALUES);
  let at = 0;
  for (const { depth, position: moving, stands, occluder } of records) {
    const position = moving ?? stands;
    latest[at] = depth;
    latest[at + 1] = position ? 1 : 0;
    latest[at + 2] = position?.x ?? 0;
    latest[at + 3] = position?.y ?? 0;
    latest[at + 4] = occluder ? 1 : 0;
    latest[at + 5] = occluder?.left ?? 0;
    latest[at + 6] = occluder?.right ?? 0;
    latest[at + 7] = occluder?.top ?? 0;
    latest[at + 8] = occluder?.bottom ?? 0;
    at += VALUES;
  }
  return latest;
}

function sameValues(a: Float64Array, b: Float64Array): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) if (!Object.is(a[i], b[i])) return false;
  return true;
}

/** People this far beside a building are still compared with it, in tiles across the screen. */
const BESIDE = 0.6;

/** Buffers reused between frames. Records are identified by their rank in the order by depth. */
let rankOf = new Int32Array();
let byRank = new Int32Array();
let result = new Int32Array();
/** For each rank: how many records must come before it, whether it is placed, and its first link to a later one. */
let waitsFor = new Int32Array();
let placed = new Uint8Array();
let firstEdge = new Int32Array();
let edgeTo = new Int32Array();
let nextEdge = new Int32Array();
let heap = new Int32Array();
let edges = 0;
let personX = new Float64Array();
let personY = new Float64Array();
let personRank = new Int32Array();

function makeRoom(size: number): void {
  if (rankOf.length >= size) return;
  const room = size * 2;
  rankOf = new Int32Array(room);
  byRank = new Int32Array(room);
  result = new Int32Array(room);
  waitsFor = new Int32Array(room);
  placed = new Uint8Array(room);
  firstEdge = new Int32Array(room);
  heap = new Int32Array(room);
  personX = new Float64Array(room);
  personY = new Float64Array(room);
  personRank = new Int32Array(room);
}

function makeEdgeRoom(count: number): void {
  if (edgeTo.length > count) return;
  const more = new Int32Array(Math.max(256, count * 2));
  more.set(edgeTo);
  edgeTo = more;
  const next = new Int32Array(more.length);
  next.set(nextEdge);
  nextEdge = next;
}

/** The records' indices in drawing order; overwritten by the next call. */
function sorted(records: readonly DrawRecord[]): Int32Array {
  const count = records.length;
  makeRoom(count);
  const ranks = byRank.subarray(0, count);
  for (let i = 0; i < count; i++) ranks[i] = i;
  ranks.sort((a, b) => records[a]!.depth - records[b]!.depth || a - b);
  for (let rank = 0; rank < count; rank++) rankOf[ranks[rank]!] = rank;
  return constrain(records) ? untangle(count) : ranks;
}

/** Collects pairs of records whose order matters; returns whether there are any. */
function constrain(records: readonly DrawRecord[]): boolean {
  const count = records.length;
  let buildings = 0;
  for (let i = 0; i < count; i++) if (records[i]!.occluder) buildings++;
  if (!buildings) return false;
  const people = findPeople(records);
  waitsFor.fill(0, 0, count);
  firstEdge.fill(-1, 0, count);
  edges = 0;
  for (let i = 0; i < count; i++) {
    const bounds = records[i]!.occluder;
    if (bounds) sortAround(rankOf[i]!, bounds, people);
  }
  return edges > 0;
}

/** Copies all positions into arrays of numbers, which are faster to compare. */
function findPeople(records: readonly DrawRecord[]): number {
  let people = 0;
  for (let i = 0; i < records.length; i++) {
    const place = records[i]!.position ?? records[i]!.stands;
    if (!place) continue;
    personX[people] = place.x;
    personY[people] = place.y;
    personRank[people++] = rankOf[i]!;
  }
  return people;
}

function sortAround(building: number, bounds: NonNullable<DrawRecord['occluder']>, people: number): void {
  const { right, bottom } = bounds;
  const from = bounds.left - bottom - BESIDE;
  const to = right - bounds.top + BESIDE;
  makeEdgeRoom(edges + people);
  for (let i = 0; i < people; i++) {
    const x = personX[i]!;
    const y = personY[i]!;
    if (x - y < from || x - y > to || personRank[i] === building) continue;
    const inFront = x >= right || y >= bottom;
    const first = inFront ? building : personRank[i]!;
    const then = inFront ? personRank[i]! : building;
    edgeTo[edges] = then;
    nextEdge[edges] = firstEdge[first]!;
    firstEdge[first] = edges++;
    waitsFor[then]!++;
  }
}

/** Repeatedly takes the lowest rank that nothing must precede, or, in a cycle, the lowest one left. */
function untangle(count: number): Int32Array {
  placed.fill(0, 0, count);
  let size = 0;
  for (let rank = 0; rank < count; rank++) if (!waitsFor[rank]) push(size++, rank);
  let lowest = 0;
  for (let i = 0; i < count; i++) {
    while (placed[lowest]) lowest++;
    const rank = size ? pop(size--) : lowest;
    placed[rank] = 1;
    result[i] = byRank[rank]!;
    for (let edge = firstEdge[rank]!; edge >= 0; edge = nextEdge[edge]!) {
      const then = edgeTo[edge]!;
      if (--waitsFor[then]! === 0 && !placed[then]) push(size++, then);
    }
  }
  return result.subarray(0, count);
}

function push(at: number, rank: number): void {
  while (at > 0) {
    const parent = (at - 1) >> 1;
    if (heap[parent]! <= rank) break;
    heap[at] = heap[parent]!;
    at = parent;
  }
  heap[at] = rank;
}

function pop(size: number): number {
  const top = heap[0]!;
  const last = heap[size - 1]!;
  const end = size - 1;
  let at = 0;
  for (let child = 1; child < end; child = 2 * at + 1) {
    if (child + 1 < end && heap[child + 1]! < heap[child]!) child++;
    if (heap[child]! >= last) break;
    heap[at] = heap[child]!;
    at = child;
  }
  heap[at] = last;
  return top;
}
