/*
 * Adds the outlines of skill and device signs to the current path of a canvas. traceSkill and
 * traceDevice look up the sign in a table, with a ring on the ground or a kite for unknown names,
 * and the signs are put together from small helpers such as line, cross and chevron. Nothing here
 * begins or strokes a path, so the caller has to do both and may collect several skill signs
 * before one stroke. Two device signs also fill the path, with the fill style the caller has set.
 */
import type { Point } from '../../renderer/surface.ts';

/** Simple signs drawn while a skill's animation isn't loaded. Those of one colour are drawn as one path. */

export interface Pen {
  ctx: CanvasRenderingContext2D;
  /** Screen pixels per world pixel. */
  z: number;
  /** Current radius of the sign. */
  r: number;
  /**
   * Asks for less detail: signs that look at it leave out parts, such as the inner arc of cleave,
   * or use fewer strokes.
   */
  low: boolean;
  /** Centre of the sign, and the ground below it. */
  x: number;
  y: number;
  ground: Point;
  /** Start of a dash. */
  from?: Point;
}

const TURN = 2 * Math.PI;

type Spot = readonly [x: number, y: number];

/**
 * Each call starts with a moveTo, so its line isn't joined to what was traced before. It needs at
 * least one point, because spreading a missing first one throws.
 */
export function line(ctx: CanvasRenderingContext2D, [first, ...more]: readonly Spot[], closed = false): void {
  ctx.moveTo(...(first as [number, number]));
  for (const [x, y] of more) ctx.lineTo(x, y);
  if (closed) ctx.closePath();
}

function circle(ctx: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  // Moves to where the arc begins, at angle 0; otherwise the arc would be joined to the previous
  // point by a straight line.
  ctx.moveTo(x + radius, y);
  ctx.arc(x, y, radius, 0, TURN);
}

/**
 * Takes only the context from the pen. The place and size are passed separately so that a sign can
 * put a cross off its centre, as triage does.
 */
const cross = ({ ctx }: Pen, x: number, y: number, half: number): void => {
  line(ctx, [
    [x - half, y],
    [x + half, y],
  ]);
  line(ctx, [
    [x, y - half],
    [x, y + half],
  ]);
};

/**
 * The tip points right, and the size follows z alone, so a chevron doesn't grow with the radius of
 * its sign.
 */
const chevron = ({ ctx, z }: Pen, x: number, y: number): void =>
  line(ctx, [
    [x - 8 * z, y - 5 * z],
    [x + 5 * z, y],
    [x - 8 * z, y + 5 * z],
  ]);

/** Adds the upper half of a circle, closed by its diameter. */
export function halfDisc(ctx: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  ctx.moveTo(x - radius, y);
  // Canvas y grows downwards, so the angles from π to 2π run over the top.
  ctx.arc(x, y, radius, Math.PI, TURN);
  ctx.closePath();
}

type Sign = (pen: Pen) => void;

/**
 * Centred on the ground point instead of the raised centre and flattened to look as if it lies
 * there: a radius of 20 gives a half height of 9.
 */
const onTheFloor: Sign = ({ ctx, r, ground: { x, y } }) => {
  ctx.moveTo(x + r, y);
  ctx.ellipse(x, y, r, 0.45 * r, 0, 0, TURN);
};

const aim: Sign = (pen) => {
  circle(pen.ctx, pen.x, pen.y, 0.65 * pen.r);
  cross(pen, pen.x, pen.y, pen.r);
};

const plus: Sign = (pen) => {
  cross(pen, pen.x, pen.y, 0.55 * pen.r);
  circle(pen.ctx, pen.x, pen.y, pen.r);
};

const shield: Sign = ({ ctx, x, y, r }) =>
  line(
    ctx,
    [
      [x - 0.7 * r, y - r],
      [x + 0.7 * r, y - r],
      [x + 0.6 * r, y + 0.3 * r],
      [x, y + r],
      [x - 0.6 * r, y + 0.3 * r],
    ],
    true,
  );

const spokes: Sign = ({ ctx, x, y, r, low }) => {
  // The spokes are spread evenly, 120 degrees apart with three and 72 with five, and start at 0.4
  // of the radius to keep the middle open.
  const count = low ? 3 : 5;
  for (let i = 0; i < count; i++) {
    const [dx, dy] = [Math.cos((i * TURN) / count), Math.sin((i * TURN) / count)];
    line(ctx, [
      [x + 0.4 * r * dx, y + 0.4 * r * dy],
      [x + r * dx, y + r * dy],
    ]);
  }
};

const ahead: Sign = (pen) => {
  chevron(pen, pen.x - 6 * pen.z, pen.y);
  chevron(pen, pen.x + 7 * pen.z, pen.y);
};

/** Signs of skills; others are shown as a ring on the ground. */
const SIGNS: Readonly<Record<string, Sign>> = {
  dash(pen) {
    const { ctx, from, ground, low } = pen;
    // Without a known start there is no line to draw, so the dash is shown as the ring on the
    // ground, as it is with little detail.
    if (!from || low) return onTheFloor(pen);
    line(ctx, [
      [from.x, from.y],
      [ground.x, ground.y],
    ]);
    chevron(pen, ground.x, ground.y);
  },
  mark: aim,
  precision: aim,
  heal: plus,
  fieldkit: plus,
  triage(pen) {
    plus(pen);
    cross(pen, pen.x + pen.r, pen.y - pen.r, 4 * pen.z);
  },
  brace: shield,
  stabilize(pen) {
    shield(pen);
    cross(pen, pen.x, pen.y, 5 * pen.z);
  },
  fieldrepair(pen) {
    const { ctx, x, y, r } = pen;
    shield(pen);
    line(ctx, [
      [x - r, y + r],
      [x + r, y - r],
    ]);
  },
  guardbreak(pen) {
    const { ctx, x, y, r, z } = pen;
    // The factor side mirrors one bent line into two halves, whose lower ends stay 0.3 of the
    // radius apart.
    for (const side of [-1, 1])
      line(ctx, [
        [x + 0.7 * r * side, y - r],
        [x + 0.7 * r * side, y + 0.5 * r],
        [x + 0.15 * r * side, y + r],
      ]);
    cross(pen, x, y, 5 * z);
  },
  execute({ ctx, x, y, r }) {
    line(ctx, [
      [x - r, y - r],
      [x + r, y + r],
    ]);
    line(ctx, [
      [x - r, y + r],
      [x + r, y - r],
    ]);
    circle(ctx, x, y, 0.7 * r);
  },
  interrupt: spokes,
  pulse: spokes,
  cleave({ ctx, x, y, r, low }) {
    ctx.moveTo(x + r, y);
    ctx.arc(x, y, r, -0.3, 1.15 * Math.PI);
    if (low) return;
    ctx.moveTo(x + 0.7 * r, y);
    ctx.arc(x, y, 0.7 * r, -0.3, 0.9 * Math.PI);
  },
  evac: ahead,
  disengage: ahead,
  route: ahead,
  team(pen) {
    ahead(pen);
    chevron(pen, pen.x - 19 * pen.z, pen.y);
  },
  feint(pen) {
    const { ctx, x, y, r } = pen;
    ahead(pen);
    line(ctx, [
      [x - r, y - 0.5 * r],
      [x + r, y + 0.5 * r],
    ]);
  },
  cleanse(pen) {
    const { ctx, x, y, r, z } = pen;
    line(
      ctx,
      [
        [x, y - r],
        [x + 0.6 * r, y + 0.2 * r],
        [x, y + 0.7 * r],
        [x - 0.6 * r, y + 0.2 * r],
      ],
      true,
    );
    cross(pen, x, y, 4 * z);
  },
  survey({ ctx, ground: { x, y }, r, low }) {
    circle(ctx, x, y, r);
    if (low) return;
    circle(ctx, x, y, 0.5 * r);
    line(ctx, [
      [x, y],
      [x + 0.8 * r, y - 0.5 * r],
    ]);
  },
  salvage({ ctx, x, y, r }) {
    line(ctx, [
      [x - r, y + 0.6 * r],
      [x + 0.5 * r, y - r],
      [x + r, y - 0.5 * r],
    ]);
    line(ctx, [
      [x - r, y - 0.5 * r],
      [x + r, y + 0.5 * r],
    ]);
  },
  smoke({ ctx, x, y, r, low }) {
    halfDisc(ctx, x, y, r);
    if (!low) halfDisc(ctx, x - 0.3 * r, y + 0.4 * r, 0.6 * r);
  },
};

export const traceSkill = (kind: string, pen: Pen): void => (SIGNS[kind] ?? onTheFloor)(pen);

type DeviceSign = (ctx: CanvasRenderingContext2D, x: number, y: number, z: number, low: boolean) => void;

/**
 * The cross floats above the device: its centre is 15 world pixels over the point, and each arm is
 * 9 long.
 */
const aid: DeviceSign = (ctx, x, y, z) => {
  line(ctx, [
    [x - 9 * z, y - 15 * z],
    [x + 9 * z, y - 15 * z],
  ]);
  line(ctx, [
    [x, y - 24 * z],
    [x, y - 6 * z],
  ]);
};

const DEVICES: Readonly<Record<string, DeviceSign>> = {
  barricade(ctx, x, y, z) {
    line(
      ctx,
      [
        [x - 20 * z, y],
        [x, y - 10 * z],
        [x + 20 * z, y],
        [x, y + 10 * z],
      ],
      true,
    );
    // Filling keeps the path, so the outline is still there for the caller's stroke. It covers the
    // whole current path, so the caller must begin a new one for each device.
    ctx.fill();
    for (const post of [-10, 0, 10])
      line(ctx, [
        [x + post * z, y - 12 * z],
        [x + post * z, y + 4 * z],
      ]);
  },
  recoveryzone: aid,
  supplyzone: aid,
  distribution: aid,
  trap(ctx, x, y, z) {
    for (const row of [-5, 0, 5])
      line(ctx, [
        [x - 16 * z, y + row * z],
        [x + 16 * z, y + row * z],
      ]);
  },
  route(ctx, x, y, z) {
    for (const step of [-12, 0, 12]) {
      const c = x + step * z;
      line(ctx, [
        [c - 5 * z, y - 8 * z],
        [c + 3 * z, y],
        [c - 5 * z, y + 8 * z],
      ]);
    }
  },
  smoke(ctx, x, y, z, low) {
    // At z 1 the centres are 13 pixels apart and the radius is 13 too, so neighbouring puffs
    // overlap.
    for (let i = 0; i < (low ? 1 : 3); i++) halfDisc(ctx, x + (i - 1) * 13 * z, y - 10 * z, 13 * z);
  },
};

/**
 * Stands on the given point with its lowest corner and reaches 16 world pixels up.
 */
const kite: DeviceSign = (ctx, x, y, z) => {
  line(
    ctx,
    [
      [x - 13 * z, y - 8 * z],
      [x, y - 16 * z],
      [x + 13 * z, y - 8 * z],
      [x, y],
    ],
    true,
  );
  ctx.fill();
};

export const traceDevice: (type: string, ...at: Parameters<DeviceSign>) => void = (type, ...at) =>
  (DEVICES[type] ?? kite)(...at);
