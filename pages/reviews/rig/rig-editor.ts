/*
 * Builds a figure for the chosen body, direction and clothing preset, repaints it on every
 * animation frame, and lets its parts be moved, scaled and turned with sliders. The current kit is
 * the shared state: loading replaces it, the sliders and imported files tune it, and painting and
 * export read from it. The page first waits for its texts and the equipment registry, then fills
 * the selects and builds the sliders, since the first load reads all of these. Painting starts
 * once that load has succeeded.
 */
import { messageOf } from '../../../client/core/api.ts';
import { markup } from '../../../client/kit/drawing/markup.ts';
import { ready, translate } from '../../../client/language/i18n.ts';
import { mountLanguageUI } from '../../../client/language/language-ui.ts';
import type { Direction } from '../../../client/renderer/directions.ts';
import { RigAssets } from '../../../client/rig-rework-v1/assets.ts';
import type { ActiveEquipment } from '../../../client/rig-rework-v1/equipment-art.ts';
import { RIG_DIRECTION_NAMES, RIG_DIRECTIONS } from '../../../client/renderer/facing.ts';
import { ADJUSTMENTS, type RigAdjustments, type RigPartAdjustment } from '../../../client/rig-rework-v1/kit/tuning.ts';
import type { RigPoseState, SkinId } from '../../../client/rig-rework-v1/policy.ts';
import { createRigCore } from '../../../client/rig-rework-v1/create-rig-core.ts';
import { RigFrames } from '../../../client/rig-rework-v1/rig-frames.ts';
import type { RigKit } from '../../../client/rig-rework-v1/rig-kit.ts';

/** An editor for placing the parts of the animated figure. Changes are saved to a file, not to the game's art. */

const LABELS: Readonly<Record<string, string>> = {
  head: 'หัว / หมวก',
  torso: 'ลำตัว',
  pelvis: 'เอว / ชายเกราะ',
  lu: 'ต้นแขนซ้าย',
  ru: 'ต้นแขนขวา',
  lf: 'ปลายแขนซ้าย',
  rf: 'ปลายแขนขวา',
  lh: 'มือซ้าย',
  rh: 'มือขวา',
  lt: 'ต้นขาซ้าย',
  rt: 'ต้นขาขวา',
  ls: 'หน้าแข้งซ้าย',
  rs: 'หน้าแข้งขวา',
  lp: 'เท้าซ้าย',
  rp: 'เท้าขวา',
  directionalBag: 'กระเป๋าตามทิศ',
  bagRear: 'กระเป๋าหลัง',
  bagFront: 'สายกระเป๋าหน้า',
  directionalAttachments: 'อุปกรณ์ตามทิศ',
  attachments: 'อุปกรณ์เสริม',
};

type Name = keyof RigPartAdjustment;

/**
 * The key order matters: it sets the order of the sliders on the page and pairs them with their
 * fields by index.
 */
const SLIDERS: Readonly<Record<Name, readonly [label: string, step: number]>> = {
  x: ['ซ้าย / ขวา', 1],
  y: ['ขึ้น / ลง', 1],
  sx: ['ความกว้าง', 0.01],
  sy: ['ความสูง', 0.01],
  rotation: ['หมุน', 1],
};
const NAMES = Object.keys(SLIDERS) as Name[];

const FIRST_PRESET = 'sakura';
const MOST_BYTES = 100_000;
const LINK_MS = 1000;
/**
 * A blow starts every 1600 ms and is shown for its first 620 ms, leaving 980 ms of rest.
 */
const BLOW = { every: 1600, lasts: 620 };

const part = <T extends HTMLElement>(id: string): T => document.getElementById(id) as T;
const select = (id: string): HTMLSelectElement => part<HTMLSelectElement>(id);
const [gender, direction, preset] = [select('gender'), select('direction'), select('preset')];
const [pose, shown] = [select('pose'), select('part')];
const [attack, joints] = [part<HTMLInputElement>('attack'), part<HTMLInputElement>('joints')];
const canvas = document.querySelector('canvas')!;
const ctx = canvas.getContext('2d')!;

const assets = new RigAssets();
const frames = new RigFrames({ maxEntries: 1 });
let kit: RigKit | undefined;
/**
 * Number of loads begun so far. A load compares its own number with this one to learn whether a
 * newer choice has overtaken it.
 */
let loads = 0;

const say = (text: string): void => void (part('status').textContent = translate(text));
const sliders = (): HTMLInputElement[] => NAMES.map((name) => part<HTMLInputElement>(`slide-${name}`));

/**
 * Reads the values back from the kit, so the sliders show what it holds. A part or field without
 * an adjustment shows the default, the third entry in ADJUSTMENTS.
 */
function showSliders(): void {
  const adjusted = kit?.exportAdjustments().parts[shown.value];
  sliders().forEach((slider, i) => {
    const name = NAMES[i]!;
    slider.value = String(adjusted?.[name] ?? ADJUSTMENTS[name][2]);
    // Read back from the slider, because a range input fits an assigned value to its limits and
    // step.
    (slider.nextElementSibling as HTMLOutputElement).value = slider.value;
  });
}

/**
 * Changes the selected part and then refreshes the sliders from the kit. Before a kit exists
 * nothing is tuned and the sliders show their defaults.
 */
function tune(adjustment: Partial<RigPartAdjustment>): void {
  kit?.tune(shown.value, adjustment);
  showSliders();
}

/** Loads the current choice; results for older ones are ignored. */
async function load({ items, sets }: ActiveEquipment): Promise<void> {
  const mine = ++loads;
  say('กำลังประกอบ…');
  const slots = new Map(items.map(({ id, slot }) => [id, slot]));
  // Turns the set's item ids into pairs of slot and id. They are spread after the crowbar below,
  // so a set with its own weapon replaces it; an unknown preset leaves just the crowbar.
  const worn = sets[preset.value]?.items.map((id) => [slots.get(id), id]) ?? [];
  const made = await createRigCore(
    {
      skinId: gender.value as SkinId,
      direction: direction.value as Direction,
      choices: { weapon: 'crowbar', ...Object.fromEntries(worn) },
      tuning: true,
    },
    assets,
    frames,
  );
  // If a second choice is made while load 1 is waiting, loads is 2 by now and the older figure is
  // dropped before it can replace the kit.
  if (mine !== loads) return;
  kit = made;
  shown.replaceChildren(...made.parts.map((name) => new Option(translate(LABELS[name] ?? name), name)));
  // The options must be in place first, as a select can't take a value that none of them has. The
  // sliders then read this part.
  shown.value = 'head';
  showSliders();
  say('พร้อมปรับ · ค่าที่ส่งออกแยกชายหญิงและแต่ละทิศ');
}

function save(): void {
  if (!kit) return;
  const file = new Blob([JSON.stringify(kit.exportAdjustments(), null, 2)], { type: 'application/json' });
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = `rig-adjustments-${kit.skinId}-${kit.direction}.json`;
  link.click();
  // The address is kept for a second so that the browser can begin the download before it is
  // revoked.
  setTimeout(() => URL.revokeObjectURL(link.href), LINK_MS);
}

/**
 * Size, version, body and direction are all checked before the first part is tuned, so a file
 * refused here leaves the kit as it was.
 */
async function open(file: File | undefined): Promise<void> {
  if (!file || file.size > MOST_BYTES) throw new Error('ไฟล์ใหญ่เกินไป');
  const saved = JSON.parse(await file.text()) as Partial<RigAdjustments> | null;
  if (saved?.version !== 1 || saved.skinId !== gender.value || saved.direction !== direction.value)
    throw new Error('เลือกชายหญิงและทิศให้ตรงกับไฟล์');
  try {
    for (const [name, adjustment] of Object.entries(saved.parts ?? {})) kit?.tune(name, adjustment);
  } finally {
    // If a part makes tuning throw, the parts before it stay changed, so the sliders are refreshed
    // either way.
    showSliders();
  }
}

/**
 * Derives the pose from the clock alone. At 3500 ms the moment is 3500 − 2 × 1600 = 300, which is
 * inside the blow; at 2300 ms it is 700, so there is none. A sitting figure doesn't strike.
 */
function stateAt(time: number): RigPoseState {
  const [sits, moment] = [pose.value === 'sit', time % BLOW.every];
  return {
    pose: pose.value as RigPoseState['pose'],
    sit: sits ? 1 : 0,
    motionMs: time,
    attackMs: attack.checked && !sits && moment < BLOW.lasts ? moment : undefined,
    joints: joints.checked,
  };
}

/**
 * Clears the canvas, paints the kit and asks for the next frame. During a reload the previous kit
 * stays in view.
 */
function draw(time: number): void {
  ctx.fillStyle = '#27343b';
  ctx.fillRect(0, 0, canvas.width, canvas.height);
  kit?.paint(ctx, 240, 480, 390, stateAt(time));
  requestAnimationFrame(draw);
}

await ready;
mountLanguageUI();
const registry = await assets.json<ActiveEquipment>('active-equipment.json');
for (const name of RIG_DIRECTIONS) direction.add(new Option(translate(RIG_DIRECTION_NAMES[name]), name));
for (const [id, { name }] of Object.entries(registry.sets)) preset.add(new Option(translate(name), id));
// Chosen after the options were added, because the first load reads its set from this select.
preset.value = FIRST_PRESET;
part('sliders').innerHTML = markup`${NAMES.map((name) => {
  const [label, step] = SLIDERS[name];
  const [least, most] = ADJUSTMENTS[name];
  return markup`
    <label>${label}<input type="range" id="slide-${name}" min="${least}" max="${most}" step="${step}" /><output></output></label>`;
})}`.text;

const complain = (error: unknown): void => say(messageOf(error));
for (const control of [gender, direction, preset])
  control.addEventListener('change', () => void load(registry).catch(complain));
shown.addEventListener('change', showSliders);
// The input event bubbles up from whichever slider moved, and all five values are sent together.
part('sliders').addEventListener('input', () =>
  tune(Object.fromEntries(sliders().map((slider, i) => [NAMES[i], Number(slider.value)]))),
);
part('reset').addEventListener('click', () => tune({}));
part('export').addEventListener('click', save);
part<HTMLInputElement>('import').addEventListener('change', ({ target }) => {
  const field = target as HTMLInputElement;
  void open(field.files?.[0])
    .catch(complain)
    .finally(() => void (field.value = ''));
});

/** For scripts that read the result. */
Object.assign(globalThis, {
  rigEditor: {
    // A getter, because each finished load puts a new kit in place and a copied reference would go
    // stale.
    get kit() {
      return kit;
    },
    get adjustments() {
      return kit?.exportAdjustments();
    },
  },
});
// Shows the error on the page and throws it again, so the painting loop below isn't started
// without a figure.
await load(registry).catch((error: unknown) => {
  complain(error);
  throw error;
});
requestAnimationFrame(draw);
