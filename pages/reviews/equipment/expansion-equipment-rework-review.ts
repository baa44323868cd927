/*
 * Paints a chosen gear set on two bodies side by side and repeats standing, walking or attacking.
 * `load` turns the form fields into rig kits, while `draw` runs on every animation frame with
 * whatever kits exist, so the picture never waits for loading. Both use a clock that starts at
 * `began`, and `frozen` can hold it at one moment. The fields must be filled from the catalog
 * before the first load reads them. Scripts get the same controls through a global object, plus
 * measurements of single moments.
 */
import { messageOf } from '../../../client/core/api.ts';
import { uiFont } from '../../../client/kit/readable-type.ts';
import { itemIconPath } from '../../../client/icons/item-icons.ts';
import { markup } from '../../../client/kit/drawing/markup.ts';
import { ready, translate } from '../../../client/language/i18n.ts';
import { mountLanguageUI } from '../../../client/language/language-ui.ts';
import type { Direction } from '../../../client/renderer/directions.ts';
import { makeDrawing } from '../../../client/renderer/images/canvas.ts';
import { RigAssets } from '../../../client/rig-rework-v1/assets.ts';
import type { ExpansionCatalog } from '../../../client/rig-rework-v1/equipment-art.ts';
import type { SkinId } from '../../../client/rig-rework-v1/policy.ts';
import { createRigCore } from '../../../client/rig-rework-v1/create-rig-core.ts';
import { RigFrames } from '../../../client/rig-rework-v1/rig-frames.ts';
import type { RigKit } from '../../../client/rig-rework-v1/rig-kit.ts';
import { SETS } from '../../../shared/crafting/crafting.ts';

/** Equipment of the outer districts on both bodies: standing, walking and attacking. */

const GEAR_SETS = ['freight', 'campus', 'airport', 'civic'];
/**
 * Slot names are also the last part of the item ids: `freight` and `head` give
 * `gear-freight-head`.
 */
const SLOTS = ['head', 'armor', 'hands', 'arms', 'belt', 'pants', 'feet', 'bag'];
const EXTRAS = { tool: 'gear-civicShield', charm: 'gear-riverCharm', book: 'gear-metroManual' };
/**
 * `kits` has the same order, and `draw` and `sample` match the two by index. `x` centres both the
 * label and the body.
 */
const BODIES: readonly { skinId: SkinId; label: string; x: number }[] = [
  { skinId: 'male-02', label: 'ชาย', x: 330 },
  { skinId: 'female-01', label: 'หญิง', x: 770 },
];
const CYCLE_MS = 1600;
const STRIKE = { every: 1000, lasts: 640 };

/**
 * 0 stands, 1 walks and 2 attacks from the standing pose.
 */
type Mode = 0 | 1 | 2;

// An address parameter selects the newest body even if it isn't released.
const newestBody = new URLSearchParams(location.search).get('body') === 'latest';
// Imported modules have already run at this point, so the flag only reaches code that reads it
// later.
Object.assign(globalThis, { RIG_GENERATED_BODY_PREVIEW: newestBody });

const part = <T extends HTMLElement>(id: string): T => document.getElementById(id) as T;
const [set, weapon, direction] = ['set', 'weapon', 'direction'].map((id) => part<HTMLSelectElement>(id)) as [
  HTMLSelectElement,
  HTMLSelectElement,
  HTMLSelectElement,
];
const extras = part<HTMLInputElement>('extras');
const canvas = document.querySelector('canvas')!;
const ctx = canvas.getContext('2d')!;
const assets = new RigAssets();
const frames = new RigFrames({ maxEntries: 400 });

/**
 * Empty before the first load and after a failed one; then only the background and the labels are
 * drawn.
 */
let kits: RigKit[] = [];
let assemblies = 0;
let began = performance.now();
let mode: Mode = 0;
/** The time at which the animation is stopped. */
let frozen: number | undefined;

const restart = (): void => void (began = performance.now());
const say = (text: string): void => void (part('status').textContent = text);

/** Loads the current choice; results for older ones are ignored. */
async function load(): Promise<void> {
  // Each call takes a new number. If it no longer matches after the waiting, a newer call has
  // begun, and this one must change neither the kits nor the status, even if it failed.
  const mine = ++assemblies;
  say('กำลังประกอบชิ้นชุด…');
  const facing = direction.value as Direction;
  const choices: Record<string, string> = Object.fromEntries(SLOTS.map((slot) => [slot, `gear-${set.value}-${slot}`]));
  // Without a weapon the key is left out altogether instead of being set to an empty id.
  if (weapon.value) choices.weapon = weapon.value;
  if (extras.checked) Object.assign(choices, EXTRAS);
  try {
    const made: RigKit[] = [];
    for (const { skinId } of BODIES)
      made.push(await createRigCore({ skinId, choices, direction: facing, artPreview: true }, assets, frames));
    if (mine !== assemblies) return;
    // Replaced in one go once both bodies are made, so the previous kits stay on screen until then
    // and the two bodies never show different choices.
    kits = made;
    restart();
    say('Native PixelLab ชิ้นชุดใหม่ + Rigปัจจุบัน • ชาย/หญิง • ยังไม่เปิดLv11–20');
  } catch (error) {
    if (mine !== assemblies) return;
    kits = [];
    say(messageOf(error));
  }
}

function write(text: string, x: number, y: number, size: number): void {
  ctx.font = uiFont(size, 600);
  ctx.fillText(translate(text), x, y);
}

const labelOf = ({ selectedOptions }: HTMLSelectElement): string => selectedOptions[0]?.text ?? '';

function draw(): void {
  ctx.fillStyle = '#141c30';
  ctx.fillRect(0, 0, canvas.width, canvas.height);
  ctx.fillStyle = '#f3ead914';
  for (let x = 0; x <= canvas.width; x += 100) ctx.fillRect(x, 0, 1, canvas.height);
  ctx.fillStyle = '#f3ead9';
  ctx.textAlign = 'center';
  for (const { label, x } of BODIES) write(label, x, 55, 22);
  write(`${labelOf(set)} • ${labelOf(weapon)}`, 550, 90, 18);

  // A frozen time is wrapped like the running one: 1700 shows the moment at 100.
  const time = (frozen ?? performance.now() - began) % CYCLE_MS;
  const strike = time % STRIKE.every;
  // A strike is followed by a pause. At 200 the attack is 200 ms old; at 700 it is past its 640
  // ms, so no attack is passed and the body stands.
  const attackMs = mode === 2 && strike < STRIKE.lasts ? strike : undefined;
  const state = { pose: mode === 1 ? 'walk' : 'idle', motionMs: time, attackMs, sit: 0 } as const;
  kits.forEach((kit, i) => kit.paint(ctx, BODIES[i]!.x, 550, 390, state));
  // The function books its own next run, so it is started just once; another call would add a
  // second loop.
  requestAnimationFrame(draw);
}

/** The state of each body at one moment. */
function sample(ms: number, attack = true) {
  return kits.map((kit, i) => {
    // `paint` returns the measurements only by drawing, so it gets a throwaway canvas and the
    // visible one stays untouched.
    const { ctx: paper } = makeDrawing(192, 192);
    // The time is used as given, without the cycle and the pauses of `draw`.
    const state = { pose: 'idle', motionMs: ms, attackMs: attack ? ms : undefined, sit: 0 } as const;
    const meta = kit.paint(paper, 96, 184, 175, state);
    // A measurement can stand under several names; the first one present is taken.
    return {
      skinId: BODIES[i]!.skinId,
      arms: meta.projectedArms ?? meta.arms ?? meta.nativeArmPoses,
      grip: meta.propProjection?.grip,
      center: meta.center ?? meta.nativeTorsoBones?.waist,
      stage: meta.stage,
      angle: meta.propAngle,
    };
  });
}

function setMode(next: Mode): void {
  mode = next;
  restart();
}

await ready;
mountLanguageUI();
const catalog = await assets.json<ExpansionCatalog>('/assets/expansion-equipment-rework-v2/catalog.json');
for (const id of GEAR_SETS) set.add(new Option(SETS[id]!.name, id));
for (const { id, name, slot } of catalog.items) if (slot === 'weapon') weapon.add(new Option(name, id));
for (const control of [set, weapon, direction, extras]) control.addEventListener('change', () => void load());
part('mode').addEventListener('click', () => setMode(((mode + 1) % 3) as Mode));
// `load` handles its own errors, so drawing begins even if the first kits can't be made.
await load();
draw();
part('gallery').innerHTML = markup`${catalog.items.map(
  ({ id, name, level }) => markup`
    <article class="card">
      <img src="${itemIconPath(id)}" width="110" height="110" alt="${name}" loading="lazy" />
      <p>${name} · Lv.${level}</p>
    </article>`,
)}`.text;

/** For scripts that take screenshots of single moments. */
Object.assign(globalThis, {
  equipmentRework: {
    assets,
    catalog,
    load,
    // A getter, because `load` replaces the array; a plain property would keep showing the first
    // one.
    get kits() {
      return kits;
    },
    setMode,
    // Without a time the animation runs again, from its beginning since `setMode` restarts the
    // clock. The mode falls back to standing unless it is given.
    setFrame(ms: number | undefined, next: Mode = 0) {
      frozen = ms;
      setMode(next);
    },
    sample,
  },
});
