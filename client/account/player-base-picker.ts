/*
 * Draws the fields for a character's look, reads them back as an `Appearance` and keeps a preview
 * in step with them. `lookForm` makes the markup, which must stand inside a form. `bindLook` then
 * stores the saved look on that form and redraws on each change that matters. `getLook` joins the
 * controls with that stored look, so properties without a control survive.
 */
import { RIG_HAIR_STYLES, validRigHair } from '../../shared/town/rig-appearance.ts';
import type { Appearance } from '../../shared/types/appearance.ts';
import { flag, type Markup, markup } from '../kit/drawing/markup.ts';
import { generatedRigEnabled } from '../rig-rework-v1/feature.ts';
import { messageOf } from '../core/api.ts';

/** The controls with which a player chooses a look, and their live preview. */

const DEFAULT_LOOK = {
  gender: 'male',
  hair: 'natural',
  hairColor: '#414853',
  skin: '#c78c62',
  shirt: '#e3d8ba',
  pants: '#414853',
} as const satisfies Appearance;

/**
 * Drives the colour inputs, the reading in `getLook` and the filter of the input listener. A
 * colour added here also needs a value in `DEFAULT_LOOK`.
 */
const COLOURS = [
  ['hairColor', 'สีผม'],
  ['shirt', 'สีเสื้อพื้นฐาน'],
  ['pants', 'สีกางเกงพื้นฐาน'],
] as const;

type Gender = 'male' | 'female';
const genderOf = (look: Appearance): Gender => (look.gender === 'female' ? 'female' : 'male');
/**
 * A colour input takes only the long form, so `#fff` or a missing value gives way to the fallback.
 */
const colourOf = (value: unknown, fallback: string): string =>
  typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value) ? value : fallback;

const hairChoices = (gender: Gender, selected?: string): Markup =>
  markup`${RIG_HAIR_STYLES[gender].map(
    ([id, label]) => markup`<option value="${id}"${flag('selected', id === selected)}>${label}</option>`,
  )}`;

/** A painter for still pictures of a character from one side. */
export interface PreviewPainter {
  preview(canvas: HTMLCanvasElement, character: object, direction: string): Promise<unknown>;
}

export const lookForm = (look: Appearance = DEFAULT_LOOK): Markup => markup`
  <div class="look-form">
    <label class="field">ตัวละคร
      <select name="gender" aria-label="ตัวละคร">
        <option value="male">ชาย</option>
        <option value="female"${flag('selected', look.gender === 'female')}>หญิง</option>
      </select>
    </label>
    ${
      generatedRigEnabled() &&
      markup`
        <label class="field">ทรงผม
          <select name="rigHairId" aria-label="ทรงผม">${hairChoices(genderOf(look), look.rigHairId)}</select>
        </label>`
    }
    ${COLOURS.map(
      ([name, label]) => markup`
        <label class="field">${label}
          <input type="color" name="${name}" aria-label="${label}" value="${colourOf(look[name], DEFAULT_LOOK[name])}" />
        </label>`,
    )}
    <p class="service-note">เลือกสีผม เสื้อกล้าม และกางเกงขาสั้นได้ · เสื้อผ้าที่สวมทับใช้สีของอุปกรณ์</p>
  </div>`;

const controlOf = (form: HTMLFormElement, name: string): HTMLInputElement | HTMLSelectElement | null =>
  form.elements.namedItem(name) as HTMLInputElement | HTMLSelectElement | null;

/**
 * Later sources win: defaults, then the look stored on the form, then the controls. On a form that
 * `bindLook` hasn't seen, the stored look counts as empty.
 */
export function getLook(form: HTMLFormElement): Appearance {
  const before = JSON.parse(form.dataset.originalLook ?? '{}') as Appearance;
  const look: Appearance = { ...DEFAULT_LOOK, ...before };
  for (const [name] of COLOURS) look[name] = controlOf(form, name)?.value ?? before[name] ?? DEFAULT_LOOK[name];
  look.gender = controlOf(form, 'gender')?.value === 'female' ? 'female' : 'male';
  look.hair = 'natural';
  // The skin follows the gender and replaces whatever skin was stored.
  look.skinId = look.gender === 'female' ? 'female-01' : 'male-02';
  const hair = controlOf(form, 'rigHairId');
  // Without a hair list the stored style stays only if it suits the gender, since the gender may
  // just have changed.
  if (hair) look.rigHairId = hair.value;
  else if (!validRigHair(look.gender, look.rigHairId)) delete look.rigHairId;
  return look;
}

export function bindLook(
  form: HTMLFormElement,
  painter: PreviewPainter,
  character: { appearance?: Appearance },
  canvas: HTMLCanvasElement,
): void {
  form.dataset.originalLook = JSON.stringify(character.appearance ?? {});
  const status = form.querySelector<HTMLElement>('.form-error');
  let newest = 0;

  // Previews may finish in another order than they began. Only the newest ticket may write, so if
  // 1 ends after 2 has started, its message is dropped.
  function say(ticket: number, message: string): void {
    if (status && ticket === newest) status.textContent = message;
  }

  function refresh(): void {
    const ticket = ++newest;
    // Look and direction are read now, not in the timer, so each ticket keeps the choice that
    // caused it.
    const appearance = getLook(form);
    const direction = form.dataset.direction ?? 'south';
    say(ticket, 'กำลังเตรียมภาพตัวละคร…');
    setTimeout(() => {
      painter.preview(canvas, { ...character, walking: false, action: undefined, appearance }, direction).then(
        () => say(ticket, ''),
        (error) => say(ticket, messageOf(error) || 'โหลดภาพตัวละครไม่สำเร็จ กรุณาลองเลือกอีกครั้ง'),
      );
    });
  }

  // Rebuilds the list for the chosen gender. The style selected before stays selected if the new
  // list has it too; otherwise the browser shows the first one.
  function rewriteHair(selected?: string): void {
    const hair = controlOf(form, 'rigHairId');
    const gender = controlOf(form, 'gender')?.value === 'female' ? 'female' : 'male';
    if (hair) hair.innerHTML = hairChoices(gender, selected ?? hair.value).text;
  }

  form.addEventListener('input', ({ target }) => {
    const { name } = target as HTMLInputElement;
    if (name === 'gender') rewriteHair();
    if (name === 'gender' || name === 'rigHairId' || COLOURS.some(([colour]) => colour === name)) refresh();
  });
  // The event comes before the browser puts the controls back, hence the timer. An empty string,
  // unlike undefined, keeps `rewriteHair` from holding on to the style chosen before the reset.
  form.addEventListener('reset', () =>
    setTimeout(() => {
      rewriteHair(character.appearance?.rigHairId ?? '');
      refresh();
    }),
  );
  form.addEventListener('click', ({ target }) => {
    const turn = (target as Element).closest<HTMLElement>('[data-turn]');
    if (!turn) return;
    // Kept on the form, so later changes of colour or hair are drawn from the same side.
    form.dataset.direction = turn.dataset.turn;
    refresh();
  });
  refresh();
}

/**
 * Must stand inside the bound form, whose click listener passes `data-turn` on to the painter as
 * the direction.
 */
export const TURN_BUTTONS: Markup = markup`
  <div class="turn-buttons">
    <button type="button" class="button-quiet" data-turn="south">ด้านหน้า</button>
    <button type="button" class="button-quiet" data-turn="south-east">เฉียง</button>
    <button type="button" class="button-quiet" data-turn="north">ด้านหลัง</button>
  </div>`;
