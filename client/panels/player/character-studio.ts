import { COLORS } from '../../../shared/items/customization.ts';
import type { Appearance } from '../../../shared/types/appearance.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { zoneAt } from '../../../shared/world/world.ts';
import { bindLook, getLook, lookForm } from '../../account/player-base-picker.ts';
import type { Game } from '../../core/game.ts';
import { write } from '../../kit/drawing/write.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import type { Direction } from '../../renderer/directions.ts';
import { pressOnly, sideButtons } from './eight-sides.ts';
import { equipmentPreviewEntity } from './equipment-preview.ts';

/** Changing the player's appearance: previews are free, saving costs one credit. */

const COLOUR_NAMES: Readonly<Record<keyof typeof COLORS, string>> = {
  charcoal: 'เทาถ่าน',
  olive: 'เขียวมะกอก',
  sand: 'ทราย',
  rust: 'แดงอิฐ',
  teal: 'เขียวน้ำทะเล',
  blue: 'น้ำเงิน',
  violet: 'ม่วง',
  cream: 'ครีม',
  black: 'ดำ',
};

const SWATCHES = Object.entries(COLOUR_NAMES).map(([key, name]) => [COLORS[key as keyof typeof COLORS], name] as const);

const DYED = { hairColor: 'สีผม', shirt: 'สีเสื้อ', pants: 'สีกางเกง' } as const;

export const colourName = (colour: string): string =>
  SWATCHES.find(([swatch]) => swatch === colour.toLowerCase())?.[1] ?? 'กำหนดเอง';

export interface SaveState {
  credits: number;
  canSave: boolean;
  reason: string;
}

export function appearanceSaveState({
  appearanceCredits,
  paymentHold,
  mapId,
}: Partial<Pick<SelfState, 'appearanceCredits' | 'paymentHold' | 'mapId'>> = {}): SaveState {
  const credits = Number.isSafeInteger(appearanceCredits) ? Math.max(0, appearanceCredits!) : 0;
  const safe = zoneAt(mapId) === 'safe';
  return {
    credits,
    canSave: credits > 0 && !paymentHold && safe,
    reason: paymentHold
      ? 'บัญชีอยู่ระหว่างตรวจสอบการชำระ'
      : !safe
        ? 'กลับเขตปลอดภัยเพื่อบันทึกรูปลักษณ์'
        : credits
          ? 'การบันทึกครั้งนี้ใช้สิทธิ์ 1 ครั้ง'
          : 'ยังไม่มีสิทธิ์ · ทดลองรูปลักษณ์ได้ก่อนซื้อ',
  };
}

/** Updates whether the form can be saved, which depends on where the player is. */
export function updateAppearanceAvailability(root: HTMLElement, player: SelfState): void {
  const form = root.querySelector<HTMLFormElement>('#look-form');
  if (!form) return;
  const { credits, canSave, reason } = appearanceSaveState(player);
  const saving = form.dataset.appearanceSaving === 'true';
  const save = form.querySelector<HTMLButtonElement>('[data-save-look]')!;
  hold(save, saving || !canSave);
  write(save, saving ? 'กำลังบันทึก…' : canSave ? 'บันทึกรูปลักษณ์ · ใช้ 1 สิทธิ์' : 'บันทึกรูปลักษณ์');
  write(form.querySelector('[data-credits]')!, `${credits} ครั้ง`);
  write(form.querySelector('[data-save-reason]')!, saving ? 'รอยืนยันจากเกม…' : reason);
}

const swatches = ([name, label]: [string, string]): Markup => markup`
  <fieldset class="swatches" data-dye="${name}">
    <legend>${label} <span class="muted"></span></legend>
    ${SWATCHES.map(
      ([colour, title]) =>
        markup`<button type="button" data-swatch="${colour}" style="--swatch: ${colour}" aria-label="${label} · ${title}" title="${title}"></button>`,
    )}
  </fieldset>`;

export const appearanceStudio = (fields: Markup): Markup => markup`
  <form id="look-form" class="studio">
    <div class="studio-stage">
      <h3>ตัวอย่างตัวละคร <small class="muted">หมุนได้ 8 มุม</small></h3>
      <canvas width="320" height="360" role="img" aria-label="ตัวอย่างรูปลักษณ์ก่อนบันทึก"></canvas>
      <p class="form-error muted" role="status"></p>
      ${sideButtons('data-turn')}
      <div class="studio-modes">${[false, true].map(
        (bare) =>
          markup`<button type="button" class="button-quiet" data-bare="${String(bare)}" aria-pressed="${String(!bare)}">${bare ? 'ตัวพื้นฐาน' : 'ชุดที่สวม'}</button>`,
      )}</div>
      <p class="muted"><span>ดูสีเสื้อและกางเกงในโหมดตัวพื้นฐาน</span><br /><span>เสื้อผ้าที่สวมทับใช้สีของอุปกรณ์</span></p>
    </div>
    <div class="studio-editor">
      <header><div><small class="eyebrow">แต่งผู้รอดชีวิต</small><h3>รูปลักษณ์ของคุณ</h3></div>
        <button type="reset" class="button-quiet">คืนค่าเดิม</button></header>
      ${fields}
      ${Object.entries(DYED).map(swatches)}
      <div class="card studio-save">
        <p><span>สิทธิ์คงเหลือ</span> <b data-credits></b></p>
        <button class="button" data-save-look${flag('disabled', true)}></button>
        <p class="muted" data-save-reason role="status"></p>
      </div>
      <p class="studio-credits"><small class="muted">100 บาท / ครั้ง</small>
        <a href="/topup?product=appearance" target="_blank" rel="noopener">ซื้อสิทธิ์เปลี่ยนรูปลักษณ์ →</a></p>
    </div>
  </form>`;

/** Functions that repaint a form's preview, for changes of the player's equipment. */
const repaints = new WeakMap<HTMLElement, () => void>();

export function appearanceTab(place: HTMLElement, game: Game): void {
  const { self } = game.state!;
  if (redraw(place, appearanceStudio(lookForm(self.appearance))))
    repaints.set(place, bindAppearanceStudio(place, game));
  else repaints.get(place)!();
  updateAppearanceAvailability(place, self);
}

/** Returns a function that repaints the preview. */
function bindAppearanceStudio(place: HTMLElement, game: Game): () => void {
  const form = place.querySelector('form')!;
  const canvas = form.querySelector('canvas')!;
  const fieldOf = (name: string): HTMLInputElement => form.elements.namedItem(name) as HTMLInputElement;
  let bare = false;

  const painter = {
    async preview(stage: HTMLCanvasElement, { appearance }: { appearance?: Appearance }, direction: string) {
      const worn = equipmentPreviewEntity({ ...game.state!.self, appearance });
      const nothing = { inventory: [], equipment: {}, avatar: {}, look: {}, equipmentVisuals: {} };
      await game.renderer.avatar?.preview?.(stage, bare ? { ...worn, ...nothing } : worn, direction as Direction);
    },
  };
  const repaint = (): void =>
    void painter
      .preview(canvas, { appearance: getLook(form) }, form.dataset.direction ?? 'south')
      // If the preview fails, the previous picture stays.
      .catch(() => undefined);

  function sync(): void {
    for (const group of form.querySelectorAll<HTMLElement>('[data-dye]')) {
      const { value } = fieldOf(group.dataset.dye!);
      const chosen = group.querySelector(`[data-swatch="${value.toLowerCase()}"]`) ?? undefined;
      pressOnly(group, '[data-swatch]', chosen);
      write(group.querySelector('legend span')!, colourName(value));
    }
  }

  bindLook(form, painter, game.state!.self, canvas);
  form.addEventListener('input', sync);
  // The fields are reset only after the event.
  form.addEventListener('reset', () => setTimeout(sync));
  press(form, '[data-turn]', (button) => pressOnly(form, '[data-turn]', button));
  press(form, '[data-swatch]', (button) => {
    fieldOf(button.closest<HTMLElement>('[data-dye]')!.dataset.dye!).value = button.dataset.swatch!;
    sync();
    repaint();
  });
  press(form, '[data-bare]', (button) => {
    bare = button.dataset.bare === 'true';
    pressOnly(form, '[data-bare]', button);
    repaint();
  });
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void save(place, form, game);
  });
  sync();
  return repaint;
}

async function save(place: HTMLElement, form: HTMLFormElement, game: Game): Promise<void> {
  if (form.querySelector<HTMLButtonElement>('[data-save-look]')!.disabled) return;
  const show = (): void => updateAppearanceAvailability(place, game.state!.self);
  form.dataset.appearanceSaving = 'true';
  show();
  await game.send('appearance', { appearance: getLook(form) });
  delete form.dataset.appearanceSaving;
  show();
}
