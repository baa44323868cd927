/*
 * Fills the placeholder figures that pages draw for enemies. The figures carry an id and a detail
 * flag as data attributes; after the page is in place, mountMonsterArt reads them, looks the ids
 * up in catalogues that are loaded once and shared, and shows a still picture. Where a detail
 * figure also has a complete skin, a canvas with controls later replaces the still. The abort
 * signal is checked after loading, since the reader may have left in the meantime, and it also
 * stops a running animation.
 */
import { drawFrame } from '../../client/characters/draw-frame.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import type { FrameRecord, SkinRecord } from '../../client/renderer/art-formats.ts';
import { type Preview, startPreviewFrames } from '../../client/renderer/pacing/preview-frames.ts';
import { loadSprite } from '../../client/renderer/sprite-loader.ts';
import type { Picture } from '../../client/renderer/surface.ts';
import { own } from '../../shared/kit/own.ts';

/** Pictures of enemies: still ones in lists, animated and turning ones on their own pages. */

const DIRECTIONS = {
  south: 'หน้า',
  'south-east': 'หน้าขวา',
  east: 'ขวา',
  'north-east': 'หลังขวา',
  north: 'หลัง',
  'north-west': 'หลังซ้าย',
  west: 'ซ้าย',
  'south-west': 'หน้าซ้าย',
} as const;

type Direction = keyof typeof DIRECTIONS;
/**
 * Object.keys is typed as plain strings, hence the cast. Both the completeness check and the
 * loading of frames go through this list.
 */
const WAYS = Object.keys(DIRECTIONS) as Direction[];

/**
 * Milliseconds for one whole walk cycle, whatever its number of steps: 8 steps last 155 ms each, 4
 * steps 310 ms each.
 */
const WALK_CYCLE = 1240;
/** Minimum time between two frames. */
const FRAME_MS = 155;
/** Screen pixels per pixel of the art. */
const ZOOM = 2;

/** The enemy's art in the game, if there is any. */
interface LiveSkin {
  idle: Record<Direction, FrameRecord>;
  walk: Record<Direction, FrameRecord[]>;
}

interface MonsterArt {
  stills: Readonly<Record<string, { source?: string }>>;
  skins: Readonly<Record<string, SkinRecord & { visualReview?: boolean }>>;
}

const STILLS = '/assets/wiki/monster-art.json';
const CATALOGUES = [
  '/assets/zombies-v5/catalog.json',
  '/assets/zombie-gigi-v1/catalog.json',
  '/assets/expansion-enemy-clips-v1/catalog.json',
];

/**
 * Holds the promise rather than the result, so callers that arrive while loading is under way
 * share the same requests.
 */
let art: Promise<MonsterArt> | undefined;

/** The list of pictures, loaded once; after a failure the next page tries again. */
const monsterArtFiles = (): Promise<MonsterArt> =>
  (art ??= readArt().catch((error: unknown) => {
    // Without this reset the rejected promise would stay cached and every later page would fail
    // too. The error is thrown on so that the current caller still sees it.
    art = undefined;
    throw error;
  }));

async function readArt(): Promise<MonsterArt> {
  // Results keep the order of the paths, so the first one is the stills and the rest are skins.
  // One failed file rejects the whole load.
  const [stills, ...catalogues] = await Promise.all([STILLS, ...CATALOGUES].map(readSkins));
  // Later catalogues win: if two of them contain the same skin id, the entry from the later file
  // replaces the earlier one.
  return { stills: stills!, skins: Object.assign({}, ...catalogues) };
}

async function readSkins(path: string): Promise<Record<string, object>> {
  // With "no-cache" the browser may keep a copy but has to check with the server before using it
  // again.
  const reply = await fetch(path, { cache: 'no-cache' });
  if (!reply.ok) throw new Error('Art unavailable');
  const { skins } = (await reply.json()) as { skins?: Record<string, object> };
  // The test for null is needed as well, because typeof null is also "object".
  if (typeof skins !== 'object' || skins === null) throw new Error('Art unavailable');
  return skins;
}

type Skin = MonsterArt['skins'][string];

/**
 * Requires an idle frame with a path and 4 or 8 walk steps in all eight directions. After this
 * check startTurning can index any direction without testing it; a skin that lacks a single
 * direction counts as not live at all.
 */
function isWhole(skin: Skin): skin is Skin & LiveSkin {
  return WAYS.every((way) => {
    const steps = skin.walk?.[way]?.length;
    return !!skin.idle?.[way]?.path && (steps === 4 || steps === 8);
  });
}

/**
 * The flag must be exactly true; a missing one keeps the skin out even if its frames are complete.
 */
export const liveSkin = (skin: Skin | undefined): LiveSkin | undefined =>
  skin?.visualReview === true && isWhole(skin) ? skin : undefined;

/**
 * Only a placeholder with a loading text. The id and the detail flag travel as attribute text,
 * which is why mountMonsterArt compares the flag with the string 'true'.
 */
export const monsterArt = (id: string, name: string, detail = false): Markup => markup`
  <figure class="monster-art ${detail && 'monster-art-detail'}" data-monster-art="${id}" data-detail="${String(detail)}" aria-label="ภาพ ${name}">
    <div class="monster-art-image"><span>กำลังโหลดภาพ…</span></div><figcaption></figcaption></figure>`;

const FAILED = 'โหลดภาพไม่สำเร็จ กรุณารีเฟรช';

const say = (figure: HTMLElement, text: string): void => {
  figure.querySelector('.monster-art-image')!.innerHTML = markup`<span>${text}</span>`.text;
};

/** Fills the page's elements for enemies' pictures. */
export async function mountMonsterArt(root: HTMLElement, left: AbortSignal): Promise<void> {
  const figures = [...root.querySelectorAll<HTMLElement>('[data-monster-art]')];
  try {
    const { stills, skins } = await monsterArtFiles();
    if (left.aborted) return;
    for (const figure of figures) {
      const id = figure.dataset.monsterArt;
      const live = liveSkin(own(skins, id));
      // The still comes first in any case, so there is something to see while the frames load and
      // if they fail.
      showStill(figure, own(stills, id)?.source, !!live);
      // Not awaited, so one figure's frames don't hold up the next figure. Loading errors are
      // caught inside startTurning; the catch below would not see them.
      if (live && figure.dataset.detail === 'true') void startTurning(figure, live, left);
    }
  } catch {
    if (!left.aborted) for (const figure of figures) say(figure, FAILED);
  }
}

function showStill(figure: HTMLElement, source: string | undefined, live: boolean): void {
  if (!source) return say(figure, 'ยังไม่มีภาพ');
  const image = new Image(192, 192);
  image.alt = figure.getAttribute('aria-label')!;
  image.loading = figure.dataset.detail === 'true' ? 'eager' : 'lazy';
  // The canvas may have replaced this image before its error arrives. A detached image must not
  // overwrite it with the failure text.
  image.addEventListener('error', () => image.isConnected && say(figure, FAILED));
  image.src = source;
  figure.querySelector('.monster-art-image')!.replaceChildren(image);
  figure.querySelector('figcaption')!.innerHTML = live
    ? markup`<span class="art-live">สกินนี้ใช้ในเกมแล้ว · เดินครบ 8 ทิศ</span>`.text
    : markup`<span class="art-preview">ภาพต้นแบบสกินใหม่</span><span class="art-note">ยังรอท่าเดิน · ในเกมยังใช้ภาพเดิม</span>`
        .text;
}

/** The enemy as in the game, with buttons for turning it. */
async function startTurning(figure: HTMLElement, { idle, walk }: LiveSkin, left: AbortSignal): Promise<void> {
  // One idle frame and the walk steps for each direction: 72 frames for a skin with 8 steps
  // everywhere. They are all loaded up front, so turning never waits.
  const frames = WAYS.flatMap((way) => [idle[way], ...walk[way]]);
  // Keyed by the frame object itself, so paint has to look up the same objects that were loaded
  // here, not copies.
  const pictures = new Map<FrameRecord, Picture>();
  try {
    await Promise.all(frames.map(async (frame) => pictures.set(frame, await loadSprite(frame))));
  } catch {
    // Without the animation the still picture stays.
    return;
  }
  if (left.aborted) return;

  const { side, above, below } = roomFor(pictures);
  const canvas = document.createElement('canvas');
  // The pivot lies at x = side and y = above. Equal room on both sides keeps it in the middle of
  // the canvas, whichever way the figure faces.
  Object.assign(canvas, { width: 2 * side, height: above + below });
  canvas.style.width = `${canvas.width * ZOOM}px`;
  canvas.setAttribute('role', 'img');
  canvas.setAttribute('aria-label', figure.getAttribute('aria-label')!);
  figure.querySelector('.monster-art-image')!.replaceChildren(canvas);
  figure.insertAdjacentHTML('beforeend', CONTROLS.text);
  const direction = figure.querySelector('select')!;
  const walking = figure.querySelector('input')!;
  // Must be set before the first start(), which reads the checkbox to decide whether to animate.
  // Readers who prefer reduced motion begin with the idle frame.
  walking.checked = !matchMedia('(prefers-reduced-motion: reduce)').matches;

  const ctx = canvas.getContext('2d')!;
  function paint(now: number): void {
    const way = direction.value as Direction;
    const steps = walk[way];
    // With 8 steps, now = 400 gives 2.58, so step 2; now = 1300 gives 8.39, and the remainder
    // brings 8 back to step 0.
    const step = Math.floor((now * steps.length) / WALK_CYCLE) % steps.length;
    const frame = walking.checked ? steps[step]! : idle[way];
    ctx.clearRect(0, 0, canvas.width, canvas.height);
    drawFrame(ctx, frame, pictures.get(frame)!, side, above, 1);
  }
  // The animated setting is passed once at the start, so switching the walk on or off needs a new
  // preview. A change of direction only needs a repaint, as paint reads the select each time.
  const start = (): Preview => startPreviewFrames(figure, paint, { fps: 1000 / FRAME_MS, animated: walking.checked });
  let preview = start();
  direction.addEventListener('change', () => preview.invalidate());
  walking.addEventListener('change', () => {
    preview.stop();
    preview = start();
  });
  // Reads the variable at the time of the abort, so it stops the current preview even after the
  // checkbox has replaced the first one.
  left.addEventListener('abort', () => preview.stop());
}

const CONTROLS = markup`
  <div class="monster-art-controls">
    <label>มุมมอง <select>${Object.entries(DIRECTIONS).map(
      ([way, name]) => markup`<option value="${way}">${name}</option>`,
    )}</select></label>
    <label><input type="checkbox" /> เล่นท่าเดิน</label></div>`;

/** The size needed for all frames, so that the figure doesn't jump when turning. */
function roomFor(pictures: ReadonlyMap<FrameRecord, Picture>): { side: number; above: number; below: number } {
  const room = { side: 0, above: 0, below: 0 };
  for (const [{ bounds, pivot }, { width, height }] of pictures) {
    // Without bounds the whole picture counts, and without a pivot the middle of its lower edge. A
    // 64 × 64 picture with neither has its pivot at (32, 64) and needs side 32, above 64 and below
    // 0.
    const [left, top, right, bottom] = bounds ?? [0, 0, width, height];
    const [x, y] = pivot ?? [width / 2, height];
    // Takes the wider of the two sides, because the canvas is symmetrical about the pivot.
    room.side = Math.max(room.side, x - left, right - x);
    room.above = Math.max(room.above, y - top);
    room.below = Math.max(room.below, bottom - y);
  }
  return room;
}
