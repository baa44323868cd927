/*
 * Loads recorded fights and the pictures they need, then replays them on one canvas, with both
 * outcomes side by side. Drawing begins only after all pictures were requested and awaited, since
 * a missing one makes drawScene throw. The frame loop picks a boss and a moment from the elapsed
 * time and passes them to drawReview, which draws the whole canvas from these alone. Scripts can
 * switch the loop's drawing off and call the same function for a moment of their own.
 */
import { type BossSpecialClip, type EnemySkin, ZombiePainter } from '../../../client/characters/zombie-avatar.ts';
import { uiFont } from '../../../client/kit/readable-type.ts';
import { ready, translate } from '../../../client/language/i18n.ts';
import { mountLanguageUI } from '../../../client/language/language-ui.ts';
import { drawBossSignature } from '../../../client/renderer/combat/boss-signature.ts';
import type { Direction } from '../../../client/renderer/directions.ts';
import type { CharacterView, Point } from '../../../client/renderer/surface.ts';
import { drawExpansionEnemyEffect } from '../../../client/scenes/effects/expansion-enemy-effects.ts';
import type { BossSpecial } from '../../../shared/types/enemies.ts';

/** Plays the recorded signature attacks of the district bosses: on the left they hit, on the right they are dodged. */

interface TraceFrame {
  /**
   * Milliseconds since the start of the recording; START is added to get the time used for
   * drawing.
   */
  time: number;
  enemy: CharacterView;
  player: Point & { hp: number; buffs: { name: string }[] };
}

interface BossTraceSample {
  id: string;
  name: string;
  definition: BossSpecial;
  scenes: Record<'hit' | 'dodge', TraceFrame[]>;
}

/**
 * Pictures are loaded in advance for these directions only, so drawReview should be given one of
 * them.
 */
const DIRECTIONS: readonly Direction[] = ['south', 'south-east', 'south-west', 'north', 'north-east', 'north-west'];
const TURN_MS = 7000;
/**
 * The spacing of the recorded frames: a turn of 7000 ms covers 140 of them.
 */
const FRAME_MS = 50;
/**
 * The action times in the recording must be on this shifted clock too, as stateText compares them
 * with it directly.
 */
const START = 100_000;
const HEIGHT = 150;

/**
 * The centres are those of the two halves of a canvas 1280 wide.
 */
const SCENES = [
  { key: 'hit', center: 320, caption: 'ทดลองรับท่าทุกจังหวะ', ground: '#2a1c1c', grid: '#d9a08c22', ink: '#f0c3ae' },
  { key: 'dodge', center: 960, caption: 'หลบออกจากพื้นที่', ground: '#182620', grid: '#9ed2b022', ink: '#b4e0c4' },
] as const;

const canvas = document.querySelector('canvas')!;
const ctx = canvas.getContext('2d')!;
const choice = document.querySelector<HTMLSelectElement>('#boss')!;

const read = async <T>(path: string): Promise<T> => (await fetch(`/assets/${path}`)).json();

await ready;
mountLanguageUI();
const [traces, clips, native] = await Promise.all([
  read<{ samples: BossTraceSample[] }>('expansion-boss-specials-v1/review-traces.json'),
  read<{ skins: Record<string, EnemySkin> }>('expansion-enemy-clips-v1/catalog.json'),
  read<{ specials: Record<string, BossSpecialClip>; reviewedClips: number }>(
    'expansion-boss-specials-v1/native-catalog.json',
  ),
]);
const { samples } = traces;
const painter = new ZombiePainter({ skins: clips.skins, specials: native.specials });

// Options are added in the order of the samples, which lets selectedIndex serve as an index into
// them.
for (const { id, name } of samples) {
  choice.add(new Option(name, id));
  // A boss without a special clip adds only its idle frames.
  const frames = DIRECTIONS.flatMap((way) => [
    clips.skins[id]!.idle![way]!,
    ...(native.specials[id]?.frames[way] ?? []),
  ]);
  await Promise.all(frames.map(({ path }) => painter.image(path)));
}

function write(text: string, x: number, y: number, size: number, color = '#f3ead9'): void {
  ctx.font = uiFont(size, 600);
  ctx.fillStyle = color;
  ctx.fillText(translate(text), x, y);
}

function debuffText({ debuff }: BossSpecial): string {
  if (!debuff) return 'ไม่มีดีบัฟ';
  // One kind of debuff has a share and a duration: 0.3 and 4000 become 30% and 4 seconds. The
  // other has damage per tick and a number of ticks.
  return 'amount' in debuff
    ? `${debuff.name} · ${Math.round(debuff.amount * 100)}% ${debuff.duration / 1000} วิ`
    : `${debuff.name} · ${debuff.damage} × ${debuff.ticks}`;
}

function stateText({ action }: CharacterView, now: number): string {
  if (!action?.special) return 'พักหลังโจมตี';
  // Time left until the strike: 1200 ms is shown as 1.2 seconds. From zero on, the text for the
  // attack itself is used.
  const left = action.strikeAt! - now;
  return left > 0 ? `เตือน ${(left / 1000).toFixed(1)} วิ` : 'ปล่อยท่า / คืนท่า';
}

function drawScene(
  frames: readonly TraceFrame[],
  { center, caption, ground, grid, ink }: (typeof SCENES)[number],
  time: number,
  direction: Direction,
): void {
  // Takes the latest frame not after the given time: 130 ms gives index 2. Times past the end hold
  // the last frame; the list must not be empty.
  const { time: at, enemy, player } = frames[Math.min(frames.length - 1, Math.max(0, Math.floor(time / FRAME_MS)))]!;
  const now = START + at;
  // Isometric projection with tile (14, 8) at the centre. One step in x moves 49 right and 25
  // down, one step in y 49 left and 25 down.
  const project = (x: number, y: number): Point => ({
    x: center + (x - 14 - (y - 8)) * 49,
    y: 400 + (x - 14 + y - 8) * 25,
  });
  const line = (from: Point, to: Point): void => {
    ctx.moveTo(from.x, from.y);
    ctx.lineTo(to.x, to.y);
  };

  ctx.save();
  ctx.beginPath();
  ctx.rect(center - 298, 200, 596, 410);
  // Keeps the ground, grid and effects inside the panel until restore. The texts after it need the
  // clip gone, as the line of buffs lies below the panel.
  ctx.clip();
  ctx.fillStyle = ground;
  ctx.fillRect(center - 298, 200, 596, 410);
  ctx.beginPath();
  for (let i = -4; i <= 6; i += 1) {
    line(project(14 + i, 4), project(14 + i, 13));
    line(project(10, 8 + i), project(21, 8 + i));
  }
  ctx.strokeStyle = grid;
  ctx.lineWidth = 1;
  ctx.stroke();

  drawBossSignature(ctx, project, enemy, now, { enabled: true });
  const blow = { enabled: true, height: HEIGHT };
  // The effect is split in two layers, with the boss painted between them.
  drawExpansionEnemyEffect(ctx, project, enemy, now, { ...blow, layer: 'back' });
  const feet = project(enemy.x, enemy.y);
  // Throwing avoids showing a scene without its boss. It also ends the animation, as frame
  // requests the next one only after drawing.
  if (!painter.paintReady(ctx, enemy, feet.x, feet.y, HEIGHT, direction, at, now))
    throw new Error('Native frame unavailable');
  drawExpansionEnemyEffect(ctx, project, enemy, now, { ...blow, layer: 'front' });

  const { x, y } = project(player.x, player.y);
  ctx.beginPath();
  ctx.ellipse(x, y, 11, 6, 0, 0, 2 * Math.PI);
  ctx.fillStyle = ink;
  ctx.fill();
  write('ผู้เล่น', x, y - 13, 14, ink);
  ctx.restore();

  write(caption, center, 234, 21, ink);
  write(`HP ${Math.round(player.hp)} / 1000`, center, 562, 22);
  write(stateText(enemy, now), center, 590, 15, ink);
  write(player.buffs.map(({ name }) => name).join(' · '), center, 640, 18, ink);
}

/**
 * The index must be that of an existing sample. Nothing depends on the previous call, so moments
 * can be drawn in any order.
 */
export function drawReview(index: number, time: number, direction: Direction = 'south-east'): void {
  const { name, definition, scenes } = samples[index]!;
  const { damage, totalDamage, pulseOffsets } = definition;
  ctx.fillStyle = '#0d1322';
  ctx.fillRect(0, 0, canvas.width, canvas.height);
  ctx.textAlign = 'center';
  write('VESPERUN  •  บอส Lv.11–20', 640, 43, 22, '#b9b6b4');
  write(`${index + 1}/${samples.length}  ${translate(name)}`, 640, 87, 32);
  write(definition.name, 640, 126, 25, '#f2b04c');
  const pulses = pulseOffsets ? ` (${damage} × ${pulseOffsets.length} จังหวะ)` : '';
  // The total is preferred where the definition has one. Damage of 100 with three pulse offsets
  // adds "100 × 3" in brackets.
  write(`ดาเมจก่อนเกราะ ${totalDamage ?? damage}${pulses}  •  ${debuffText(definition)}`, 640, 165, 19);
  for (const scene of SCENES) drawScene(scenes[scene.key], scene, time, direction);
  write(
    `ท่าพิเศษ Native PixelLab ${native.reviewedClips}/60 คลิป • พื้นที่เตือนแบบโดโจ • Lv.11–20 ยังปิด`,
    640,
    694,
    16,
    '#b9b6b4',
  );
}

let began = performance.now();
let selected = 0;
let everyone = false;
/**
 * While set, the loop goes on but draws nothing, so a picture drawn by a script stays on the
 * canvas.
 */
let manual = false;

function restart(playAll: boolean): void {
  everyone = playAll;
  began = performance.now();
}

function frame(): void {
  if (!manual) {
    const elapsed = Math.max(0, performance.now() - began);
    if (everyone) {
      // At 15,000 ms this gives index 2, with 1000 ms of its turn gone. After the last boss it
      // starts again with the first.
      selected = Math.floor(elapsed / TURN_MS) % samples.length;
      // Setting the index from code fires no change event, so playing all isn't interrupted by it.
      choice.selectedIndex = selected;
    }
    // A single chosen boss repeats its turn without end.
    drawReview(selected, elapsed % TURN_MS);
  }
  requestAnimationFrame(frame);
}

choice.addEventListener('change', () => {
  selected = choice.selectedIndex;
  restart(false);
});
document.querySelector('#play')!.addEventListener('click', () => restart(true));

/** For scripts that take screenshots of single moments. */
Object.assign(globalThis, {
  bossSpecialReview: {
    traces,
    native,
    painter,
    draw: drawReview,
    setManual: (value: boolean) => void (manual = value),
    start() {
      manual = false;
      restart(true);
    },
    canvas,
    dirs: DIRECTIONS,
  },
});
frame();
