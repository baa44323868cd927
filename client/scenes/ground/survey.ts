/*
 * Classifies each tile of a map once, in the constructor, and answers later questions from that
 * list. Planning asks it for the kind of single tiles, while `outline` joins the tiles of a kind
 * into a path. Kerbs and banks are not stored but worked out from the neighbours on request.
 */
import { expansionRoadContains } from '../../../shared/districts/expansion-road-shapes.ts';
import { holds } from '../../../shared/districts/footprint.ts';
import type { MapRecord, Point, Rect } from '../../../shared/types/world.ts';
import { within } from '../../../shared/world/collision.ts';
import { buildingBounds } from '../../../shared/world/world.ts';
import type { Where } from './table.ts';

type Kind = Exclude<Where, 'kerb' | 'bank'>;

/**
 * Goes row by row, an order on which the index `y * width + x` in `kind` depends.
 */
export const tilesOf = ({ x, y, w, h }: Rect): Point[] =>
  Array.from({ length: w * h }, (_, i) => ({ x: x + (i % w), y: y + Math.floor(i / w) }));

/** The kind of ground of each tile. */
export class Survey {
  readonly map: MapRecord;
  private readonly kinds: Kind[];

  constructor(map: MapRecord) {
    this.map = map;
    const houses = map.buildings.map(buildingBounds);
    // The first match wins: water comes before yards and yards before roads, and a bridge counts
    // only where it lies over water.
    const kindOf = (x: number, y: number): Kind => {
      if (map.water && holds(map.water, x, y))
        return map.bridges?.some((area) => holds(area, x, y)) ? 'bridge' : 'water';
      if (houses.some((house) => within(house, x, y))) return 'yard';
      return map.roads.some((road) => expansionRoadContains(road, x, y)) ? 'road' : 'open';
    };
    this.kinds = tilesOf({ x: 0, y: 0, w: map.width, h: map.height }).map(({ x, y }) => kindOf(x + 0.5, y + 0.5));
  }

  kind(x: number, y: number): Kind | undefined {
    const { width, height } = this.map;
    // Outside the map there is no kind, so neighbours of border tiles can be asked for without a
    // check.
    return x >= 0 && y >= 0 && x < width && y < height ? this.kinds[y * width + x] : undefined;
  }

  is(where: Where, x: number, y: number): boolean {
    const kind = this.kind(x, y);
    if (where === 'kerb') return kind === 'open' && this.touches('road', x, y);
    if (where === 'bank') return (kind === 'open' || kind === 'road') && this.touches('water', x, y);
    return kind === where;
  }

  /** The outline of all tiles of a kind, in isometric pixels. */
  outline(where: Where): Path2D {
    const path = new Path2D();
    const { width, height } = this.map;
    // Each row is joined into runs; x goes one past the last tile to close a run that reaches the
    // edge. If tiles 1 and 2 match, the run from 1 to 3 is traced at x = 3.
    for (let y = 0; y < height; y++)
      for (let x = 0, from = 0; x <= width; x++) {
        if (x < width && this.is(where, x, y)) continue;
        if (x > from) traceRun(path, from, x, y);
        from = x + 1;
      }
    return path;
  }

  private touches(kind: Kind, x: number, y: number): boolean {
    return (
      [x - 1, x + 1].some((at) => this.kind(at, y) === kind) || [y - 1, y + 1].some((at) => this.kind(x, at) === kind)
    );
  }
}

function traceRun(path: Path2D, from: number, to: number, y: number): void {
  path.moveTo((from - y) * 36, (from + y) * 18);
  path.lineTo((to - y) * 36, (to + y) * 18);
  path.lineTo((to - y - 1) * 36, (to + y + 1) * 18);
  path.lineTo((from - y - 1) * 36, (from + y + 1) * 18);
  path.closePath();
}
