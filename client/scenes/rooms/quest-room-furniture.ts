/*
 * Builds each piece of furniture from coloured boxes, planes and fronts instead of pictures. The
 * kind of a building selects a list of drawing steps, which run in order on one `Piece`: shadow,
 * body, joints between boards, then the details. A `Piece` turns positions relative to its corner
 * and top into those of the sketch, so the steps fit any size and height. Lengths are drawing
 * units, not tiles; the conversion happens once, before the piece is made.
 */
import type { MapBuilding, Rect } from '../../../shared/types/world.ts';
import type { Stage } from '../../renderer/surface.ts';
import { showSketch, type Sketch } from './quest-room-sketch.ts';

/** Draws the furniture of the story's rooms. */

/** A piece of furniture. Positions are relative to its corner, heights to its top. */
class Piece {
  readonly w: number;
  readonly h: number;
  readonly accent: string;
  private readonly x: number;
  private readonly y: number;
  /** Height of its top above the floor. */
  readonly z: number;
  private readonly sketch: Sketch;

  constructor(sketch: Sketch, { x, y, w, h }: Rect, z: number, accent: string) {
    this.sketch = sketch;
    this.x = x;
    this.y = y;
    this.w = w;
    this.h = h;
    this.z = z;
    this.accent = accent;
  }

  /** Draws a box. With `up` above 0 it stands on the piece, otherwise on the floor. */
  box(x: number, y: number, w: number, h: number, up: number, colour: string): void {
    // With the top at 30, `up` 6 gives a box from 30 to 36, `up` 0 the whole body from 0 to 30,
    // and `up` -4 a leg from 0 to 26.
    this.sketch.solid(this.x + x, this.y + y, w, h, up > 0 ? this.z : 0, this.z + up, colour);
  }

  flat(x: number, y: number, w: number, h: number, up: number, colour: string): void {
    this.sketch.plane(this.x + x, this.y + y, w, h, this.z + up, colour);
  }

  /**
   * Both heights count from the top, so parts below it are negative. For the front side, `y` is
   * the depth of the piece.
   */
  front(x: number, y: number, w: number, from: number, to: number, colour: string): void {
    this.sketch.front(this.x + x, this.y + y, w, this.z + from, this.z + to, colour);
  }
}

type Draw = (piece: Piece) => void;

const times = (count: number, draw: (i: number) => void): void => {
  for (let i = 0; i < count; i++) draw(i);
};

/**
 * Minus its own height brings the plane down to the floor. It reaches past the right and front
 * edges, or the body would hide it.
 */
const shadow: Draw = (piece) => piece.flat(0.2, 0.25, piece.w + 0.2, piece.h + 0.25, -piece.z, '#10191255');

const solidBody =
  (colour: string): Draw =>
  (piece) =>
    piece.box(0, 0, piece.w, piece.h, 0, colour);

const CHEST = solidBody('#8a7351');

/** Four legs, an apron and a top. */
const TABLE: Draw = (piece) => {
  const { w, h } = piece;
  // The far legs start at 0.32 from the edge and are 0.2 thick, which leaves the same 0.12 as at
  // the near edge. They end 4 below the top, behind the apron.
  for (const y of [0.12, h - 0.32]) for (const x of [0.12, w - 0.32]) piece.box(x, y, 0.2, 0.2, -4, '#65553c');
  piece.front(0, h, w, -7, 0, '#695a40');
  piece.flat(0, 0, w, h, 0, '#9a815b');
};

/** Lines between boards. */
const joints: Draw = (piece) => {
  const { w, h } = piece;
  for (const share of [0.2, 0.4, 0.6, 0.8]) piece.flat(0.08, h * share, w - 0.16, 0.02, 0.1, '#d4b68133');
};

/** As many rows as the piece is high, down to its foot. */
const cabinet: Draw = (piece) => {
  const { w, h, z, accent } = piece;
  const colours = [accent, '#777d68', '#ae9876', '#6e8780'];
  const rows = Math.max(1, Math.floor(z / 21));
  // Three units stay free at the foot: a height of 63 gives 3 rows of 20 each.
  const high = (z - 3) / rows;
  times(rows, (row) => {
    const top = -high * row;
    piece.front(0.1, h, w - 0.2, top - high, top - 6, '#282f2b');
    // Six things a sixth of the width apart, each an eighth wide, so gaps remain. They stay one
    // unit inside the dark opening above and below; the accent colours the first and the fifth.
    times(6, (i) => piece.front(0.2 + (i * w) / 6, h, w / 8, top - high + 1, top - 7, colours[i % 4]!));
  });
  piece.box(-0.05, -0.05, w + 0.1, 0.15, 3, '#a99164');
};

const sheet =
  (colour = '#d0c4a0'): Draw =>
  (piece) =>
    piece.flat(0.2, 0.2, 0.55 * piece.w, 0.7 * piece.h, 1, colour);

const racks: Draw = (piece) =>
  times(3, (i) => {
    piece.flat(0.3 + 0.6 * i, 0.25, 0.09, 0.7 * piece.h, 3, '#c0bda5');
    piece.flat(0.15 + 0.6 * i, 0.4, 0.4, 0.09, 4, '#b09354');
  });

/** Two at the back, one before them, none beyond the edge. */
const crates: Draw = (piece) => {
  // Keeps the two rows apart on shallow pieces: a depth of 1.2 gives crates of 0.48, from 0.08 to
  // 0.56 and from 0.64 to 1.12. From 1.84 on they have their full 0.8.
  const deep = Math.min(0.8, piece.h / 2 - 0.12);
  times(3, (i) => {
    const [x, y] = [0.15 + 1.1 * (i % 2), i < 2 ? 0.08 : piece.h - deep - 0.08];
    piece.box(x, y, 0.9, deep, 15, '#a08854');
    piece.flat(x + 0.35, y, 0.13, deep, 16, '#484e3c');
  });
};

const papers =
  (odd: string, even: string): Draw =>
  (piece) =>
    times(4, (i) => piece.box(0.25 + 0.45 * i, 0.25 + 0.3 * (i % 2), 0.35, 0.5, 3 + 2 * (i % 3), i % 2 ? odd : even));

/**
 * Also used for kinds that are not in the table.
 */
const PAPERS = [TABLE, sheet(), papers('#c2b691', '#c2b691')];

/** Drawing steps by kind: the body, then things on it. */
const PIECES: Readonly<Record<string, readonly Draw[]>> = {
  files: [CHEST, cabinet],
  shelf: [CHEST, cabinet],
  cloth: [CHEST, cabinet],
  supplies: [CHEST, cabinet],
  crates: [CHEST, crates],
  gear: [CHEST, crates],
  swords: [TABLE, sheet(), racks],
  training: [solidBody('#736b49'), sheet(), racks],
  medical: [TABLE, sheet(), papers('#829c8c', '#d4d0b9')],
  mail: PAPERS,
  register: PAPERS,
  bed: [
    solidBody('#c3baa1'),
    (piece) => {
      const { w, h, accent } = piece;
      piece.flat(0.13, 0.16, w - 0.26, h - 0.32, 1, '#9b9e7f');
      piece.box(0.2, 0.2, w - 0.4, 0.6, 6, '#d2c8ac');
      // Takes up what the pillow leaves, so a bed must be longer than 1.3 units.
      piece.flat(0.15, 1.15, w - 0.3, h - 1.3, 2, accent);
    },
  ],
  bench: [
    TABLE,
    (piece) => {
      const { w, h } = piece;
      piece.flat(0.13, 0.16, w - 0.26, h - 0.32, 1, '#a48b64');
      piece.box(0, 0, w, 0.12, 20, '#756345');
    },
  ],
  plants: [
    CHEST,
    (piece) =>
      times(3, (i) => {
        piece.box(0.2 + 0.7 * i, 0.4, 0.5, 0.7, 10, '#98714e');
        times(6, (j) => {
          // The layers are widest at 1 and 2 and shrink upwards: 0.57 wide there, but 0.27 at
          // layer 5, which gives a rounded bush.
          const less = 0.05 * Math.abs(j - 1.5);
          const green = j % 2 ? '#789265' : '#506f51';
          piece.flat(0.14 + 0.7 * i + less, 0.34 + less, 0.62 - 2 * less, 0.82 - 2 * less, 11 + 3 * j, green);
        });
      }),
  ],
  map: [
    TABLE,
    sheet('#a9ae80'),
    (piece) => {
      times(4, (i) => piece.flat(0.3 + 0.32 * i, 0.25, 0.04, 0.6 * piece.h, 2, '#526d62'));
      piece.flat(0.25, 0.65, 0.5 * piece.w, 0.05, 2, '#766549');
    },
  ],
  sewing: [
    TABLE,
    sheet('#b28c87'),
    (piece) => {
      piece.box(0.7, 0.3, 0.8, 0.45, 18, '#303b39');
      piece.box(1.2, 0.3, 0.22, 0.45, 32, '#384542');
      piece.box(0.7, 0.3, 0.7, 0.18, 32, '#596358');
    },
  ],
  radio: [
    TABLE,
    sheet(),
    (piece) => {
      piece.box(0.45, 0.25, 1.45, 0.7, 20, '#384c47');
      piece.flat(0.6, 0.33, 0.75, 0.45, 21, '#212e2d');
      times(6, (i) => piece.flat(0.65 + 0.1 * i, 0.36, 0.035, 0.34, 22, '#77877a'));
      piece.box(1.55, 0.42, 0.16, 0.16, 25, '#c9b573');
      // Reaches 50 above the top, the most of all pieces. Anything higher needs a larger ABOVE.
      piece.box(1.1, 0.5, 0.05, 0.05, 50, '#b7c1ae');
    },
  ],
  workbench: [
    TABLE,
    sheet(),
    (piece) => {
      const { w, h } = piece;
      piece.flat(0.2, 0.2, w - 0.4, h - 0.4, 2, '#465951');
      times(3, (i) => {
        piece.flat(0.4 + 0.4 * i, 0.35, 0.09, 0.75, 4, '#b2b9a7');
        piece.box(0.35 + 0.4 * i, 0.3, 0.18, 0.2, 6, '#94735a');
      });
      // Measured from the right edge, so it stays in that corner at any width.
      piece.box(w - 0.65, 0.25, 0.4, 0.45, 12, '#454e46');
      piece.flat(w - 0.58, 0.28, 0.25, 0.2, 13, '#b8b184');
    },
  ],
  triage: [
    TABLE,
    sheet(),
    (piece) => {
      const { w, h } = piece;
      piece.flat(0.15, 0.15, w - 0.3, h - 0.3, 2, '#c8d0bc');
      piece.box(0.35, 0.3, 0.8, 0.6, 13, '#9ba997');
      piece.flat(0.54, 0.45, 0.38, 0.1, 14, '#8a5d55');
      piece.flat(0.68, 0.32, 0.1, 0.36, 14, '#8a5d55');
      times(3, (i) => piece.box(1.5 + 0.18 * i, 0.35, 0.12, 0.2, 8, '#d5d4bb'));
    },
  ],
  lantern: [
    TABLE,
    sheet(),
    (piece) => {
      piece.box(0.5, 0.3, 0.6, 0.6, 30, '#ebbf65');
      piece.box(0.4, 0.2, 0.8, 0.8, 34, '#544c35');
      piece.front(0.5, 0.9, 0.6, 5, 27, '#e6b862');
    },
  ],
  kitchen: [
    TABLE,
    sheet(),
    (piece) => {
      piece.box(0.3, 0.3, 0.7, 0.65, 9, '#59635a');
      piece.flat(0.43, 0.4, 0.45, 0.4, 10, '#252f2b');
    },
  ],
};

/** Units of the drawing per tile. */
const UNITS = 14 / 9;
/** Room above for the highest thing, an aerial. */
const ABOVE = 50;

export function drawQuestPiece(
  stage: Pick<Stage, 'ctx' | 'zoom' | 'width' | 'project' | 'world'>,
  building: MapBuilding,
  accent: string,
): void {
  const { x, y, w, h, kind, height } = building;
  // Nine tiles make 14 units, so a table 1.8 tiles wide is 2.8 units wide. The fixed offsets of
  // the steps are in these units.
  const place = { x: x * UNITS, y: y * UNITS, w: w * UNITS, h: h * UNITS };
  // A missing or unreadable height counts as 0, which puts the top on the floor.
  const top = Number(height) || 0;
  showSketch(stage, building, place, top + ABOVE, (sketch) => {
    const piece = new Piece(sketch, place, top, accent);
    // The first step of a list is its body, so a new kind must start with one; the joints are
    // drawn on it before the details.
    const [body, ...details] = PIECES[String(kind)] ?? PAPERS;
    for (const draw of [shadow, body!, joints, ...details]) draw(piece);
  });
}
