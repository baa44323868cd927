/*
 * Shows a card for each body and direction, wearing the ticked pieces in the chosen action and
 * frame. The selected set links the checkboxes to the models, and a redraw builds fresh models
 * from it. Drawing runs in two passes, first through the katana painter and then through the full
 * player painter, and both wait for art. The passes counter therefore lets a newer redraw stop an
 * older one. The art has to be loaded before the piece list, checkboxes and cards can be built.
 */
import { BASE_DIRECTIONS, type BaseCatalog, PlayerBasePainter } from '../../../client/characters/player-base-avatar.ts';
import { katanaLoadout, SakuraKatanaPainter } from '../../../client/characters/sakura/sakura-katana-avatar.ts';
import { SamuraiArt } from '../../../client/characters/sakura/samurai-art.ts';
import { markup } from '../../../client/kit/drawing/markup.ts';
import { ready } from '../../../client/language/i18n.ts';
import { mountLanguageUI } from '../../../client/language/language-ui.ts';
import type { Direction } from '../../../client/renderer/directions.ts';
import type { CharacterView } from '../../../client/renderer/surface.ts';
import { attackFramePhase } from '../../../client/characters/weapon-attack-motion.ts';

/** All pieces of the samurai set, worn and not worn, on both bodies from all sides. */

const SLOTS: Readonly<Record<string, string>> = {
  head: 'หมวก',
  armor: 'เกราะ',
  pants: 'กางเกง',
  feet: 'รองเท้า',
  bag: 'กระเป๋า',
  hands: 'ถุงมือ',
  arms: 'ปลอกแขน',
  belt: 'เข็มขัด',
  tool: 'อุปกรณ์เอว',
  accessory: 'เครื่องประดับ',
  charm: 'เครื่องราง',
  book: 'คัมภีร์',
};
const GENDERS = { male: 'ชาย', female: 'หญิง' } as const;
const KATANA = 'sakuraKatana';
const FRAMES = 8;
const STEP_MS = 130;
const CUT_MS = 450;
/**
 * Two bodies in eight directions with 17 frames each: one standing, eight walking and eight
 * attacking, so 2 × 8 × 17 = 272.
 */
const WHOLE = 272;

interface Card {
  gender: keyof typeof GENDERS;
  direction: Direction;
  ctx: CanvasRenderingContext2D;
  status: HTMLElement;
}

const part = <T extends HTMLElement>(id: string): T => document.getElementById(id) as T;
const [action, slider] = [part<HTMLSelectElement>('action'), part<HTMLInputElement>('frame')];
const say = (text: string): void => void (part('status').textContent = text);

await ready;
mountLanguageUI();
const art = await SamuraiArt.load({ draft: new URLSearchParams(location.search).has('draft') });
if (!art) {
  // Without art there is nothing to list, so the page says so and the throw ends the module here.
  say('ชุดแยกชิ้นยังไม่พร้อม');
  throw new Error('The samurai pieces are not released');
}
const { complete, frames } = art.catalog;
const katana = new SakuraKatanaPainter(art);
const painter = new PlayerBasePainter({ skins: { male: {}, female: {} } } as BaseCatalog);
// Gives the player painter the same katana painter that the first pass composes with.
painter.samurai.katana.value = katana;

/**
 * The pieces are read from the first frame in the catalog, which stands for all others. An empty
 * catalog gives an empty list.
 */
const pieces = Object.entries(Object.values(frames)[0]?.parts ?? {}).map(([id, { slot }]) => ({ id, slot }));
/**
 * Ids of the worn pieces. It starts full, matching the checkboxes, which are created ticked.
 */
const selected = new Set(pieces.map(({ id }) => id));
say(
  complete
    ? 'ชุดแยกชิ้นครบ 272 เฟรม · ชายและหญิง · ยืน เดิน โจมตี 8 ทิศ'
    : `กำลังเชื่อม ${Object.keys(frames).length}/${WHOLE} เฟรม`,
);
part('description').textContent = 'เลือกถอด–ใส่แต่ละชิ้น แล้วเลื่อนดูเฟรมยืน เดิน และโจมตีได้';
part('parts').innerHTML = markup`${pieces.map(
  ({ id, slot }) => markup`<label><input type="checkbox" value="${id}" checked /> ${SLOTS[slot] ?? slot}</label>`,
)}`.text;
const boxes = [...part('parts').querySelectorAll('input')];
const cards = (Object.keys(GENDERS) as Card['gender'][]).flatMap((gender) =>
  BASE_DIRECTIONS.map((direction) => makeCard(gender, direction)),
);

function makeCard(gender: Card['gender'], direction: Direction): Card {
  const card = document.createElement('article');
  card.className = 'card';
  card.innerHTML = markup`
    <h2>${GENDERS[gender]} · ${direction}</h2>
    <canvas width="192" height="192"></canvas>
    <p class="muted"></p>`.text;
  part('cards').append(card);
  return { gender, direction, ctx: card.querySelector('canvas')!.getContext('2d')!, status: card.querySelector('p')! };
}

/** The time in the middle of a frame of the attack. */
function momentOf(frame: number): number {
  // Searches by halving, as attackFramePhase gives the phase for a time but not the reverse. This
  // relies on the phase rising with time. Frame 3 looks for phase 3.5 / 8 = 0.4375, and 30
  // halvings narrow the interval to about a billionth before it is scaled to milliseconds.
  let [from, to] = [0, 1];
  for (let i = 0; i < 30; i++) {
    const middle = (from + to) / 2;
    if (attackFramePhase(KATANA, middle) < (frame + 0.5) / FRAMES) from = middle;
    else to = middle;
  }
  return ((from + to) / 2) * CUT_MS;
}

/**
 * Makes the view the painters expect from the card's body and the worn pieces. The attack runs
 * from 0 to CUT_MS, the same scale momentOf uses, so the two must change together.
 */
function modelOf({ gender }: Card): CharacterView {
  const worn = pieces.filter(({ id }) => selected.has(id)).map(({ id, slot }) => [slot, { type: id }]);
  return {
    id: 'samurai-pieces',
    x: 0,
    y: 0,
    appearance: { gender },
    equipmentVisuals: { weapon: { type: KATANA }, ...Object.fromEntries(worn) },
    walking: action.value === 'walk',
    ...(action.value === 'attack' && { action: { type: 'attack', at: 0, until: CUT_MS } }),
  };
}

let passes = 0;

/** Draws each view first as the weapon's painter has it, then as players see it, which needs all frames of a side. */
async function draw(index = Number(slider.value)): Promise<void> {
  const pass = ++passes;
  // Standing has a single frame, so the slider is ignored and the label reads 1/8.
  const frame = action.value === 'idle' ? 0 : index;
  part('frame-label').textContent = `เฟรม ${frame + 1}/${FRAMES}`;
  // All models are made before the first wait, so the cards of one pass show the same selection.
  const models = cards.map((card) => ({ card, model: modelOf(card) }));
  for (const { card, model } of models) {
    const { ctx, direction, status } = card;
    // A frame that fails to compose becomes undefined, so one failure marks its own card and the
    // rest go on.
    const made = await katana.compose(katanaLoadout(model)!, action.value, direction, frame).catch(() => undefined);
    // Checked after every wait, or a slow older pass could paint over a newer one.
    if (pass !== passes) return;
    ctx.clearRect(0, 0, 192, 192);
    if (made) ctx.drawImage(made.image, 0, 0);
    status.textContent = made ? 'กำลังเตรียมชุด…' : 'เฟรมนี้ยังไม่พร้อม';
  }
  // An attack needs a moment on its own scale from 0 to 450 ms; the other actions get the real
  // clock.
  const now = action.value === 'attack' ? momentOf(frame) : Date.now();
  for (const { card, model } of models) {
    const { ctx, direction, status } = card;
    const whole = await painter
      .ensureSakuraWeapon()
      .then((layer) => layer?.prepare(model, direction).catch(() => false));
    if (pass !== passes) return;
    // Without the complete layer the card keeps its picture from the first pass.
    if (!whole) continue;
    ctx.clearRect(0, 0, 192, 192);
    // The figure stands at the middle of the 192 pixel canvas. The frame becomes walking time, so
    // frame 3 is 390 ms.
    painter.paintBody(ctx, model, 96, 184, 176, direction, frame * STEP_MS, now);
    status.textContent = 'แสดงผ่าน PlayerBasePainter';
  }
}

function choose(id: string, worn: boolean): void {
  if (worn) selected.add(id);
  else selected.delete(id);
}

function chooseAll(worn: boolean): void {
  // Setting checked from code fires no change event, so the selection is updated by hand and drawn
  // once at the end.
  for (const box of boxes) choose(box.value, (box.checked = worn));
  void draw();
}

part('parts').addEventListener('change', ({ target }) => {
  const { value, checked } = target as HTMLInputElement;
  choose(value, checked);
  void draw();
});
part('all').addEventListener('click', () => chooseAll(true));
part('none').addEventListener('click', () => chooseAll(false));
action.addEventListener('change', () => void draw());
slider.addEventListener('input', () => void draw());
// Lets scripts drive the page. Calling choose changes the selection alone, so draw has to follow
// for it to show.
Object.assign(globalThis, {
  __sakuraNativeParts: { catalog: art.catalog, selected, cards, draw, choose, katana, painter },
});
await draw();
