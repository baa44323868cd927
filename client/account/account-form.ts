import {
  PASSWORD_LENGTH,
  REMEMBERED_DAYS,
  USERNAME_HELP,
  USERNAME_MAX_LENGTH,
  validUsername,
} from '../../shared/people/account-rules.ts';
import { clientPlatformFromUserAgent } from '../../shared/people/client-platform.ts';
import { complain } from '../kit/complain.ts';
import { readPreference, removePreference, writePreference } from '../kit/local-preferences.ts';
import { flag, type Markup, markup } from '../kit/drawing/markup.ts';
import { type Api, messageOf } from '../core/api.ts';
import { putOut } from './put-out.ts';

/** The form for signing in or creating an account. */

type Mode = 'login' | 'register';

const FACES = {
  login: {
    kicker: 'WELCOME BACK, SURVIVOR',
    title: 'กลับสู่เมืองประเวศ',
    intro: 'แสงไฟยังรอคุณอยู่ กลับไปผจญภัยกันต่อ',
    nameHelp: ['เข้าสู่ระบบได้ทั้งตัวพิมพ์เล็กและตัวพิมพ์ใหญ่'],
    least: 1,
    placeholder: 'รหัสผ่านของคุณ',
    passwordHelp: 'รหัสผ่านต้องตรงทั้งตัวพิมพ์เล็กและตัวพิมพ์ใหญ่',
    autofill: 'current-password',
    submit: 'เข้าสู่เมือง',
    busy: 'กำลังเข้าสู่เมือง…',
    switchLine: 'ยังไม่มีบัญชี?',
  },
  register: {
    kicker: 'YOUR STORY STARTS HERE',
    title: 'เป็นผู้รอดชีวิตคนต่อไป',
    intro: 'สร้างบัญชี แล้วออกไปเขียนเรื่องราวของคุณ',
    nameHelp: [USERNAME_HELP, 'เก็บตัวเล็ก–ใหญ่ตามที่พิมพ์ · ล็อกอินด้วยแบบไหนก็ได้'],
    least: PASSWORD_LENGTH.least,
    placeholder: 'ตั้งรหัสผ่านของคุณ',
    passwordHelp: `${PASSWORD_LENGTH.least}–${PASSWORD_LENGTH.most} ตัว · ไทย/อังกฤษ/ตัวเลข/สัญลักษณ์`,
    autofill: 'new-password',
    submit: 'สร้างบัญชีผู้รอดชีวิต',
    busy: 'กำลังสร้างบัญชี…',
    switchLine: 'มีบัญชีอยู่แล้ว?',
  },
} as const;

const MODE_NAMES: Record<Mode, string> = { login: 'เข้าสู่ระบบ', register: 'สมัครสมาชิก' };
const other = (mode: Mode): Mode => (mode === 'login' ? 'register' : 'login');

export interface AccountInfo {
  account?: unknown;
  /** A character from the time before accounts, which the new account takes over. */
  legacyName?: string;
}

export interface AccountFormOptions {
  info: AccountInfo;
  /** The reason for asking the player to sign in again. */
  reason?: string | undefined;
  api: Api;
  onSuccess(result: unknown): Promise<void>;
}

export function showAccountForm(root: HTMLElement, { info, reason, api, onSuccess }: AccountFormOptions): void {
  const remembered = readPreference('account');
  let username = typeof remembered === 'string' ? remembered.slice(0, USERNAME_MAX_LENGTH) : '';
  let remember = username !== '';
  let submitting = false;

  root.classList.add('auth-screen');
  render(info.legacyName || location.hash === '#register' ? 'register' : 'login', false);

  function render(mode: Mode, focusTitle: boolean): void {
    const face = FACES[mode];
    root.innerHTML = screen(mode, username, remember, info.legacyName, reason).text;
    root.scrollTop = 0;
    if (focusTitle) root.querySelector<HTMLElement>('.auth-title')!.focus({ preventScroll: true });

    const form = root.querySelector('form')!;
    const field = (name: string): HTMLInputElement | null => form.querySelector(`[name="${name}"]`);
    const name = field('username')!;
    const password = field('password')!;
    const confirmation = field('confirmation');
    const keep = field('remember');
    const problem = root.querySelector<HTMLElement>('.auth-error')!;
    const capsHint = root.querySelector<HTMLElement>('.caps-hint')!;

    function switchMode(to: Mode): void {
      if (submitting || to === mode) return;
      username = name.value;
      if (keep) remember = keep.checked;
      history.replaceState(history.state, '', `#${to}`);
      render(to, true);
    }

    function validate(): void {
      if (mode === 'login') return;
      complain(name, name.value && !validUsername(name.value.trim()) ? USERNAME_HELP : undefined);
      const typed = confirmation!.value;
      const differs = typed !== '' && typed !== password.value;
      complain(confirmation!, differs ? 'รหัสผ่านสองช่องไม่ตรงกัน' : undefined);
      confirmation!.setAttribute('aria-invalid', String(differs));
      const help = root.querySelector<HTMLElement>('.confirm-help')!;
      help.dataset.state = !typed ? 'none' : differs ? 'invalid' : 'valid';
      help.textContent = !typed ? 'พิมพ์ให้ตรงกับรหัสผ่านด้านบน' : differs ? 'รหัสผ่านสองช่องยังไม่ตรงกัน' : 'รหัสผ่านตรงกันแล้ว';
    }

    async function submit(): Promise<void> {
      if (submitting) return;
      validate();
      if (!form.reportValidity()) return;
      const asked = name.value;
      const request = {
        username: asked,
        password: password.value,
        claimLegacy: !!info.legacyName,
        remember: mode === 'login' && keep!.checked,
      };
      const controls = root.querySelectorAll<HTMLInputElement | HTMLButtonElement>('input, button');
      const send = root.querySelector<HTMLElement>('.auth-submit')!;
      const words = send.innerHTML;
      problem.hidden = true;
      submitting = true;
      form.setAttribute('aria-busy', 'true');
      for (const control of controls) control.disabled = true;
      send.textContent = face.busy;
      try {
        const reply = await api(`/api/auth/${mode}`, request);
        if (mode === 'login') {
          if (request.remember) writePreference('account', asked.trim());
          else removePreference('account');
        }
        form.reset();
        // Remove the parameters from the address, as they have been used.
        history.replaceState(history.state, '', location.pathname + location.search);
        await onSuccess(reply);
      } catch (error) {
        if (root.contains(form)) {
          problem.textContent = messageOf(error);
          problem.hidden = false;
          problem.focus();
        }
      } finally {
        submitting = false;
        form.removeAttribute('aria-busy');
        for (const control of controls) control.disabled = false;
        send.innerHTML = words;
      }
    }

    for (const button of root.querySelectorAll<HTMLElement>('[data-mode]'))
      button.addEventListener('click', () => switchMode(button.dataset.mode as Mode));
    for (const button of root.querySelectorAll<HTMLElement>('[data-reveal]')) bindReveal(button);
    keep?.addEventListener('change', () => {
      remember = keep.checked;
      if (!remember) removePreference('account');
    });
    form.addEventListener('input', () => {
      problem.hidden = true;
      validate();
    });
    for (const event of ['keydown', 'keyup'] as const)
      form.addEventListener(event, (key) => {
        if (key.target === password || key.target === confirmation)
          capsHint.hidden = !key.getModifierState?.('CapsLock');
      });
    form.addEventListener('focusout', ({ relatedTarget }) => {
      if (!form.contains(relatedTarget as Node | null)) capsHint.hidden = true;
    });
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      void submit();
    });
  }
}

/** Labels of the button that shows or hides a password, by the field's label. */
const REVEAL: Record<string, { show: string; hide: string }> = {
  รหัสผ่าน: { show: 'แสดงรหัสผ่าน', hide: 'ซ่อนรหัสผ่าน' },
  ยืนยันรหัสผ่าน: { show: 'แสดงยืนยันรหัสผ่าน', hide: 'ซ่อนยืนยันรหัสผ่าน' },
};

function bindReveal(button: HTMLElement): void {
  const input = button.parentElement!.querySelector('input')!;
  button.addEventListener('click', () => {
    const shown = input.type === 'password';
    input.type = shown ? 'text' : 'password';
    button.setAttribute('aria-pressed', String(shown));
    button.setAttribute('aria-label', REVEAL[button.dataset.reveal!]![shown ? 'hide' : 'show']);
  });
}

const passwordField = (
  name: string,
  label: string,
  face: { least: number; autofill: string },
  placeholder: string,
): Markup => markup`
  <span class="password-field">
    <input type="password" name="${name}" required minlength="${face.least}" maxlength="${PASSWORD_LENGTH.most}" autocomplete="${face.autofill}"
      placeholder="${placeholder}" aria-label="${label}" />
    <button type="button" data-reveal="${label}" aria-pressed="false" aria-label="${REVEAL[label]!.show}">◉</button>
  </span>`;

const STORY = markup`
  <section class="auth-story">
    <span class="eyebrow" translate="no">A NEW SURVIVOR STORY</span>
    <h1 class="wordmark" translate="no">VESPERUN</h1>
    <h2>เมืองยังอยู่ <em>เราก็ต้องอยู่</em></h2>
    <p>ทุกคนมีเรื่องราวก่อนเมืองจะเงียบลง</p>
    <p>เรื่องราวต่อจากนี้… ให้คุณเป็นคนเขียน</p>
    <figure>
      <img src="/assets/landing/safehouse.png" width="688" height="384" alt="แสงไฟในที่พักพิงของผู้รอดชีวิต" />
      <figcaption>
        <small translate="no">SURVIVOR’S JOURNAL / 047</small>
        <span>“ตราบใดที่ยังมีแสงไฟ</span><span>ที่นี่ก็ยังเป็นบ้านของเรา”</span>
      </figcaption>
    </figure>
    <div class="auth-place"><b translate="no">REDIRA / BANGKOK</b><span>จุดเริ่มต้นของผู้รอดชีวิต</span></div>
  </section>`;

function screen(mode: Mode, username: string, remember: boolean, legacyName?: string, reason?: string): Markup {
  const face = FACES[mode];
  return markup`
    <header class="auth-header">
      <a class="wordmark" href="/" aria-label="Vesperun หน้าแรก">VESPERUN</a>
      <small>เรื่องของคนที่ยังอยู่</small>
      <a class="auth-home" href="/"><i aria-hidden="true">←</i> <span>กลับหน้าแรก</span></a>
    </header>
    <div class="auth-columns">
      ${STORY}
      <section class="auth-panel card">
        ${reason && putOut(reason)}
        <div class="tabs" role="group" aria-label="เลือกเข้าสู่ระบบหรือสมัครสมาชิก">
          ${(['login', 'register'] as const).map(
            (name) =>
              markup`<button type="button" data-mode="${name}" aria-pressed="${String(name === mode)}">${MODE_NAMES[name]}</button>`,
          )}
        </div>
        <span class="eyebrow" translate="no">${face.kicker} ↗</span>
        <h2 class="auth-title" tabindex="-1">${face.title}</h2>
        <p class="muted">${face.intro}</p>
        ${
          mode === 'login'
            ? markup`<p class="service-note"><i aria-hidden="true">◇</i> <span>ตัวละครและเรื่องราวของคุณอยู่ที่นี่</span></p>`
            : markup`<ol class="auth-steps" aria-label="ขั้นตอนเริ่มเล่น">
                <li aria-current="step"><b>01</b> <span>สร้างบัญชี</span></li><li><b>02</b> <span>สร้างตัวละคร</span></li>
              </ol>`
        }
        <form id="account-form">
          <label class="field"><span><span>ชื่อบัญชี</span> <small translate="no">USERNAME</small></span>
            <input name="username" value="${username}" required minlength="3" maxlength="${USERNAME_MAX_LENGTH}"
              placeholder="nara.survivor" autocomplete="username" autocapitalize="none" autocorrect="off" spellcheck="false" />
            ${face.nameHelp.map((line) => markup`<small>${line}</small>`)}
          </label>
          <div class="field"><span>รหัสผ่าน</span>
            ${passwordField('password', 'รหัสผ่าน', face, face.placeholder)}
            <small>${face.passwordHelp}</small>
          </div>
          ${
            mode === 'register' &&
            markup`<div class="field"><span>ยืนยันรหัสผ่าน</span>
              ${passwordField('confirmation', 'ยืนยันรหัสผ่าน', face, 'พิมพ์รหัสผ่านอีกครั้ง')}
              <small class="confirm-help" data-state="none" aria-live="polite">พิมพ์ให้ตรงกับรหัสผ่านด้านบน</small>
            </div>`
          }
          <p class="caps-hint service-note" hidden>เปิด Caps Lock อยู่ · ตรวจตัวพิมพ์เล็ก–ใหญ่ของรหัสผ่าน</p>
          ${
            mode === 'login' &&
            markup`<label class="auth-remember"><input type="checkbox" name="remember"${flag('checked', remember)} />
              <span><b>จำการเข้าสู่ระบบในเครื่องนี้</b><small>กลับมาเข้าเกมได้เลยภายใน ${REMEMBERED_DAYS} วัน</small></span></label>`
          }
          ${
            legacyName &&
            markup`<p class="auth-legacy"><span>ตัวละครเดิม</span> <b data-player-name>${legacyName}</b>
              <span>จะผูกกับบัญชีนี้ พร้อมของและความคืบหน้าเดิม</span></p>`
          }
          <p class="auth-error error-line" role="alert" tabindex="-1" hidden></p>
          <button class="button auth-submit"><span>${face.submit}</span> <i aria-hidden="true">↗</i></button>
        </form>
        <p class="service-note"><i aria-hidden="true">◇</i> <span>บัญชีเดียว เก็บตัวละครและความคืบหน้าไว้บนเซิร์ฟเวอร์</span></p>
        <p class="auth-switch"><span>${face.switchLine}</span>
          <button type="button" class="link-button" data-mode="${other(mode)}">${MODE_NAMES[other(mode)]}</button></p>
      </section>
    </div>
    <footer class="auth-footer">
      <span>เรื่องของคนที่ยังอยู่</span>
      ${
        clientPlatformFromUserAgent(navigator.userAgent) === 'browser' &&
        markup`<span>เล่นผ่าน Browser · คอมและมือถือ · ไม่ต้องติดตั้งตัวเกม</span>`
      }
      <span translate="no">DAY <b>047</b></span>
    </footer>`;
}
