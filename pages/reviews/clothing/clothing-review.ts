/*
 * Lets a visitor dress a figure and watch it move or step through its frames. The controls for
 * clothes change one shared object, after which change updates the form and starts a refresh. The
 * refresh prepares the pictures, then publishes the actor and its clip for the draw loop, which
 * runs all the time but paints only when they are ready. Since loading is asynchronous, a revision
 * number decides which result still counts.
 */
import { messageOf } from '../../../client/core/api.ts';
import { PlayerBasePainter } from '../../../client/characters/player-base-avatar.ts';
import { sakuraWeaponLoadout, WEAPONS } from '../../../client/characters/samurai/sakura-weapon-layer.ts';
import type { PosedFrame } from '../../../client/characters/sakura/moment-painter.ts';
import { drawWhole } from '../../../client/characters/draw-frame.ts';
import { markup } from '../../../client/kit/drawing/markup.ts';
import { ready as translated } from '../../../client/language/i18n.ts';
import { mountLanguageUI } from '../../../client/language/language-ui.ts';
import type { Direction } from '../../../client/renderer/directions.ts';
import type { CharacterView } from '../../../client/renderer/surface.ts';
import type { Gender } from '../../../client/rig-rework-v1/body/anatomy.ts';
import { mountHairControls } from '../../../client/rig-rework-v1/body/hair-controls.ts';
import { RIG_DIRECTION_NAMES, RIG_DIRECTIONS } from '../../../client/renderer/facing.ts';
import { livePainter } from '../../../client/rig-rework-v1/live-painter.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { CLOTHING_CHOICES, CLOTHING_PRESETS, clothingName } from './sakura-clothing-review-catalog.ts';
import {
  CUSTOM,
  type Outfit,
  PIECES,
  slotOf,
  startTryingOn,
  togglePiece,
  visualsOf,
  wearOrdinary,
  wearOutfit,
  wearPreset,
} from './try-on.ts';

/** A figure in any combination of clothes and weapons, animated or frame by frame. */

const LABELS: Readonly<Record<string, string>> = {
  sakuraHead: 'หมวก',
  sakuraArmor: 'เกราะ',
  sakuraPants: 'กางเกง',
  sakuraFeet: 'รองเท้า',
  sakuraBag: 'ธง/กระเป๋า',
  sakuraHands: 'มือ',
  sakuraArms: 'แขน',
  sakuraBelt: 'เข็มขัด',
  sakuraTool: 'เครื่องมือ',
  sakuraAccessory: 'เครื่องประดับ',
  sakuraCharm: 'เครื่องราง',
  sakuraBook: 'หนังสือ',
};
const FEET = [160, 335] as const;
const HEIGHT = 280;
/**
 * One real second advances the animation by 650 ms.
 */
const SPEED = 0.65;
/**
 * In animation time. The second value applies only when the weapon has no clip with a duration of
 * its own.
 */
const BLOW = { every: 1400, lasts: 1000 };

const part = <T extends HTMLElement>(id: string): T => document.getElementById(id) as T;
const select = (id: string): HTMLSelectElement => part<HTMLSelectElement>(id);
/**
 * The ids of these controls also serve as names of the query parameters read at the end.
 */
const [gender, weapon, direction, action] = [select('gender'), select('weapon'), select('direction'), select('action')];
const [outfit, preset, armor] = [select('outfit'), select('set-style'), select('ordinary-armor')];
const [slots, ordinary, pause, baseline] = ['slots', 'ordinary-pieces', 'pause', 'baseline'].map(part) as [
  HTMLElement,
  HTMLElement,
  HTMLButtonElement,
  HTMLElement,
];
const step = part<HTMLInputElement>('step');
const ctx = part<HTMLCanvasElement>('model').getContext('2d')!;
const say = (text: string): void => void (part('status').textContent = text);
const complain = (error: unknown): void => say(`โหลดตัวอย่างไม่สำเร็จ: ${messageOf(error)}`);

const fill = (list: HTMLSelectElement, options: Iterable<readonly [value: string, label: string]>): void => {
  for (const [value, label] of options) list.add(new Option(label, value));
};
const named = (ids: readonly string[]): (readonly [string, string])[] => ids.map((id) => [id, clothingName(id)]);

await translated;
mountLanguageUI();
fill(weapon, [['', 'ไม่ถืออาวุธ'], ...WEAPONS.map((id) => [id, ITEMS[id]?.name ?? id] as const)]);
fill(
  direction,
  RIG_DIRECTIONS.map((name) => [name, RIG_DIRECTION_NAMES[name]]),
);
fill(preset, [...Object.entries(CLOTHING_PRESETS).map(([id, { name }]) => [id, name] as const), [CUSTOM, 'เลือกเอง']]);
fill(armor, named(CLOTHING_CHOICES.armor!));
/**
 * Armour has a list of its own, so only the other slots get a generated one.
 */
const { armor: _, ...others } = CLOTHING_CHOICES;
// A slot borrows the label of the piece that occupies the same slot, or shows its own name if
// there is none.
ordinary.innerHTML = markup`${Object.entries(others).map(
  ([slot, ids]) => markup`
    <label class="field">
      ${LABELS[PIECES.find((piece) => slotOf(piece) === slot) ?? ''] ?? slot}
      <select data-slot="${slot}">
        <option value="">ไม่ใส่</option>
        ${named(ids).map(([id, name]) => markup`<option value="${id}">${name}</option>`)}
      </select>
    </label>`,
)}`.text;
slots.innerHTML = markup`${PIECES.map(
  (piece) => markup`<label><input type="checkbox" value="${piece}" /> ${LABELS[piece]!}</label>`,
)}`.text;

const look = startTryingOn();
const base = await PlayerBasePainter.load({ lazy: true });
const painter = await livePainter(base);
/**
 * Raised by each refresh; work that finds a newer number after waiting must not publish its
 * result.
 */
let revision = 0;
/**
 * While false, the canvas keeps its last picture.
 */
let ready = false;
let actor: CharacterView;
let clock = 0;
/**
 * Undefined when there is no clip for the chosen weapon and action; stepping is then disabled.
 */
let clip: { length: number; duration: number } | undefined;
let paused = false;
/** The frame shown while the animation is stopped. */
let still: PosedFrame | undefined;

const facing = (): Direction => direction.value as Direction;
/**
 * The button's attribute is the only place where this state is kept.
 */
const isCompared = (): boolean => baseline.getAttribute('aria-pressed') === 'true';

/**
 * One change can affect several controls, so they are all set again from the shared object. An
 * empty slot selects the option with the empty value.
 */
function showChoice(): void {
  outfit.value = look.outfit;
  preset.value = look.preset;
  armor.value = look.worn.armor ?? look.armor;
  for (const list of ordinary.querySelectorAll('select')) list.value = look.worn[list.dataset.slot!] ?? '';
  for (const box of slots.querySelectorAll('input')) box.checked = look.pieces.has(box.value);
}

/** Draws the current choice; results for older ones are ignored. */
async function refresh(): Promise<void> {
  const mine = ++revision;
  ready = false;
  say('กำลังเตรียมชุด…');
  const figure = gender.value as Gender;
  // A new object for each refresh, so an outdated one never alters the actor that is being drawn.
  const next: CharacterView = {
    id: 'local-sakura-preview',
    x: 0,
    y: 0,
    avatar: { body: 'sakura' },
    appearance: { gender: figure, ...hairOf(figure), samuraiLoose: false, samuraiBattle: false },
    equipmentVisuals: visualsOf(look, weapon.value),
  };
  try {
    await painter.prepare(next);
    const samurai = await painter.ensureSakuraWeapon();
    await samurai?.prepare(next, facing());
    await base.wardrobe.preparePreview(next, facing());
    // A newer refresh may have begun during the waits. It is checked before anything shared is
    // assigned.
    if (mine !== revision) return;
    actor = next;
    clock = performance.now();
    clip = samurai?.clip(next, action.value, facing());
    // Steps count from zero, so a clip of 12 frames ends at 11.
    step.max = String((clip?.length ?? 1) - 1);
    step.value = '0';
    step.disabled = pause.disabled = !clip;
    still = undefined;
    // A pause outlasts a change of clothes, so the still frame is composed again for the new look.
    // That is another wait, hence the second check.
    if (paused) await holdStill();
    if (mine !== revision) return;
    ready = true;
    say('ท่าประจำอาวุธ · ชุด มือ และอาวุธใช้เฟรมเดียวกัน');
  } catch (error) {
    // Errors of outdated refreshes are dropped. After a current one, ready stays false and nothing
    // more is painted until a refresh succeeds.
    if (mine === revision) complain(error);
  }
}

async function holdStill(): Promise<void> {
  const mine = revision;
  const loadout = sakuraWeaponLoadout(actor);
  const samurai = await painter.ensureSakuraWeapon();
  const index = Number(step.value);
  // Without a loadout there is no still frame, and draw falls back to the moving figure.
  const frame = loadout && (await samurai?.compose(loadout, action.value, facing(), index));
  // Dragging the slider starts several of these at once. Only the one that matches both the
  // current look and the slider's position is kept, in whatever order they finish.
  if (mine === revision && index === Number(step.value)) still = frame;
}

/**
 * Pausing holds the frame at which draw last left the slider. Resuming resets the clock, so the
 * movement starts from its beginning.
 */
function setPaused(on: boolean): void {
  paused = on;
  pause.textContent = on ? 'เล่นการเคลื่อนไหวต่อ' : 'หยุดเพื่อไล่ทีละเฟรม';
  if (on) void holdStill().catch(complain);
  else clock = performance.now();
}

function draw(): void {
  // Requested before the test below, so the loop survives the time in which nothing is ready.
  requestAnimationFrame(draw);
  if (!ready) return;
  const time = (performance.now() - clock) * SPEED;
  const { length = 1, duration = BLOW.lasts } = clip ?? {};
  const strikes = action.value === 'attack' || action.value === 'reload';
  // Start of the current blow: at time 3000 it is 2800, so the blow is 200 ms old. Other actions
  // run continuously from zero.
  const at = strikes ? Math.floor(time / BLOW.every) * BLOW.every : 0;
  ctx.clearRect(0, 0, 320, 360);
  if (paused && still) drawWhole(ctx, still.image, still.pivot, ...FEET, HEIGHT / still.bodyHeight);
  else {
    const moving = {
      ...actor,
      walking: action.value === 'walk',
      action: strikes ? { type: action.value, at, until: at + duration } : null,
    } as CharacterView;
    // The comparison uses the base painter alone, with the same actor and time.
    (isCompared() ? base : painter).paint(ctx, moving, ...FEET, HEIGHT, facing(), time, time);
  }
  if (!clip) return;
  const progress = strikes ? (time - at) / duration : (time % duration) / duration;
  // A blow ends before the next begins, so progress can pass 1: with 10 frames in 1000 ms, 1200 ms
  // gives 12 and is held at index 9. While paused the slider belongs to the visitor and isn't
  // overwritten.
  if (!paused) step.value = String(Math.min(length - 1, Math.floor(progress * length)));
  part('frame-count').textContent = `${Number(step.value) + 1} / ${length}`;
}

function change(make: () => void): void {
  make();
  showChoice();
  void refresh();
}

/**
 * Has to be set before the first refresh, which calls it to add the hair to the appearance.
 */
const hairOf = mountHairControls(part('hair'), () => void refresh());
outfit.addEventListener('change', () => change(() => wearOutfit(look, outfit.value as Outfit)));
preset.addEventListener('change', () => change(() => wearPreset(look, preset.value)));
armor.addEventListener('change', () => change(() => wearOrdinary(look, 'armor', armor.value)));
// Change events bubble, so one listener serves all the generated lists and finds the slot in the
// list's data attribute.
ordinary.addEventListener('change', ({ target }) => {
  const { dataset, value } = target as HTMLSelectElement;
  change(() => wearOrdinary(look, dataset.slot!, value));
});
slots.addEventListener('change', ({ target }) => change(() => togglePiece(look, (target as HTMLInputElement).value)));
// These aren't part of the shared look, so a refresh is enough.
for (const control of [gender, weapon, direction, action]) control.addEventListener('change', () => void refresh());
pause.addEventListener('click', () => setPaused(!paused));
step.addEventListener('input', () => setPaused(true));
baseline.addEventListener('click', () => {
  const on = !isCompared();
  baseline.setAttribute('aria-pressed', String(on));
  baseline.textContent = on ? 'กลับไปดูหลังแก้' : 'เปรียบเทียบก่อนแก้';
  void refresh();
});

const query = new URLSearchParams(location.search);
// The default, set first so that the address can override it.
weapon.value = 'sakuraKatana';
for (const control of [gender, direction, action, weapon]) {
  const wanted = query.get(control.id);
  // Accepts only values that the list offers; a missing or unknown one leaves the control as it
  // is.
  if ([...control.options].some(({ value }) => value === wanted)) control.value = wanted!;
}
const wanted = query.get('outfit');
if (wanted === 'weapon-only' || wanted === 'sakura') wearOutfit(look, wanted);
showChoice();
Object.assign(globalThis, {
  sakuraReview: {
    painter,
    // Getters, because these variables are assigned anew; a plain property would keep the value
    // from the start.
    get ready() {
      return ready;
    },
    get actor() {
      return actor;
    },
  },
});
void refresh();
draw();
