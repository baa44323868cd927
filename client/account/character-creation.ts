import { PLAYER_NAME_MAX_LENGTH } from '../../shared/people/name-change.ts';
import { markup } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';
import { type Api, messageOf } from '../core/api.ts';
import { bindLook, getLook, lookForm, type PreviewPainter, TURN_BUTTONS } from './player-base-picker.ts';
import { bindPlayerNameInput } from './player-name-input.ts';

/** The form for a new character, which returns to the list afterwards. */
export function showCreation(root: HTMLElement, painter: PreviewPainter, api: Api, back: () => void): void {
  root.classList.add('auth-screen', 'entry-screen');
  root.innerHTML = markup`
    <div class="create-card card">
      <button type="button" class="button-quiet" data-create-back>← กลับไปเลือกตัวละคร</button>
      <span class="eyebrow" translate="no">VESPERUN / NEW SURVIVOR</span>
      <h1>เริ่มเรื่องราวของคุณ</h1>
      <p class="service-note">เงินเริ่มต้น 0 · อาหาร 1 และผ้าพันแผล 1 · ไม่มีอุปกรณ์สวมใส่</p>
      <form id="create-form">
        <div class="create-preview"><canvas width="300" height="330" aria-label="รูปลักษณ์ตัวละคร"></canvas>${TURN_BUTTONS}</div>
        <div class="create-fields">
          <label class="field">ชื่อตัวละคร
            <input name="name" required placeholder="ชื่อแสดงผล 1–${PLAYER_NAME_MAX_LENGTH} ตัวอักษร" autocomplete="nickname" />
          </label>
          ${lookForm()}
          <p class="form-error service-note" role="status"></p>
          <p class="create-error error-line" role="alert"></p>
          <button class="button">สร้างตัวละคร →</button>
        </div>
      </form>
    </div>`.text;
  root.scrollTop = 0;
  const form = root.querySelector('form')!;
  const name = form.querySelector<HTMLInputElement>('[name="name"]')!;
  const problem = form.querySelector<HTMLElement>('.create-error')!;
  const submit = form.querySelector<HTMLButtonElement>('button.button')!;
  bindPlayerNameInput(name);
  bindLook(form, painter, {}, form.querySelector('canvas')!);
  press(root, '[data-create-back]', back);
  // What was said of the last name isn't true of the next one.
  name.addEventListener('input', () => (problem.textContent = ''));
  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    submit.disabled = true;
    problem.textContent = '';
    try {
      await api('/api/character', { name: name.value, appearance: getLook(form) });
      back();
    } catch (error) {
      problem.textContent = messageOf(error);
      // A phone's keyboard may lie over it.
      problem.scrollIntoView({ block: 'center' });
    } finally {
      submit.disabled = false;
    }
  });
}
